/*
 * Reduces decks and binders to the small plain entries that the search lists and stores, with
 * names from the shared naming helpers.
 */
import { getBinderName } from '#collection/core';
import { type DeckLike, getDeckName, type ListMatch } from '#decks/core';
import type { Nil } from '#util';
import type { ItemEntry } from './global-search-state';

interface Described {
  id: string;
  name?: string | Nil;
  description?: string;
}

export function deckEntry(deck: DeckLike & { id: string }, match?: ListMatch): ItemEntry {
  const { id, description, details } = deck;
  // Only null or undefined falls through to `details.colors`; an empty list in the stats is kept.
  const colors = details?.stats?.colors ?? details?.colors;
  return { type: 'deck', id, name: getDeckName(deck), description, colors, match };
}

export function binderEntry(binder: Described, match?: ListMatch): ItemEntry {
  const { id, description } = binder;
  return { type: 'binder', id, name: getBinderName(binder), description, match };
}
