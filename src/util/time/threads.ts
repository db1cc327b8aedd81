import { Timer } from './timer';

export class InterruptedError extends Error {
  static readonly MSG = 'Operation was interrupted.';
  override readonly name = 'InterruptedError';

  constructor() {
    super(InterruptedError.MSG);
  }
}

/** What a long task checks between its steps. */
export class ThreadContext {
  private interrupted = false;

  interrupt(): void {
    this.interrupted = true;
  }

  isInterrupted(): boolean {
    return this.interrupted;
  }

  /** Gives way to the page, or ends an interrupted task with an `InterruptedError`. */
  yield(): Promise<void> {
    return this.interrupted ? Promise.reject(new InterruptedError()) : Threads.yield();
  }
}

export type TaskHandle<T = unknown> = Promise<T> &
  Pick<ThreadContext, 'interrupt' | 'isInterrupted' | 'yield'>;

/** Lets long work share the one thread that also draws the page. */
export class Threads {
  /** Lets the promise continuations run that are already waiting. */
  static resolveOthers(): Promise<void> {
    return Promise.resolve();
  }

  /** Lets timers, input and drawing have their turn. */
  static yield(): Promise<void> {
    return Timer.fn(() => undefined);
  }

  static exec<T>(task: (context: ThreadContext) => T | PromiseLike<T>): TaskHandle<T> {
    const context = new ThreadContext();
    const result = Threads.yield().then(() => task(context));
    return Object.assign(result, {
      interrupt: () => context.interrupt(),
      isInterrupted: () => context.isInterrupted(),
      yield: () => context.yield(),
    });
  }
}
