import { spawn } from 'node:child_process';

export interface Program {
  /** Waits until the program has printed this, and gives the first group. */
  printed(pattern: RegExp): Promise<string>;
  stop(): Promise<void>;
}

/** Starts an installed program. What it prints is shown only if it ends too early. */
export function startProgram(name: string, args: string[], env: object = {}): Program {
  const child = spawn(name, args, { env: { ...process.env, ...env }, stdio: 'pipe' });
  let output = '';
  let look = () => {};
  for (const stream of [child.stdout, child.stderr]) {
    stream.setEncoding('utf8').on('data', (text: string) => {
      output += text;
      look();
    });
  }
  const ended = new Promise<void>((resolve) => {
    child.on('error', (error) => {
      output += String(error);
      resolve();
    });
    child.on('exit', () => resolve());
  });
  return {
    printed: (pattern) =>
      new Promise((resolve, reject) => {
        look = () => {
          const found = pattern.exec(output)?.[1];
          if (found) resolve(found);
        };
        look();
        void ended.then(() => reject(new Error(`${name} ended early:\n${output}`)));
      }),
    stop() {
      child.kill();
      return ended;
    },
  };
}
