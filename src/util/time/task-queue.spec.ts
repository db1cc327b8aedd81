/*
 * Shows that `TaskQueue` holds a task back until the one before it settles, and that a failure
 * reaches only its own caller.
 */
import { TaskQueue } from './task-queue';

it('starts a task only after the one before it has ended, also if that failed', async () => {
  const queue = new TaskQueue();
  const first = Promise.withResolvers<void>();
  const second = vi.fn(() => 'done');
  const results = Promise.allSettled([queue.run(() => first.promise), queue.run(second)]);
  // A timer turn lets all waiting promise callbacks run first, so a premature start would show.
  await new Promise((resolve) => setTimeout(resolve));
  expect(second).not.toHaveBeenCalled();

  first.reject('refused');
  await queue.idle();
  expect(second).toHaveBeenCalledOnce();
  expect(await results).toMatchObject([{ reason: 'refused' }, { value: 'done' }]);
});
