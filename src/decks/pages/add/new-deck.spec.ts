/*
 * Checks how a source deck becomes form values, how those merge with the source and an import into
 * a new record, and which forms are valid.
 */
import { buildDeck, buildEntry } from '#decks/core/testing';
import { cloneFormOf, isValidForm, toNewDeck } from './new-deck';

describe('a new deck', () => {
  it('copies a clone with its lineage, but without its owner, privacy or bracket', () => {
    const source = buildDeck({
      name: 'Burn (1)',
      version: 7,
      sourceId: 'someone',
      private: true,
      main: [buildEntry('Shock', 4)],
      details: { tier: 4, rating: 5, source: { id: 'first', version: 2 } },
    });
    // The source is itself among the stored decks, so "Burn (1)" is taken and the copy becomes
    // "Burn (2)". Its parent is the source at version 7, while the root stays the source's own
    // origin.
    const deck = toNewDeck(cloneFormOf(source, [source]), source, null);
    expect(deck).toMatchObject({ name: 'Burn (2)', private: false, main: source.main });
    expect([deck.id, deck.sourceId, deck.version]).toEqual([undefined, undefined, undefined]);
    expect(deck.details).toEqual({
      tier: 0,
      tags: [],
      source: { id: 'deck', version: 7, rootId: 'first', rootVersion: 2 },
    });
  });

  it('can copy any deck as it is, and takes none into the archive', () => {
    const tags = ['archived', 'a', 'b', 'c', 'd', 'e'];
    // The name is cut to 100 - 6 = 94 characters. The archive tag is removed before the tags are
    // cut, so it doesn't cost one of the other five its place.
    const source = buildDeck({ name: 'x'.repeat(100), description: 'x'.repeat(2000), tags });
    const form = cloneFormOf(source, [source]);
    expect([isValidForm(form), form.tags]).toEqual([true, ['a', 'b', 'c', 'd', 'e']]);
  });

  it('reduces imported cards to entries with a refId', () => {
    const card = { id: 'a', oracle_id: 'b', quantity: 3, name: 'Shock' };
    expect(toNewDeck({}, null, buildDeck({ maybe: [card] })).maybe).toEqual([
      { id: 'a', oracle_id: 'b', quantity: 3, refId: expect.any(String) },
    ]);
  });

  // The first row sits on both limits, and each of the others exceeds one of them by a single
  // character.
  it.each([
    [100, 1024, true],
    [101, 0, false],
    [0, 1025, false],
  ])('with a name of %i and a description of %i characters is valid: %s', (name, text, isValid) => {
    const form = { format: 'modern', name: 'x'.repeat(name), description: 'x'.repeat(text) };
    expect(isValidForm(form)).toBe(isValid);
  });
});
