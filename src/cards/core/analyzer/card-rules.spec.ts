/*
 * Checks general facts about a card: its names, finishes, release, types, related pieces,
 * statistics and tags. The cases reach functions of several modules through the one namespace that
 * re-exports them. Some pass plain partial records, others use the fixtures where a type line or
 * defaults matter. The clock is shared state: the case that fakes it relies on the hook after each
 * test to restore it.
 */
import { Subject } from 'rxjs';
import type { CardLike } from '../records';
import { buildCard, buildFace } from '../testing/card-fixtures';
import * as rules from './card-rules';

describe('card rules', () => {
  afterEach(() => vi.useRealTimers());

  const renamed = { name: 'X', flavor_name: 'Y' };
  // The cut falls at the first slash, index 5 in "Fire // Ice", so the space before it stays. In
  // "And/Or // Else" the first slash stands alone and nothing is cut. A blank name counts as none.
  it.each<[CardLike | string | null, rules.CardNameOptions, string | null]>([
    [{ name: 'Fire // Ice' }, {}, 'Fire '],
    [{ name: 'Fire // Ice' }, { shorten: false }, 'Fire // Ice'],
    [{ name: 'And/Or // Else' }, {}, 'And/Or // Else'],
    ['A-Bolt', {}, 'Bolt'],
    ['A-Bolt', { alchemy: false }, 'A-Bolt'],
    [renamed, {}, 'Y'],
    [renamed, { mode: 'disambiguate' }, 'X [Y]'],
    [renamed, { mode: 'expanded' }, 'Y [X]'],
    [renamed, { mode: 'name' }, 'X'],
    [{ name: 'X' }, { mode: 'flavor' }, 'Unknown Card'],
    [{ name: ' ' }, { default: 'None' }, 'None'],
    [null, { default: false }, null],
  ])('names %o with %o', (card, options, expected) => {
    expect(rules.getName(card, options)).toBe(expected);
  });

  // When neither the request nor the default fits, the order of `FINISHES` decides, not that of
  // the card. The `foil` flag counts beside the list, and a default is returned even by a card
  // without finishes.
  it.each<[CardLike, rules.FinishOptions, string | null]>([
    [{ finishes: ['etched', 'foil'] }, { finish: 'nonfoil' }, 'foil'],
    [{ finishes: ['foil', 'etched'] }, { finish: 'nonfoil', default: 'etched' }, 'etched'],
    [{ finishes: ['nonfoil'], foil: true }, { finish: 'foil' }, 'foil'],
    [{}, { finish: 'foil', default: 'nonfoil' }, 'nonfoil'],
    [{}, {}, null],
  ])('picks a finish of %o for %o', (card, options, expected) => {
    expect(rules.getSupportedFinish(card, options)).toBe(expected);
  });

  it('counts a card as released from noon of the day before', () => {
    const card = { released_at: '2024-06-14' };
    // One minute short: the release date starts at midnight UTC and counts twelve hours early, so
    // the border is 12:00 on the 13th.
    vi.useFakeTimers({ now: new Date('2024-06-13T11:59:00Z') });
    expect([rules.isReleased(card), rules.isAvailable(card)]).toEqual([false, false]);
    expect(rules.isReleased({ ...card, name: 'Snow-Covered Island' })).toBe(true);
    expect(rules.isAvailable({ ...card, reprint: true })).toBe(true);
    vi.setSystemTime(new Date('2024-06-13T12:01:00Z'));
    expect(rules.isReleased(card)).toBe(true);
  });

  it('tests whole types of the chosen faces, and lets the first fitting filter decide', () => {
    const card = {
      card_faces: ['Creature — Elf', 'Land'].map((type_line) => buildFace({ type_line })),
    };
    expect(rules.cardIsType(card, 'creature')).toBe(true);
    expect(rules.cardIsType(card, 'creat')).toBe(false);
    expect(rules.cardIsType(card, 'Creature', { excludes: 'Land' })).toBe(false);
    expect(rules.cardIsType(card, 'Creature', { excludes: 'Land', face: 0 })).toBe(true);
    // The first filter has no `includes`, so it fits any card with faces and decides. Its
    // exclusion fails this card, although the second filter would pass it.
    expect(rules.cardIsTypes(card, [{ excludes: 'Land' }, { includes: 'Creature' }])).toBe(false);
    expect(rules.cardIsTypes(card, [{ includes: 'Battle' }, { includes: 'Land' }])).toBe(true);
    expect(rules.getCardsOfType([card, {}], 'Subtypes', 'Elf')).toEqual([card]);
  });

  it('knows tokens, melds and cards that turn', () => {
    const tokens = [
      buildCard({ type_line: 'Emblem' }),
      buildCard({ type_line: 'Artifact — Attraction' }),
      buildCard({ layout: 'meld', collector_number: '15b' }),
    ];
    expect([...tokens, buildCard({ layout: 'meld' })].map(rules.cardIsToken)).toEqual([
      true,
      true,
      true,
      false,
    ]);

    const all_parts = [
      { id: 'a', name: 'Ana Emblem', component: 'combo_piece' },
      { id: 'b', name: 'Bear', component: 'token' },
      { id: 'c', name: 'Colossus', component: 'meld_result' },
    ];
    // The first part counts because its name ends in "Emblem", whatever its component.
    expect(rules.getAssociatedTokens({ all_parts })).toEqual(all_parts.slice(0, 2));
    expect(rules.getMeldResult({ all_parts })?.id).toBe('c');

    const flip = { layout: 'flip', card_faces: [{}, {}] };
    // A picture on the second face makes the card two-sided, so it is not read upside down but can
    // still be flipped.
    const twoSided = { ...flip, card_faces: [{}, { image_uris: { normal: 'back.jpg' } }] };
    expect([flip, twoSided].map(rules.isRotatable)).toEqual([true, false]);
    expect([flip, twoSided, {}].map(rules.isFlippable)).toEqual([true, true, false]);
  });

  it('weighs statistics by copies', () => {
    const cards = [
      buildCard({
        cmc: 3,
        quantity: 2,
        rarity: 'rare',
        details: { tags: ['constructor', ' Ramp', 'ramp'] },
      }),
      buildCard({ type_line: 'Land', rarity: 'mythic' }),
      { quantity: 9 },
    ];
    // Copies weigh: (3 × 2 + 0 × 1) / 3 = 2. The bare record adds nothing, despite its quantity of
    // 9.
    expect(rules.getAverageCMC(cards)).toBe(2);
    // The zero in `details` must win over the card's own 3 and not pass for a missing value.
    expect(rules.getAverageCMC([{ ...cards[0], details: { cmc: 0 } }])).toBe(0);
    expect(rules.getAverageCMC([])).toBe(0);
    expect(rules.getTypeAverageMV(cards, 'types')).toEqual({ Creature: 3, Land: 0 });
    expect(rules.getPropDistribution(cards, { prop: 'rarity' })).toEqual({ Rare: 2, Mythic: 1 });
    // Plain objects inherit a "constructor", so a count must not start from an inherited value. "
    // Ramp" and "ramp" are one tag, counted once per copy: 2, not 4.
    const byTag = rules.getPropDistribution(cards, { prop: 'details.tags', capitalize: false });
    expect(Object.entries(byTag)).toEqual([
      ['constructor', 2],
      ['ramp', 2],
    ]);
  });

  it('reports distinct values only when they change', () => {
    const cards$ = new Subject<CardLike[]>();
    const seen: unknown[] = [];
    rules.getUniqueCardValues(cards$).subscribe((ids) => seen.push(ids.join('')));
    // "bab" is reduced and sorted to "ab", so the second list brings no change and emits nothing.
    for (const ids of ['bab', 'ab', 'c']) cards$.next([...ids].map((id) => ({ id })));
    expect(seen).toEqual(['ab', 'c']);
  });

  it('orders colours and checks tags', () => {
    expect(rules.sortColors(['g', 'x', 'w', 'C']).join('')).toBe('CWGX');
    expect([' Other ', '', 'a'.repeat(31), 'a'.repeat(30)].map(rules.verifyTag)).toEqual([
      false,
      false,
      false,
      true,
    ]);
    expect(rules.sanitizeTag(' Urza’s ')).toBe("urza's");
  });
});
