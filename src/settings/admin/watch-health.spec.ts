/*
 * Runs the health light under fake time, with one scripted answer for each tick.
 */
import { NEVER, of } from 'rxjs';
import { watchHealth } from './watch-health';

describe('watchHealth', () => {
  it('follows the answers, and counts a check that hangs until the next tick as failed', () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const answers = [of(false), of(true), NEVER, NEVER, of(true), of(true)];
    let light: boolean | undefined;
    const watching = watchHealth(() => answers.shift()!).subscribe((value) => (light = value));
    // Each round notes the light before it moves a tick on: the first NEVER leaves it true, the
    // second turns it false.
    const lights = Array.from({ length: 7 }, () => {
      const shown = light;
      vi.advanceTimersByTime(answers.length ? 5000 : 0);
      return shown;
    });
    watching.unsubscribe();
    expect(lights).toEqual([true, false, true, true, false, true, true]);
  });
});
