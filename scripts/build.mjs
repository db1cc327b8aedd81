import { buildRelease } from './release.mjs';

const { ok, output } = await buildRelease();
console.log(output);
process.exitCode = ok ? 0 : 1;
