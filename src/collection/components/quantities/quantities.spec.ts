/*
 * Checks the badge, the control and the explanation of quantities by rendering them with tables of
 * inputs and reading the texts and tints that come out. The control is driven by strings of taps
 * on a fake clock, and the explanation gets real index results built from a few entries.
 */
import { provideStoredCards } from '#cards/core/testing';
import { provideTestCore } from '#core/testing';
import { TestBed } from '@angular/core/testing';
import { buildEntry } from '#decks/core/testing';
import { filterIndexResult } from '#collection/core';
import { render } from '#ui/testing';
import { ControlQuantityComponent } from './control-quantity-component';
import { QuantityExplanationComponent } from './quantity-explanation-component';
import { QuantityIndicatorComponent } from './quantity-indicator-component';

beforeEach(() => {
  // Applies to the three suites below, which all render with these providers.
  TestBed.configureTestingModule({ providers: [provideTestCore(), provideStoredCards()] });
});

describe('QuantityIndicatorComponent', () => {
  // The columns are inputs, text and tint. A sign is put before a number but not before a ready
  // text such as "2 / 4". The tint may hold two names, and `showPartials: false` reduces "light
  // danger" to "danger". A wanted card turns "warning" even though a colour was passed.
  it.each([
    [{ quantity: null }, '0', 'light'],
    [{ quantity: 2, showSign: true, color: 'primary', collected: true }, '+2', 'primary'],
    [{ quantity: '2 / 4', showSign: true, color: 'primary', wanted: true }, '2 / 4', 'warning'],
    [{ collected: true, missing: true }, '0', 'light danger'],
    [{ collected: true, missing: true, showPartials: false }, '0', 'danger'],
    [{ collected: true, wanted: true }, '0', 'light light'],
    [{ collected: true, wanted: true, custom: true }, '0', 'light tertiary'],
    [{ missing: true, wanted: true, custom: true }, '0', 'warning danger'],
  ])('shows %j as %s in %s', (inputs, text, tint) => {
    const [badge] = render(QuantityIndicatorComponent, inputs).all('.badge');
    expect([badge?.textContent, badge?.dataset['tint']]).toEqual([text, tint]);
  });
});

describe('ControlQuantityComponent', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  /** Taps "+" and "-", and lets the gathering end at "." or the control at "x". The parent never answers. */
  it.each([
    [{ quantity: 2, debounceQuantityChanges: 500 }, '+++', [], '5'],
    [{ quantity: 2, debounceQuantityChanges: 500 }, '+++.+.', [3, 1], '6'],
    [{ quantity: 2, debounceQuantityChanges: 500 }, '--.', [-1, -1], '0'],
    [{ quantity: 2, debounceQuantityChanges: 500 }, '++x', [2], '4'],
    [{ quantity: 3, quantityMax: 4, increment: 5 }, '++', [1], '4'],
    [{ quantity: -98, quantityMin: -100, increment: 5 }, '--', [-2], '-100'],
    [{ quantity: 1, quantityMax: 0 }, '+', [], '1'],
    [{ quantity: 1, increment: 'many' }, '+-', [], '1'],
    [{ quantity: 1, eager: false }, '+', [1], '1'],
  ])('with %j answers %s by %j and shows %s', (inputs, taps, changes, shown) => {
    // In the second case the three taps lead from 2 to 5 and the pause sends 3; the next tap leads
    // to 6 and sends 1. Two minuses from 2 down to 0 are reported as -1 twice, not as one -2.
    // Without `eager` the badge stays at 1, because no parent passes a new quantity.
    const { host, fixture, all, texts, set } = render(ControlQuantityComponent, inputs);
    const sent: number[] = [];
    host.quantityChanged.subscribe((change) => sent.push(change));
    for (const tap of taps) {
      if (tap === 'x') fixture.destroy();
      else if (tap === '.') vi.advanceTimersByTime(500);
      else all('.step')[tap === '+' ? 1 : 0]?.click();
      // A destroyed fixture can no longer be updated, but its last text can still be read below.
      if (tap !== 'x') set();
    }
    expect([sent, texts('.badge')]).toEqual([changes, [shown]]);
  });
});

describe('QuantityExplanationComponent', () => {
  const held = (binderName: string) => ({ ...buildEntry('Bolt', 2), binderName });
  const owned = filterIndexResult({ haves: [held('Rares'), held('A binder with a long name')] });
  const used = filterIndexResult({ haves: [{ ...buildEntry('Bolt', 4), deckName: 'Burn' }] });
  // The header and the two binder names, the longer of which is expected to be cut and end in
  // dots.
  const HAVES = ['Haves', 'Rares', 'A binder with a long...'];
  const NEEDED = ['Needed', 'Not in your collection'];

  // A missing quantity of 1.2 is rounded up to "2 more". With `display: 'wants'` the header
  // "Haves" stays but its binders go. Leaving `quantitiesCollected` out says that there are no
  // copies, whereas null shows nothing at all.
  it.each([
    [{ quantitiesCollected: owned }, ['You have enough copies of Bolt.', ...HAVES]],
    [{}, ["You don't have any copies of Bolt."]],
    [
      { quantityMissing: 1.2, suffixAll: 'Go on.' },
      ["You don't have any copies of Bolt. You need 2 more. Go on.", ...NEEDED],
    ],
    [
      { quantitiesCollected: owned, quantityNeeded: 1, suffix: 'here' },
      ['You need 1 more copy of Bolt here.', ...HAVES, ...NEEDED],
    ],
    [{ display: 'wants' }, ['You have enough copies of Bolt.', 'Haves']],
    [
      {
        quantitiesUsed: used,
        quantityUsed: 4,
        description: false,
        headerOverrides: { used: 'decks' },
      },
      ['Decks', 'Burn'],
    ],
    [{ quantitiesCollected: null }, []],
  ])('explains case %#', (inputs, lines) => {
    const { texts } = render(QuantityExplanationComponent, {
      card: { name: 'Bolt' },
      ...inputs,
    });
    // Line breaks and indents of the templates end up in the text, so runs of white space are
    // reduced to one space before comparing.
    expect(texts('p, .header, .label').map((text) => text.replace(/\s+/g, ' '))).toEqual(lines);
  });
});
