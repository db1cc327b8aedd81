import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import path from 'node:path';

export interface Server {
  url: string;
  /** All that the back end has printed so far, its mails among it. */
  output(): string;
  stop(): Promise<void>;
}

/** Starts the local back end on a free port, with a data folder of its own, serving one build. */
export async function startServer(
  appDir: string,
  settings: Record<string, string> = {},
): Promise<Server> {
  const dataDir = await mkdtemp(path.join(tmpdir(), 'quivane-'));
  const child = spawn(process.execPath, ['--import', 'tsx', 'backend/main.ts'], {
    env: { ...process.env, PORT: '0', DATA_DIR: dataDir, APP_DIR: appDir, ...settings },
  });
  const exited = once(child, 'exit');
  let output = '';
  const url = await new Promise<string>((resolve, reject) => {
    const read = (chunk: Buffer) => {
      output += chunk.toString();
      const address = /running at (http\S+?)\/?\s/.exec(output)?.[1];
      if (address) resolve(address);
    };
    child.stdout.on('data', read);
    child.stderr.on('data', read);
    void exited.then(() => reject(new Error(`The back end ended early:\n${output}`)));
  });
  return {
    url,
    output: () => output,
    async stop() {
      child.kill();
      await exited;
      await rm(dataDir, { recursive: true, force: true });
    },
  };
}
