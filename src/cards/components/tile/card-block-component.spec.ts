/*
 * Renders the card tile under fake timers and checks what a user would notice: which picture or
 * name shows, how the controls behave, which stripes are drawn and when quantity changes go out.
 * Inputs change through `set`, and an empty `set({})` draws again after an image event that
 * changed only inner state.
 */
import { TestBed } from '@angular/core/testing';
import { provideTestCore, provideTestPlatform } from '#core/testing';
import { render } from '#ui/testing';
import { CARD_ASSETS, PICTURES_PER_FRAME } from '../shared';
import { picturedCard } from '../testing/pictured-card';
import { CardBlockComponent } from './card-block-component';

describe('CardBlockComponent', () => {
  beforeEach(() => {
    vi.useFakeTimers();
    TestBed.configureTestingModule({ providers: [provideTestCore(), provideTestPlatform()] });
  });
  afterEach(() => vi.useRealTimers());

  it('shows the back until a record has an image, and again when that fails', () => {
    // 'tiny' is no known size, so the tile falls back to small, which is 146 wide.
    const { set, all, texts } = render(CardBlockComponent, { card: { id: 'a' }, size: 'tiny' });
    const image = all('img')[0]!;
    expect([image.getAttribute('src'), image.getAttribute('width')]).toEqual([
      CARD_ASSETS.cardBack,
      '146',
    ]);
    set({ card: picturedCard('a', 'first') });
    // A second picture for the same id does not replace the one already shown.
    set({ card: picturedCard('a', 'second') });
    expect(image.getAttribute('src')).toContain('first');

    image.dispatchEvent(new Event('error'));
    // The same card gets no new try after its error, whereas the other id below starts afresh.
    set({ card: picturedCard('a', 'third') });
    expect(image.getAttribute('src')).toBe(CARD_ASSETS.cardBack);
    expect(texts('.legible')).toEqual(['a']);
    set({ card: picturedCard('b', 'other') });
    expect(image.getAttribute('src')).toContain('other');
    image.dispatchEvent(new Event('load'));
    set({});
    expect(texts('.legible')).toEqual([]);
    set({ plain: true });
    expect(texts('.name')).toEqual([]);
    image.dispatchEvent(new Event('error'));
    set({});
    expect(texts('.legible')).toEqual(['b']);
  });

  it('is named once, by its image or by the button over it', () => {
    const { set, all } = render(CardBlockComponent, { card: { id: 'a', name: 'Bolt' } });
    const named = () => all('img:not([aria-hidden]), .open').map(({ localName }) => localName);
    expect(named()).toEqual(['img']);
    set({ button: true });
    expect(named()).toEqual(['button']);
  });

  it('lets the keyboard stay on a button that has reached its limit', () => {
    const inputs = { showControls: true, quantity: 4, quantityMax: 4 };
    const { all } = render(CardBlockComponent, { card: { id: 'a' }, ...inputs });
    // At 4 of 4 the add button is only marked with aria-disabled, since a truly disabled button
    // could not hold the focus.
    const states = all('.bar button').map((one) => [one.matches(':disabled'), one.ariaDisabled]);
    expect(states).toEqual([
      [false, null],
      [false, 'true'],
    ]);
  });

  it('starts images that fade in after a paint, a few a frame, and skips tiles that left', () => {
    // Two tiles more than one frame may start. One is destroyed before its turn, so the first
    // paint starts a full frame's worth and the second the one left over.
    const tiles = Array.from({ length: PICTURES_PER_FRAME + 2 }, (_, index) =>
      render(CardBlockComponent, { card: picturedCard(`${index}`), imageFadeIn: true }),
    );
    const started = () => tiles.filter(({ all }) => all('img[src]').length).length;
    // Moves to the next frame, then 1 ms on for timers set during it, and ticks so that changed
    // signals reach the DOM.
    const paint = () => {
      vi.advanceTimersToNextFrame();
      vi.advanceTimersByTime(1);
      TestBed.tick();
    };
    expect(started()).toBe(0);

    tiles.shift()?.fixture.destroy();
    paint();
    expect(started()).toBe(PICTURES_PER_FRAME);
    paint();
    expect(started()).toBe(tiles.length);
  });

  it.each([
    [{ warning: true }, undefined],
    [{ warning: true, discouraged: true }, 'stripes--warning'],
    [{ violation: true, custom: true }, 'stripes--custom'],
    [{ violation: true, discouraged: true }, 'stripes--violation'],
  ])('draws %j as %s', (inputs, stripes) => {
    const drawn = render(CardBlockComponent, inputs).all('.stripes')[0];
    expect(drawn?.className.match(/stripes--\w+/)?.[0]).toBe(stripes);
  });

  it('counts without opening the card, with buttons that can wait for the pointer', () => {
    const { all, texts, host } = render(CardBlockComponent, {
      card: { id: 'a' },
      quantity: 6,
      quantityMax: 9,
      showQuantities: true,
      showControls: true,
      showControlsOnHover: true,
    });
    const events: unknown[] = [];
    host.imageClicked.subscribe(() => events.push('opened'));
    host.quantityChanged.subscribe((change) => events.push(change));
    expect([all('.bar'), texts('.remainder')]).toEqual([[], ['+2']]);
    // Set directly, so that the case does not depend on whether the test platform has a mouse.
    host['hovering'].set(true);
    all('.bar button')[1]!.click();
    vi.runOnlyPendingTimers();
    expect(events).toEqual([1]);
  });

  it('never hands gathered presses to another entry', () => {
    const card = { id: 'a', refId: '1' };
    const inputs = { card, quantity: 2, showControls: true, debounceQuantityChanges: 300 };
    const { set, all, texts, host } = render(CardBlockComponent, inputs);
    const changed = vi.fn();
    host.quantityChanged.subscribe(changed);
    all('.bar button')[1]!.click();
    // A new object with the same refId is still the same entry, so the waiting press stays and 2
    // shows as 3.
    set({ card: { ...card } });
    expect(texts('.count')).toEqual(['3']);
    // Another refId drops the press: the count returns to 2 and nothing is sent once the 300 ms
    // are over.
    set({ card: { ...card, refId: '2' } });
    vi.advanceTimersByTime(300);
    expect([texts('.count'), changed.mock.calls]).toEqual([['2'], []]);
  });
});
