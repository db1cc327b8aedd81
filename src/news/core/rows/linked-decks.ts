/*
 * Finds deck links by pattern and turns each into a readable name and a path within the app.
 */
import { decodeLeniently } from '#core';
import { TitleifyPipe } from '#ui';
import { Strings } from '#util';

export interface LinkedDeck {
  name: string;
  path: string;
}

/** The decks on our own site among an article's links: "https://{domain}/decks/boros-burn/{id}". */
export function linkedDecks(links: readonly string[] | undefined, domain: string): LinkedDeck[] {
  const deckLink = new RegExp(`${Strings.escapeRegExp(domain)}/decks/([^/]+)/([^/ ]+)`, 'i');
  return (links ?? []).flatMap((link) => {
    const [, name, id] = deckLink.exec(link) ?? [];
    // A link that doesn't match leaves `name` undefined and drops out, so the result may be
    // shorter than the input.
    if (!name) return [];
    const words = new TitleifyPipe().transform(decodeLeniently(name));
    return { name: Strings.capitalize(words), path: `/decks/${name}/${id}` };
  });
}
