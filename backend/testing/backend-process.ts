import type { ChildProcess } from 'node:child_process';

// Asked for at run time, because the application's tests are bundled as if for a browser.
const builtIn = process.getBuiltinModule;

/** One run of the back end as a process of its own, started from the project's root. */
export class BackendProcess {
  output = '';
  private readonly child: ChildProcess;
  private readonly closed: Promise<void>;
  private readonly watchers = new Set<() => void>();

  constructor(settings: Record<string, string>) {
    this.child = builtIn('node:child_process').spawn(
      process.execPath,
      ['--import', 'tsx', 'backend/main.ts'],
      {
        env: { ...process.env, ...settings },
        // The channel closes when this process ends, and the back end ends with it.
        stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
      },
    );
    this.closed = new Promise((resolve) => this.child.on('close', () => resolve()));
    for (const stream of [this.child.stdout, this.child.stderr]) {
      stream?.setEncoding('utf8').on('data', (text: string) => {
        this.output += text;
        for (const watch of this.watchers) watch();
      });
    }
  }

  /** Waits until `find` finds something in the output; fails if the process ends before. */
  waitFor<Found>(find: (output: string) => Found | undefined): Promise<Found> {
    return new Promise((resolve, reject) => {
      const watch = () => {
        const found = find(this.output);
        if (found === undefined) return;
        this.watchers.delete(watch);
        resolve(found);
      };
      this.watchers.add(watch);
      watch();
      void this.closed.then(() => reject(new Error(`The back end ended early:\n${this.output}`)));
    });
  }

  /** Kills the process without warning, as a power cut would, or by a signal that it can handle. */
  kill(signal: 'SIGKILL' | 'SIGINT' | 'SIGTERM' = 'SIGKILL'): Promise<void> {
    this.child.kill(signal);
    return this.closed;
  }
}
