import { type ArenaCardDatabase, type ArenaCardEntry, type ArenaDeck, listOf } from '../tracker';

/**
 * Gives the entries the name, set code and number by which our catalogue finds them. Unlike the
 * tracker's lists, it keeps the cards that Arena's database doesn't know.
 */
export function populateArenaCardList(
  database: ArenaCardDatabase,
  list: readonly ArenaCardEntry[] | undefined,
  defaults: { quantity?: number } = {},
): ArenaCardEntry[] {
  return listOf(list).map((entry) => {
    const card = database.findCard(entry.arena_id);
    if (!card) return entry;
    return {
      ...entry,
      quantity: entry.quantity ?? defaults.quantity,
      name: card.name,
      set_code: card.set.toLowerCase(),
      collector_number: String(parseInt(card.collector_number, 10) || 0),
    };
  });
}

export function populateDecks(database: ArenaCardDatabase, decks: readonly ArenaDeck[]) {
  const complete = (list: ArenaCardEntry[]) =>
    populateArenaCardList(database, list, { quantity: 1 });
  return listOf(decks).map(({ featuredCard, ...deck }): ArenaDeck => ({
    ...deck,
    ...(featuredCard && { featuredCard: populateArenaCardList(database, [featuredCard])[0] }),
    main: complete(deck.main),
    sb: complete(deck.sb),
    command: complete(deck.command),
  }));
}
