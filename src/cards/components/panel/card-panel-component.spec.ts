/*
 * Checks the panel through what it draws and emits: the class of its coloured bar, the numbers its
 * badges send, and where a tap on the count ends up. Each row binds its inputs to a fresh panel.
 */
import { TestBed } from '@angular/core/testing';
import { provideGestures } from '#platform';
import { render } from '#ui/testing';
import { CardPanelComponent } from './card-panel-component';

describe('CardPanelComponent', () => {
  beforeEach(() => TestBed.configureTestingModule({ providers: [provideGestures()] }));

  it.each([
    [{ card: { colors: ['W', 'U'] }, colorField: 'other' }, 'wu'],
    [{ card: { colors: ['W', 'U', 'B'] } }, 'gold'],
    [{ card: { color_identity: ['G'] } }, 'c'],
    [{ card: { color_identity: ['G'] }, colorField: 'color_identity' }, 'g'],
  ])('colours the bar of %j as %s', (inputs, key) => {
    expect(render(CardPanelComponent, inputs).all(`.bar--${key}`)).toHaveLength(1);
  });

  // With a count of 1, a minimum of 1 silences the minus badge, while a maximum of 0 dims the plus
  // badge and still lets it report. Without controls the count is the one badge left, and it sends
  // -1 if enabled.
  it.each([
    [{ quantityMin: 1 }, [1], 1],
    [{ quantityMin: -1, quantityMax: -1 }, [-1, 1], 0],
    [{ quantityMax: 1 }, [-1], 1],
    [{ quantityMax: 0 }, [-1, 1], 1],
    [{ quantityControlInverted: true }, [1, -1], 0],
    [{ showControls: false }, [], 0],
    [{ showControls: false, quantityControlEnabled: true }, [-1], 0],
  ])('with one copy and %j its badges report %j, and %i are dimmed', (inputs, changes, dimmed) => {
    const { host, all } = render(CardPanelComponent, {
      card: {},
      quantity: 1,
      showControls: true,
      ...inputs,
    });
    const heard: number[] = [];
    // Listening comes before the taps, since without a listener they would count as taps on the
    // card.
    host.quantityChanged.subscribe((change) => heard.push(change));
    for (const badge of all('.badge')) badge.click();
    expect([heard, all('.dim').length]).toEqual([changes, dimmed]);
  });

  it('has a count once one is bound, whose tap opens the card unless changes are wanted', () => {
    const { host, all, texts, set } = render(CardPanelComponent, { card: {}, percent: 7.9 });
    expect(texts('.badge')).toEqual(['7%']);
    // Binding undefined differs from not binding: it runs through the transform and gives 0,
    // whereas the untouched default stays null and shows no count.
    set({ quantity: undefined, percent: null });
    expect(texts('.badge')).toEqual(['0']);
    const opened = vi.fn();
    host.cardClicked.subscribe(opened);
    all('.badge')[0]!.click();
    expect(opened).toHaveBeenCalledOnce();
  });
});
