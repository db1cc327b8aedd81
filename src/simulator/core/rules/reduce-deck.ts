/*
 * Turns a populated deck into the smaller form that the table keeps. `getReducedDeck` walks the
 * zones, lets `zoneApartOf` choose between the card's own zone and a separate list, and stores
 * what `getReducedCard` makes of it, search text included. `assertDeckValid` is a separate check
 * that the cards to be dealt are populated; the reduction doesn't call it.
 */
import { cardIsType, type CardLike } from '#cards/core';
import type { DeckLike } from '#decks/core';
import { type Nil, Objects } from '#util';
import {
  REDUCED_CARD_PROPERTIES,
  type ReducedCard,
  type ReducedDeck,
  REQUIRED_CARD_PROPERTIES,
} from '../records';
import { asSnapshot } from './snapshot';

const DECK_ZONES = ['main', 'sb', 'command', 'maybe'] as const;
type ReducedZone = (typeof DECK_ZONES)[number] | 'tokens' | 'other';

export interface ReduceOptions {
  zones?: readonly ReducedZone[];
}

/** For example `["Shock","Deal 2 damage.","Instant"]`. */
export function compressSearchableText(card: CardLike | Nil): string {
  if (!card) return '';
  const faces = card.card_faces ?? [];
  const rules = faces.map((face) => face.oracle_text).join(',');
  // Faces are joined by commas, and a face without text leaves an empty piece. A card without
  // faces gives `["Shock","",""]`.
  return JSON.stringify([card.name, rules, faces.map((face) => face.type_line).join(',')]);
}

export function getReducedCard(card: CardLike): ReducedCard {
  const kept = Object.fromEntries(REDUCED_CARD_PROPERTIES.map((key) => [key, card[key]]));
  return Objects.clone({ ...kept, searchText: compressSearchableText(card) }) as ReducedCard;
}

/** What an instance takes over from its card record. */
export function getSimulatorCard(card: CardLike): { name: string; oracle_id: string } {
  return { name: card.name ?? '', oracle_id: card.oracle_id ?? '' };
}

/** The populated deck with reduced cards, of which tokens and the like get zones of their own. */
export function getReducedDeck(deck: DeckLike, options?: ReduceOptions): ReducedDeck;
export function getReducedDeck(
  deck: DeckLike | Nil,
  options?: ReduceOptions,
): ReducedDeck | undefined;
export function getReducedDeck(deck: DeckLike | Nil, options: ReduceOptions = {}) {
  if (!deck) return undefined;
  const source: Partial<Record<ReducedZone, (CardLike | Nil)[]>> = deck;
  const zones: Partial<Record<ReducedZone, ReducedCard[]>> = {};
  const apart = { tokens: [] as ReducedCard[], other: [] as ReducedCard[] };
  // `tokens` and `other` are read whatever the options say, so a deck that is reduced again keeps
  // the cards set apart earlier. The set stops a zone that is named twice from being read twice,
  // which would double its cards in `apart`.
  for (const zone of new Set([...(options.zones ?? DECK_ZONES), 'tokens', 'other'] as const)) {
    const staying: ReducedCard[] = (zones[zone] = []);
    for (const card of source[zone] ?? []) {
      if (!card) continue;
      const home = zoneApartOf(card);
      (home ? apart[home] : staying).push(getReducedCard(card));
    }
  }
  const featuredCard = deck.featuredCard && getReducedCard(deck.featuredCard);
  // Later spreads win: reduced zones replace those of the deck, and the lists in `apart`, gathered
  // from every zone read, stand as `tokens` and `other`. A zone left out of `options.zones` comes
  // through `...deck` with its cards unreduced.
  return asSnapshot(Objects.clone({ ...deck, ...zones, ...apart, featuredCard }) as ReducedDeck);
}

/**
 * Looks at the layout and the front face only; undefined leaves the card in its zone. A
 * Contraption listed in `main` thus moves to `other`.
 */
function zoneApartOf(card: CardLike): 'tokens' | 'other' | undefined {
  const has = (prop: 'types' | 'subtypes', ...words: string[]) =>
    cardIsType(card, words, { face: 0, prop });
  if (card.layout === 'token' || card.layout === 'emblem') return 'tokens';
  if (has('types', 'Attraction', 'Token', 'Emblem')) return 'tokens';
  if (has('subtypes', 'Attraction', 'Contraption', 'Scheme')) return 'other';
  // "Scheme" is printed as a type, and older records have it among the subtypes.
  return has('types', 'Plane', 'Phenomenon', 'Scheme') ? 'other' : undefined;
}

/** Throws unless every card that will be dealt carries its card record. */
export function assertDeckValid(deck: DeckLike | Nil): asserts deck is DeckLike {
  if (!deck) throw new Error('Deck must be provided.');
  // A missing zone puts an undefined entry in the flattened list, which the `card?.id` test below
  // skips. `maybe` is not checked, as it isn't dealt.
  const cards: (CardLike | Nil)[] = [deck.main, deck.sb, deck.command].flat();
  for (const card of cards) {
    // Entries without an id or a positive quantity are passed over, so they may lack the required
    // properties.
    if (!card?.id || !((card.quantity ?? 0) > 0)) continue;
    if (REQUIRED_CARD_PROPERTIES.some((key) => card[key] == null)) {
      throw new Error('Cannot join simulation with unpopulated deck.');
    }
  }
}

/** For example "'Opt', 'Shock'." */
export function getJoinedCardNames(
  cards: readonly { name?: string }[] | Nil,
  options: { default?: string } = {},
): string {
  // An empty list joins to an empty string, hence `||` rather than `??`: `[]` without a default
  // gives "No other cards."
  const names = cards?.map(({ name }) => `'${name}'`).join(', ');
  return `${names || options.default || 'No other cards'}.`;
}
