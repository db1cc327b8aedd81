import { readFileSync } from 'node:fs';

interface BuildStats {
  outputs: Record<string, { inputs: Record<string, { bytesInOutput: number }> }>;
}

/** The sources in each file of the release: "main-X.js" holds "src/main.ts" and so on. */
export function readSourcesByFile(appDir: string): Map<string, string[]> {
  const { outputs } = JSON.parse(readFileSync(`${appDir}.stats.json`, 'utf8')) as BuildStats;
  return new Map(
    Object.entries(outputs).map(([file, { inputs }]) => [
      file,
      Object.keys(inputs).filter((source) => inputs[source]?.bytesInOutput),
    ]),
  );
}
