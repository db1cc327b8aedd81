import { TestBed } from '@angular/core/testing';
import { provideTestStorage } from '#platform/testing';
import { HintsService } from './hints-service';

describe('HintsService', () => {
  let hints: HintsService;

  async function show(display: () => unknown = () => undefined) {
    const shown = hints.show('filters', display, 500);
    await vi.advanceTimersByTimeAsync(500);
    return shown;
  }

  beforeEach(() => {
    vi.useFakeTimers();
    TestBed.configureTestingModule({ providers: [provideTestStorage()] });
    hints = TestBed.inject(HintsService);
  });

  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it('shows a hint three times, and again after a reset', async () => {
    expect([await show(), await show(), await show(), await show()]).toEqual([
      true,
      true,
      true,
      false,
    ]);
    expect((await hints.get('filters')).shownTimes).toBe(3);
    await hints.reset('filters');
    expect(await show()).toBe(true);
  });

  it('does not show a hint that is dismissed during its delay, or later', async () => {
    const display = vi.fn();
    const shown = hints.show('filters', display, 500);
    await vi.advanceTimersByTimeAsync(499);
    void hints.dismiss('filters');
    await vi.advanceTimersByTimeAsync(1);
    expect([await shown, await show(display)]).toEqual([false, false]);
    expect(display).not.toHaveBeenCalled();
  });

  it('counts a hint that fails to show', async () => {
    const logged = vi.spyOn(console, 'error').mockReturnValue();
    expect(await show(() => JSON.parse('{'))).toBe(true);
    expect(logged).toHaveBeenCalledWith('Could not show hint', 'filters', expect.any(SyntaxError));
  });
});
