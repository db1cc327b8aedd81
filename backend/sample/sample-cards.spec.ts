/*
 * Checks the catalogue as sampleCards returns it, so the card texts, the parser, the rules and the
 * printing are tested together. One array is built up front and shared by the tests, which only
 * read it. Some figures are lower bounds that leave room for more cards, while the pinned
 * identifier and the count of layouts are exact.
 */
import { sampleCards } from './sample-cards';

describe('the sample catalogue', () => {
  const cards = sampleCards();
  // Gives the first printing in catalogue order, so the fields expected below should be ones that
  // hold for the card in any set, the pinned identifier apart.
  const named = (name: string) => cards.find((card) => card.name === name);
  const distinct = (key: (card: (typeof cards)[number]) => unknown) => new Set(cards.map(key));

  it('is large enough to use, and keeps its identifiers, which stored decks rely on', () => {
    expect(cards.length).toBeGreaterThanOrEqual(600);
    expect(distinct((card) => card.oracle_id).size).toBeGreaterThanOrEqual(400);
    // Identifiers are hashed from set code and name, so this fails as soon as two designs of the
    // same name land in one set.
    expect(distinct((card) => card.id).size).toBe(cards.length);
    expect(distinct((card) => `${card.set} ${card.collector_number}`).size).toBe(cards.length);
    expect(distinct((card) => card.layout).size).toBe(21);
    // Belongs to the printing in the oldest set, which setsOf puts first for this card. It changes
    // if the set code, the name or the hashing does.
    expect(named('Lightning Bolt')?.id).toBe('ff85a3f8-52a2-458b-8287-37967b914c5b');
  });

  it('has no line that was misread', () => {
    for (const card of cards) {
      expect(card.rarity, card.name).toMatch(/^(common|uncommon|rare|mythic|special)$/);
      // A missing price shows up as the text "NaN" in the prices; a bare numeric NaN would turn
      // into null here. "~" is replaced only in the text cell, so one that is left means the
      // columns have shifted.
      expect(JSON.stringify(card), card.name).not.toMatch(/NaN|~|\|/);
    }
  });

  // Objects may have more fields than listed here, but arrays must match in full: Spectral
  // Procession has to be linked to one Spirit token and nothing else.
  it.each([
    ['Fire // Ice', { cmc: 4, colors: ['R', 'U'], mana_cost: '{1}{R} // {1}{U}' }],
    ['Spectral Procession', { cmc: 6, all_parts: [{ name: 'Spirit', component: 'token' }] }],
    ['Lingering Souls', { colors: ['W'], color_identity: ['B', 'W'], keywords: ['Flashback'] }],
    ['Baneslayer Angel', { keywords: ['First strike', 'Flying', 'Lifelink', 'Protection'] }],
    ['Black Lotus', { cmc: 0, legalities: { vintage: 'restricted', commander: 'banned' } }],
    ['Goblin', { cmc: 0, colors: ['R'], legalities: { legacy: 'not_legal' } }],
  ])('derives the rules of %s', (name, fields) => {
    expect(named(name)).toMatchObject(fields);
  });

  // The string is spread into its letters, which gives one test for each colour.
  it.each([...'WUBRG'])('holds enough for a standard deck of %s', (color) => {
    // Joining the colours and comparing with a single letter leaves out cards of several colours.
    const own = cards.filter(
      (card) => card.colors?.join() === color && card.legalities?.['standard'] === 'legal',
    );
    // Counts names rather than cards, as reprints would otherwise count repeatedly.
    expect(new Set(own.map((card) => card.name)).size).toBeGreaterThanOrEqual(12);
  });
});
