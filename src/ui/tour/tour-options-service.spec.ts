/*
 * Checks how the options service normalises steps, which values outlive a second `setOptions`, and
 * how colours are parsed. Each case builds its own service, since the carried-over values would
 * otherwise leak between tests.
 */
import { TourOptionsService } from './tour-options-service';

describe('TourOptionsService', () => {
  it('reads steps given as texts, and refuses one without a name', () => {
    const options = new TourOptionsService();
    // Only the part between the first and second "@" becomes the route, so "more" is dropped.
    options.setOptions({ steps: ['decks_filter@decks@more', 'tools_trade'] });
    expect(options.getSteps()).toEqual([
      { name: 'decks_filter', route: ['decks'] },
      { name: 'tools_trade' },
    ]);
    expect(() => options.setOptions({ steps: [{ name: '' }] })).toThrow(
      'Step name must be defined:{\n  "name": ""\n}',
    );
  });

  it('carries the theme colour and the switches over to the next tour, and resets the rest', () => {
    const options = new TourOptionsService();
    options.setOptions({
      steps: [],
      themeColor: '#123',
      showCounter: false,
      themeBackdropOpacity: 0,
      waitingTime: 9,
    });
    // Zero is a real opacity and must not fall back to 0.7.
    expect(options.getBackdropOpacity()).toBe(0);
    options.setOptions();
    expect([options.getThemeColor(), options.isCounterVisible()]).toEqual(['#123', false]);
    expect([options.getBackdropOpacity(), options.getWaitingTime()]).toEqual([0.7, 1]);
  });

  // Short form doubles each digit: "c" becomes "cc", which is 204. The "#" is optional, and a
  // colour name gives null.
  it.each([
    ['#fc0', '255, 204, 0'],
    ['0A0b0c', '10, 11, 12'],
    ['red', null],
  ])('reads the colour %s', (color, rgb) => {
    expect(new TourOptionsService().hexToRgb(color)).toBe(rgb);
  });
});
