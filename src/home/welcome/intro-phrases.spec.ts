/*
 * Follows the intro text under fake timers, from its first phrase to the end of the stream.
 */
import { introText$ } from './intro-phrases';

describe('introText$', () => {
  it('changes every five seconds, and rests on the last phrase after three runs', () => {
    vi.useFakeTimers();
    let shown = '';
    const following = introText$().subscribe((text) => (shown = text));
    const after = (seconds: number) => (vi.advanceTimersByTime(seconds * 1000), shown);
    // The steps add up to 0, 5, 30, 89 and 90 seconds: a run takes 30, so the third ends at 90.
    expect([after(0), after(5), after(25), after(59), after(1)]).toEqual([
      'Play - Your way',
      'Start - Your adventure here',
      'Play - Your way',
      'Stay current - With Magic',
      'Win - With a smile',
    ]);
    expect(following.closed).toBe(true);
    vi.useRealTimers();
  });
});
