/*
 * Tests the deck checks on tiny invented cards, with whole decks written as one line of text.
 * deckOf turns such a line into zones and sends them through readPlayedCards, so merging copies is
 * tested along with validateDeck and assessBracket. Cards go by their names as ids, and CARDS
 * holds only what sets each apart from the card that buildBulkCard makes.
 */
import { buildBulkCard, type BulkCard } from '#backend/testing';
import { toCard } from '../catalogue/to-card';
import { assessBracket } from './assess-bracket';
import { readPlayedCards } from './played-cards';
import { validateDeck } from './validate-deck';

const legend = (oracle_text: string, color: string) => ({
  type_line: 'Legendary Creature — Elf',
  oracle_text,
  color_identity: [color],
});

/**
 * Waste fills up decks, as a basic land may be repeated freely. Reprint shares Bear's oracle id,
 * so both count as one card. Names have to be single words of plain letters, or deckOf would split
 * them.
 */
const CARDS: Record<string, Partial<BulkCard>> = {
  Waste: { type_line: 'Basic Land' },
  Bear: { color_identity: ['G'], cmc: 4 },
  Reprint: { oracle_id: buildBulkCard({ name: 'Bear' }).oracle_id },
  Dwarf: { oracle_text: 'A deck can have up to seven cards named Dwarf.' },
  Lotus: { legalities: { modern: 'not_legal', legacy: 'banned', vintage: 'restricted' } },
  Dear: { legalities: { penny: 'not_legal' } },
  Loner: legend('', 'R'),
  Red: legend('Partner (You can have two commanders.)', 'R'),
  Green: legend('Flying\nPartner', 'G'),
  Twin: legend('Partner with Loner', 'R'),
  Hero: legend('Choose a Background', 'R'),
  Past: { type_line: 'Legendary Enchantment — Background', color_identity: ['G'] },
  Friend: legend('Companion — Be nice.', 'G'),
  Walker: { type_line: 'Legendary Planeswalker — Ada', color_identity: ['R'] },
  Growth: { type_line: 'Instant', color_identity: ['G'] },
  Changer: { game_changer: true },
  Quake: { oracle_text: 'Destroy all artifacts, creatures, and lands.' },
  Warp: { oracle_text: 'Take an extra turn after this one.' },
};

/**
 * A name that isn't in CARDS, such as Stranger, gives undefined, as for a printing that the
 * catalogue lacks.
 */
const catalogue = {
  byId: (name: string) => CARDS[name] && toCard(buildBulkCard({ name, ...CARDS[name] })),
};

/** "main / sideboard / command zone / companion", each as in "4 Bear, Lotus". */
function deckOf(text: string) {
  // A missing count means one copy. A blank zone, as in "99 Waste / / Loner", becomes an empty
  // list, and zones left off at the end stay undefined.
  const [main, sb, command, companion] = text.split('/').map((zone) =>
    [...zone.matchAll(/(\d*) ?([a-z]+)/gi)].map(([, count, id = '']) => ({
      id,
      quantity: Number(count || 1),
    })),
  );
  return readPlayedCards({ main, sb, command, companion }, catalogue);
}

it('counts the copies that are listed under a former oracle id with the others', () => {
  const bear = toCard(buildBulkCard({ name: 'Bear' }))!;
  // The first id is the present one, so both entries get the key "present" and 3 + 3 copies become
  // 6.
  const all_oracle_ids = ['present', 'former'];
  const byId = (oracle_id: string) => ({ ...bear, oracle_id, all_oracle_ids });
  const main = ['former', 'present'].map((id) => ({ id, quantity: 3 }));
  expect(readPlayedCards({ main }, { byId }).main).toMatchObject([{ key: 'present', quantity: 6 }]);
});

describe('validateDeck', () => {
  // Each row has a format, a deck and one pattern for each expected violation, in the order in
  // which validateDeck reports them: size, copies, legality, commanders, companions. A row without
  // patterns expects a valid deck or a format that isn't checked. "99 Waste, Loner / / Loner" and
  // "99 Waste / / Loner" both pass, because a repeated commander counts once towards the 100.
  it.each<[string, string, ...RegExp[]]>([
    [' Modern', '53 Waste, 7 Dwarf / 15 Waste'],
    ['modern', '59 Waste / 16 Waste', /^main .*at least 60.* 59/, /^sb .* has 16/],
    ['modern', '57 Waste, 2 Bear, Reprint / 2 Bear', /^main .*4 copies.* 5/, /^sb .*4 copies/],
    ['modern', '59 Waste, Lotus / Stranger', /not legal/, /^sb Stranger is not in the card/],
    ['legacy', '59 Waste, Lotus', /banned in Legacy/],
    ['vintage', '58 Waste, 2 Lotus', /one copy of Lotus/],
    ['penny dreadful', '59 Waste, Dear', /not legal/],
    ['draft', '40 Bear / 30 Bear'],
    ['other', 'Lotus'],
    ['modern', '60 Waste / Bear / Bear / Bear', /^command Bear cannot be a companion/],
    ['commander', '99 Waste, Loner / / Loner'],
    ['commander', '99 Waste / / Loner'],
    ['commander', '100 Waste / / Loner', /exactly 100.* 101/],
    ['commander', '99 Waste, Bear', /^command The deck needs a commander/],
    ['commander', '99 Waste / / Bear', /Bear cannot be a commander/],
    ['commander', '97 Waste, 2 Bear / / Loner', /one copy of Bear/, /Bear is outside/],
    ['commander', '99 Waste / / Loner / Friend', /^command Friend is outside/],
    ['commander', '97 Waste, Bear / / Red, Green'],
    ['commander', '98 Waste / / Loner, Twin'],
    ['commander', '97 Waste, Bear / / Past, Hero'],
    ['commander', '98 Waste / / Twin, Red', /cannot be commanders together/],
    ['commander', '99 Waste / / Past', /Background needs/],
    ['commander', '97 Waste / / Red, Green, Loner', /two commanders at most/],
    ['oathbreaker', '59 Waste / / Walker', /signature spell/],
    ['oathbreaker', '58 Waste / / Walker, Growth', /Growth is outside/],
    ['tiny leaders', '48 Waste, Bear / / Green', /mana value above 3/],
  ])('judges in %s: %s', (format, deck, ...expected) => {
    // The zone goes in front of the message so that a pattern can test both, as /^sb .* has 16/
    // does.
    const found = validateDeck(deckOf(deck), format).map((one) => `${one.zone} ${one.message}`);
    expect(found).toEqual(expected.map((pattern) => expect.stringMatching(pattern)));
  });
});

describe('assessBracket', () => {
  // Columns: deck, chosen tier, resulting tier, number of violations. With 0 chosen, the cards
  // decide the tier. In "3 Changer / / Changer" the commander is also in the main deck, so there
  // are three copies and not four, which would mean tier 4.
  it.each([
    ['2 Warp', 0, 2, 0],
    ['3 Warp', 0, 3, 0],
    ['3 Changer / / Changer', 0, 3, 0],
    ['4 Changer', 0, 4, 0],
    ['Quake', 0, 4, 0],
    ['Warp, Changer, Bear', 1, 1, 2],
    ['9 Changer, Quake', 5, 5, 0],
  ])('puts "%s", with tier %i chosen, into tier %i', (deck, chosen, tier, violations) => {
    const bracket = assessBracket(deckOf(deck), chosen);
    expect([bracket.tier, bracket.violations?.length]).toEqual([tier, violations]);
  });
});
