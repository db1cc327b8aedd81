// The one index of owned cards. Each binder and each zone of a deck has its part, which is
// made when it is first asked. An edit replaces only what it changes, and the other parts stay.

import { type CardLike, presentOracleId, selectProperties } from '#cards/core';
import {
  type Deck,
  type DeckCard,
  type DeckZoneKey,
  isCountedEntry,
  PLAYED_ZONES,
  zoneOf,
} from '#decks/core';
import type { Nil } from '#util';
import type { Binder, BinderType } from '../records';
import { BinderPart } from './binder-part';
import {
  COLLECTED_TYPES,
  type CollectedEntry,
  type CollectionIndexResult,
  createIndexResult,
} from './collection-index-result';
import { entriesOfCard, type MatchOptions } from './result-lookups';

export type AskedCards = readonly CardLike[] | 'all';

export interface OwnedSearchOptions extends MatchOptions {
  /** Fields that each entry takes from the card for which it was found. */
  keepProps?: readonly string[];
}

export interface BinderSearchOptions extends OwnedSearchOptions {
  predicate?: (entry: CollectedEntry) => unknown;
}

export interface DeckSearchOptions extends OwnedSearchOptions {
  /** The main deck and the sideboard by default. */
  zones?: readonly DeckZoneKey[];
  predicate?: (deck: Deck) => unknown;
}

export function isInventoryDeck(deck: Deck): boolean {
  return !!deck.inventoryEnabled && !deck.tags?.includes('archived');
}

/** An entry without a type is owned; one of an unknown type belongs nowhere. */
export function bucketOfEntry({ details }: DeckCard): BinderType | undefined {
  return COLLECTED_TYPES.find((bucket) => bucket === (details?.type || 'haves'));
}

/** Drops the cards that would find the same entries again, which would then be counted twice. */
export function withoutRepeats(
  cards: AskedCards | Nil,
  { exact, keepProps }: OwnedSearchOptions,
): AskedCards {
  if (cards === 'all') return cards;
  const seen = new Set<string | undefined>();
  return (cards ?? []).filter((card) => {
    if (!card) return false;
    const id = exact ? card.id : presentOracleId(card.oracle_id);
    const key = keepProps ? `${id}${JSON.stringify(selectProperties(card, keepProps))}` : id;
    return !seen.has(key) && seen.add(key);
  });
}

export function findInBinder(
  binder: Binder,
  cards: AskedCards,
  { exact, keepProps, predicate }: BinderSearchOptions,
): CollectedEntry[] {
  const part = BinderPart.of(binder);
  if (cards === 'all') return part.allEntries();

  const found: CollectedEntry[] = [];
  for (const card of cards) {
    for (const entry of part.entriesOf(card.oracle_id)) {
      if ((exact && entry.id !== card.id) || (predicate && !predicate(entry))) continue;
      found.push(keepProps ? { ...entry, ...selectProperties(card, keepProps) } : entry);
    }
  }
  return found;
}

export function findInDeck(
  deck: Deck,
  cards: AskedCards,
  { exact, keepProps = [], zones = PLAYED_ZONES }: DeckSearchOptions,
): CollectionIndexResult {
  const result = createIndexResult();
  const { id: deckId, name: deckName } = deck;
  for (const card of cards === 'all' ? [null] : cards) {
    for (const zone of zones) {
      const entries = zoneOf(deck, zone);
      for (const entry of card ? entriesOfCard(entries, card, { exact }) : entries) {
        const bucket = isCountedEntry(entry) && bucketOfEntry(entry);
        if (!bucket) continue;
        const kept = card && selectProperties(card, keepProps);
        result[bucket].push({ ...entry, zone, ...kept, deckId, deckName, deckZone: zone });
      }
    }
  }
  return result;
}
