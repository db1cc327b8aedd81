/*
 * Checks, on one small deck, which entries count as makers and which of their parts count as
 * tokens.
 */
import type { CardPart } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import { buildDeck, buildPopulatedEntry } from '#decks/core/testing';
import { possibleSourcesOf, toTokenGroups } from './token-groups';

it('groups the tokens and emblems of main deck and sideboard by card', () => {
  const records = ['Goblin', 'Krenko Emblem', 'Krenko'].map((name) => buildCard({ name }));
  const [goblin, emblem, itself] = records.map(({ id, name }) => ({ id, name }));
  // The third part has 'Card' in its type line but bears the maker's own name, so tokenIdsOf drops
  // it.
  const all_parts = [
    { ...goblin, component: 'token' },
    { ...emblem, component: 'combo_piece' },
    { ...itself, component: 'combo_piece', type_line: 'Card' },
  ] as CardPart[];
  const maker = (name: string, quantity: number) =>
    buildPopulatedEntry({ ...buildCard({ name }), all_parts }, quantity);
  const deck = buildDeck({
    main: [maker('Krenko', 1), buildPopulatedEntry(buildCard({ name: 'Shock' }))],
    sb: [maker('Krenko', 2)],
    maybe: [maker('Matron', 1)],
  });
  // Both Krenko entries share a group whose source is the later one, hence quantity 2, not 3. The
  // maybe zone is not read.
  expect(toTokenGroups(possibleSourcesOf(deck), records)).toMatchObject([
    { source: { name: 'Krenko', quantity: 2 }, tokens: [goblin, emblem] },
  ]);
});
