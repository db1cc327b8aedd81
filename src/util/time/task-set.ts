import type { TaskHandle } from './threads';

/** The tasks of a page, to be interrupted together when it is left. */
export class TaskSet {
  private readonly tasks = new Set<TaskHandle>();

  add<T>(task: TaskHandle<T>): TaskHandle<T> {
    this.tasks.add(task);
    const forget = () => this.tasks.delete(task);
    task.then(forget, forget);
    return task;
  }

  interrupt(): void {
    for (const task of this.tasks) task.interrupt();
  }

  /** Clears the tasks and interrupts those still running, as nobody could stop them afterwards. */
  clear(): void {
    this.interrupt();
    this.tasks.clear();
  }
}
