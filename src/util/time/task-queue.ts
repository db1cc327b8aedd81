/** Runs async tasks one after another. A task that fails rejects its own promise and no other. */
export class TaskQueue {
  private last: Promise<void> = Promise.resolve();

  /** Starts the task once all earlier ones have ended, and gives its result. */
  run<T>(task: () => T | PromiseLike<T>): Promise<T> {
    const result = this.last.then(task);
    this.last = result.then(ignore, ignore);
    return result;
  }

  /** Resolves when the tasks queued so far have ended. It never rejects. */
  idle(): Promise<void> {
    return this.last;
  }
}

function ignore(): void {}
