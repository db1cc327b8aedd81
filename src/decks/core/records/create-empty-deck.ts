import type { Deck, NewDeck } from './deck';

/** A deck without cards, with the given fields in place of its defaults. It gets no id here. */
export function createEmptyDeck(fields: Partial<Deck> & { id: string }): Deck;
export function createEmptyDeck(fields?: Partial<Deck>): NewDeck;
export function createEmptyDeck(fields?: Partial<Deck>): NewDeck {
  const now = Date.now();
  return {
    created: new Date(now),
    updated: new Date(now),
    version: 0,
    main: [],
    sb: [],
    command: [],
    maybe: [],
    tokens: [],
    archetypes: [],
    sideboardPlans: [],
    tags: [],
    details: {},
    ...fields,
  };
}
