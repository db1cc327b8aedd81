/*
 * Runs the round timer on a fake clock and checks its text, its state and the order of its events.
 * Each test renders the component through setUp(), moves the clock, and compares what was noted.
 * Starts and updates are not recorded, so the expected lists hold only stops, resets, warnings and
 * expiries.
 */
import { TestBed } from '@angular/core/testing';
import { TestDevice } from '#platform/testing';
import { render } from '#ui/testing';
import { Time } from '#util';
import { TournamentRoundTimerComponent } from './tournament-round-timer-component';

const { MINUTE } = Time;
const fromNow = (ms: number) => new Date(Date.now() + ms);

describe('TournamentRoundTimerComponent', () => {
  let device: TestDevice;

  function setUp(inputs: Record<string, unknown> = {}) {
    const view = render(TournamentRoundTimerComponent, inputs);
    const events: string[] = [];
    // Listening begins after the first rendering. The warning of an autostarted timer is still
    // caught, because the component delays that check by a timer of 0 ms.
    for (const name of ['timerStopped', 'timerReset', 'timerWarning', 'timerExpired'] as const) {
      view.host[name].subscribe(() => events.push(name));
    }
    return { ...view, timer: view.host, events, text: () => view.texts('span')[0] };
  }

  beforeEach(() => {
    // Must precede the rendering: the component reads the clock while its fields are set up, and
    // exact comparisons of dates need time to stand still.
    vi.useFakeTimers();
    device = new TestDevice();
    TestBed.configureTestingModule({ providers: device.providers });
  });

  afterEach(() => vi.useRealTimers());

  it('keeps the remaining time over a pause, and reports only real stops', () => {
    const { timer, text, events } = setUp();
    expect([text(), timer.canReset()]).toEqual(['50:00', false]);
    timer.start();
    vi.advanceTimersByTime(3 * MINUTE);
    timer.toggle();
    vi.advanceTimersByTime(MINUTE);
    expect([text(), timer.canReset()]).toEqual(['47:00', true]);
    timer.toggle();
    expect(timer.getExpiresAt()).toEqual(fromNow(47 * MINUTE));
    // The pause was used up by the toggle before, so this start begins a full 50 minutes. It
    // interrupts a running timer without a stop event.
    timer.start();
    expect([text(), events]).toEqual(['50:00', ['timerStopped']]);
  });

  it.each([
    [-65, '+1:05'],
    [754, '12:34'],
    [3725, '1h 2m'],
    [86_405, '1d'],
    [93_784, '1d 2h'],
  ])('shows %i seconds as %s', (seconds, expected) => {
    // Passed as text, so the parsing of the input is covered too. The last case is 1 day, 2 hours,
    // 3 minutes and 4 seconds, cut to its two largest units.
    const expires = fromNow(seconds * 1000).toISOString();
    const { text } = setUp({ expires, duration: MINUTE, signed: true, truncate: true });
    expect(text()).toBe(expected);
  });

  it('warns, expires with one sound, and resets itself in overtime', () => {
    const inputs = { duration: 2 * MINUTE, warningAt: MINUTE, autoReset: -MINUTE };
    const { timer, events, text } = setUp({ ...inputs, sound: true, autoStart: true });
    vi.advanceTimersByTime(59_000);
    expect(events).toEqual([]);
    vi.advanceTimersByTime(2 * MINUTE);
    // At 179 of 120 seconds the timer is 59 over, just short of the automatic reset. Taking the
    // events out with splice() lets the next comparison start from an empty list.
    expect(events.splice(0)).toEqual(['timerWarning', 'timerExpired']);
    expect(device.soundPlayer.play).toHaveBeenCalledOnce();

    // Pauses at -59 seconds and resumes there, as a negative remainder also counts as a pause. The
    // restart warns anew, and within 3 seconds the limit of -60 is crossed.
    timer.toggle();
    timer.toggle();
    vi.advanceTimersByTime(3000);
    expect(events).toEqual(['timerStopped', 'timerWarning', 'timerReset']);
    expect([text(), timer.isRunning()]).toEqual(['2:00', false]);
  });

  it('expires although no tick fell on that second', () => {
    // Ticks fall at 7 and 14 seconds, with 3 and -4 left, so only the change of sign reveals the
    // expiry. The warning comes at once, since 10 seconds lie below the default limit of 5
    // minutes.
    const { events } = setUp({ duration: 10_000, interval: 7000, autoStart: true });
    vi.advanceTimersByTime(30_000);
    expect(events).toEqual(['timerWarning', 'timerExpired']);
  });

  it('pauses when its expiry is taken away, and ticks no more once destroyed', () => {
    const { timer, set, fixture } = setUp({ expires: fromNow(MINUTE), autoStart: true });
    set({ expires: null });
    expect(timer.isRunning()).toBe(false);
    timer.start();
    fixture.destroy();
    vi.advanceTimersByTime(5000);
    // Still 60, the value set on resuming: a surviving interval would have brought it down to 55.
    expect(timer.getRemainingSeconds()).toBe(60);
  });
});
