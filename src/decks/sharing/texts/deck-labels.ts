import { AppConstants } from '#core';
import { type DeckLike, getDeckName } from '#decks/core';
import { Strings, Urls } from '#util';

/** Opens a shared text: "Burn: Fast and cheap" and an empty line. Empty if there is nothing to say. */
export function deckToHeader(deck: DeckLike): string {
  const name = Strings.isNilOrEmpty(deck.name) ? '' : `${getDeckName(deck)}: `;
  const header = name + (deck.description ?? '');
  return header.trim() ? `${header}\n\n` : header;
}

/** The deck's public URL. */
export function deckToUrl({ name, id = '' }: DeckLike): string {
  const slug = Urls.urlify(getDeckName({ name }));
  return `${AppConstants.APP_URL}/decks/${slug}/${encodeURIComponent(id)}`;
}

/** "quivane-mono-red-<id>.txt". The id of another user's deck is outside input. */
export function deckToFileName(deck: DeckLike, extension: string): string {
  const id = deck.id?.replace(/[^a-z\d-]/gi, '');
  return `quivane-${Urls.urlify(getDeckName(deck))}${id ? `-${id}` : ''}.${extension}`;
}
