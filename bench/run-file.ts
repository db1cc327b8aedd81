// The process in which main.ts runs one benchmark file.
import type { Benchmark } from './harness';

// An orderly exit closes the browsers, and the back ends end with this process.
process.on('SIGTERM', () => process.exit(1));

const { default: benchmark } = (await import(`./${process.argv[2]}`)) as { default: Benchmark };
const rows = await benchmark();
await new Promise((sent) => process.send?.(rows, sent));
// Services under measurement may have left timers behind.
process.exit();
