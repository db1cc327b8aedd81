/*
 * Produces the texts and paths under which zones, decks and deck changes are shown. A deck's
 * display name also feeds its URL, so the fallback for nameless decks ends up in both. Change
 * titles reuse the zone names, and missing decks or changes lead to fallbacks instead of errors.
 */
import { type Nil, NIL_UUID, Strings, Urls } from '#util';
import type { DeckChange } from '../card-lists';
import type { DeckLike } from '../records';

export interface ZoneNameOptions {
  /**
   * Only "short" has an effect, and only for the sideboard; "long" equals leaving it out.
   */
  style?: 'short' | 'long';
  capitalize?: boolean;
}

/**
 * Three keys are still listed by name; a fourth turns the title into "Multiple changes".
 */
const MAX_KEYS_IN_TITLE = 3;

export function getZoneName(
  zone: string,
  { style, capitalize = true }: ZoneNameOptions = {},
): string {
  const sideboard = style === 'short' ? 'side' : 'sideboard';
  // Only "maybe" and "sb" are translated. Any other key passes through, which lets change titles
  // send in keys that aren't zones.
  const name = zone === 'maybe' ? 'ideas' : zone === 'sb' ? sideboard : zone;
  return capitalize ? Strings.capitalizeFirst(name) : name;
}

export function getDeckName(deck: DeckLike | Nil): string {
  const name = typeof deck?.name === 'string' ? deck.name.trim() : '';
  if (!name) return 'Unnamed Deck';
  // Arena gives its starter decks keys in place of names.
  return isFromArena(deck) && name.toLowerCase().includes('precon') ? 'Starter Deck' : name;
}

/** Whether the deck was read from Arena. */
export function isFromArena(deck: DeckLike | Nil): boolean {
  return typeof deck?.source === 'string' && deck.source.includes('arena');
}

export function getDeckNameURL(deck: DeckLike | Nil): string {
  return Urls.urlify(getDeckName(deck));
}

/** The path of the deck's page. */
export function getDeckURL(deck: DeckLike | Nil): string {
  return `/decks/${getDeckNameURL(deck)}/${deck?.id || NIL_UUID}`;
}

/** Renames the given record, in place, if one of the decks has its name. */
export function ensureUniqueDeckName(deck: DeckLike | Nil, decks: readonly DeckLike[] | Nil): void {
  if (!deck || !decks) return;
  deck.name = Strings.ensureUniqueName(
    deck.name,
    decks.map((other) => other?.name),
  );
}

export function getChangeCount(change: Partial<DeckChange> | Nil): number {
  const members: unknown[] = Object.values(change?.diff ?? {});
  // Members that aren't arrays don't count: two entries in `main` plus a changed name make 2.
  return members.filter(Array.isArray).reduce((count, member) => count + member.length, 0);
}

export function getChangeSummary(change: Partial<DeckChange> | Nil): string {
  // An empty description also falls back to the keys, which appear here untranslated.
  return change?.description || Object.keys(change?.diff ?? {}).join(', ');
}

export function getChangeTitle(change: Partial<DeckChange> | Nil): string {
  if (!change?.diff) return '';
  if (change.name) return change.name;
  const keys = Object.keys(change.diff);
  if (keys.length > MAX_KEYS_IN_TITLE) return 'Multiple changes';
  return keys
    .map((key) => (key === 'featuredCard' ? 'Deck Icon' : getZoneName(key, { style: 'short' })))
    .join(', ');
}
