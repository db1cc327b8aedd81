/*
 * Checks that two changes asked for together are applied in turn, using fake timers to look
 * between the steps.
 */
import { TestBed } from '@angular/core/testing';
import { provideTestCore } from '#core/testing';
import { render } from '../testing';
import { FlipperComponent } from './flipper-component';

it('FlipperComponent applies its changes one at a time, in the order they were asked for', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  TestBed.configureTestingModule({ providers: [provideTestCore()] });
  const { fixture, host, draw } = render(FlipperComponent);
  for (const name of ['rotated', 'flipped']) {
    fixture.componentRef.setInput(name, true);
    draw();
  }
  // The checks fall at 49, 60 and 110 ms: the first change lands after its 50 ms, and the second
  // starts waiting only then.
  const states = [49, 11, 50].map((ms) => {
    vi.advanceTimersByTime(ms);
    return [host.rotated, host.flipped];
  });
  expect(states).toEqual([
    [false, false],
    [true, false],
    [true, true],
  ]);
});
