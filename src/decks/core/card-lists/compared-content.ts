// What counts when two decks or two binders are compared. The diffs are built on this. Asking only
// whether there is a difference, as is done after every edit, needs no text diff and no library.

import { type CardIndex, type CardLike, listify } from '#cards/core/pure';
import { Arrays, equal, getOwn, type Nil, Numbers, Objects } from '#util';
import { ALL_ZONES, type DeckLike } from '../records';
import type { PatchableBinder } from './card-list-diffs';
import { type EntryKeyOptions, unmatchedEntries } from './unmatched-entries';

/** Reads the value whose JSON text is compared, for each field of a deck diff. */
export const DECK_VALUES = {
  name: (deck: DeckLike) => deck.name ?? '',
  description: (deck: DeckLike) => deck.description ?? '',
  format: (deck: DeckLike) => deck.format ?? '',
  notes: (deck: DeckLike) => deck.notes ?? '',
  rating: (deck: DeckLike) => Numbers.ensureInteger(deck.details?.rating),
  tier: (deck: DeckLike) => Numbers.ensureInteger(deck.details?.tier),
  inventoryEnabled: (deck: DeckLike) => deck.inventoryEnabled ?? '',
} as const;

export const BINDER_VALUES = {
  name: (binder: PatchableBinder) => binder.name ?? '',
  description: (binder: PatchableBinder) => binder.description ?? '',
  type: (binder: PatchableBinder) => binder.type ?? '',
  inventoryEnabled: (binder: PatchableBinder) => binder.inventoryEnabled ?? true,
} as const;

export const DECK_ENTRY_KEY = {
  idProp: ({ id = '', oracle_id = '', refId }) => `${id}${oracle_id}${refId ?? id}`,
  include: ['details'],
} as const satisfies EntryKeyOptions<CardLike>;

export const BINDER_ENTRY_KEY = {
  idProp: ({ id, oracle_id, refId }) => `${id}${oracle_id}${refId ?? ''}`,
  include: ['details'],
} as const satisfies EntryKeyOptions<CardLike>;

/** Whether one deck is an edit of the other: their diff holds a change, or a setting differs. */
export function areDecksDifferent(a: DeckLike, b: DeckLike): boolean {
  return (
    Object.values(DECK_VALUES).some((read) => read(a) !== read(b)) ||
    areTagsDifferent(a, b) ||
    a.featuredCard?.oracle_id !== b.featuredCard?.oracle_id ||
    changedDeckSettings(a, b).length > 0 ||
    ALL_ZONES.some((zone) => areZonesDifferent(a[zone], b[zone]))
  );
}

/** Names what differs between two decks and has to be saved, although no diff holds it. */
export function changedDeckSettings(a: DeckLike, b: DeckLike): string[] {
  const order = ({ details }: DeckLike) => details?.tags ?? [];
  const hidden = ({ details }: DeckLike) =>
    Object.entries(details?.tagsEnabled ?? {})
      .flatMap(([tag, isShown]) => (isShown === false ? tag : []))
      .sort();
  const [icon, other] = [a.featuredCard, b.featuredCard];
  return [
    !equal(order(a), order(b)) && 'group order',
    !equal(hidden(a), hidden(b)) && 'hidden groups',
    !a.private !== !b.private && 'privacy',
    icon?.oracle_id === other?.oracle_id && icon?.id !== other?.id && 'printing of the icon',
  ].filter((name) => name !== false);
}

function areZonesDifferent(a: readonly CardLike[] | Nil, b: readonly CardLike[] | Nil): boolean {
  if (a === b) return false;
  // Most edits change the number of copies, which spares comparing the entries.
  const copiesIn = (entries: typeof a) =>
    (entries ?? []).reduce((sum, entry) => sum + Numbers.ensureInteger(entry?.quantity), 0);
  return copiesIn(a) !== copiesIn(b) || unmatchedEntries(a, b, DECK_ENTRY_KEY).length > 0;
}

/** Whether the diff of the two binders holds a change. */
export function areBindersDifferent(a: PatchableBinder, b: PatchableBinder): boolean {
  return (
    Object.values(BINDER_VALUES).some((read) => read(a) !== read(b)) ||
    areTagsDifferent(a, b) ||
    a.featuredCard?.id !== b.featuredCard?.id ||
    hasChangedCard(a.cards, b.cards) ||
    hasChangedCard(b.cards, a.cards)
  );
}

/** The entries of an index, without those of the cards that it shares with another. */
export function listUnshared(index: CardIndex | Nil, other: CardIndex | Nil): CardLike[] {
  return [...unsharedCards(index, other)].flatMap((oracleId) => listCard(index, oracleId));
}

function hasChangedCard(index: CardIndex | Nil, other: CardIndex | Nil): boolean {
  for (const oracleId of unsharedCards(index, other)) {
    const [ours, theirs] = [listCard(index, oracleId), listCard(other, oracleId)];
    if (unmatchedEntries(ours, theirs, BINDER_ENTRY_KEY).length) return true;
  }
  return false;
}

function* unsharedCards(index: CardIndex | Nil, other: CardIndex | Nil): Generator<string> {
  if (index === other || !Objects.isObject(index)) return;
  for (const oracleId of Object.keys(index)) {
    if (index[oracleId] !== other?.[oracleId]) yield oracleId;
  }
}

function listCard(index: CardIndex | Nil, oracleId: string): CardLike[] {
  return listify({ [oracleId]: getOwn(index, oracleId) ?? {} });
}

function areTagsDifferent(a: { tags?: string[] }, b: { tags?: string[] }): boolean {
  return a.tags !== b.tags && Arrays.diffValues(a.tags ?? [], b.tags ?? []).length > 0;
}
