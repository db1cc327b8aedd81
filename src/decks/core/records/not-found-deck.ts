/*
 * Builds one constant deck record to show in place of a deck that can't be found. The pairs of ids
 * become entries of one copy each in the main zone, and `createEmptyDeck` takes them together with
 * the texts and the icon. The result is a single shared object, so code can recognise it by
 * identity, as the spec of `DeckResolver` does with `toBe`.
 */
import { createEmptyDeck } from './create-empty-deck';
import type { Deck } from './deck';

/**
 * Used for both `id` and `sourceId`, which must stay equal for the deck to count as its own owner.
 */
const ID = '0380504c-6d22-404d-b6da-cf2fafea879a';

/** Printing and card of each entry. */
const CARDS = [
  ['942cf220-472c-48f6-8f60-993939ea5ab8', '8adbba6e-03ef-4278-aec5-8a4496b377a8'],
  ['e534731d-2bc0-4af7-8143-96cc4b2d6438', '6c2c8bf3-9bf8-4a86-89d3-3bb36260dc51'],
  ['4dfff4a8-43ae-41d4-acca-998234f9df35', '4a3f1110-919c-4fd0-8154-9c9441a7d770'],
  ['1e5fc39d-590a-436b-ab90-a1741d2ae3da', '98014ad2-7a2b-45f5-808c-edd4d0b2c597'],
  ['601eed5c-436d-425b-a45f-07881ad893c8', '1c68e877-ee47-42bf-a867-3f7f479eae1c'],
  ['ff23b1c2-7b99-4504-8944-ada264725524', 'd8c70f2f-985c-4982-97eb-99da3810e048'],
  ['f5fb391a-2687-461d-b5ef-a494287ddb5d', '820ba630-c543-491c-8c77-ada69b01c79d'],
  ['09aa7744-680f-4c2a-8fa0-9cb0c176ae8f', 'e6813885-b629-4bd4-b445-da8ab4363080'],
] as const;

/** Shown for a URL that leads to no deck. It is its own owner, so nobody may edit it. */
export const NOT_FOUND_DECK: Deck = createEmptyDeck({
  id: ID,
  sourceId: ID,
  source: '404',
  format: '404',
  name: 'Deck not found',
  description: 'Your eyes strain to see through the consuming darkness.',
  notes:
    'A cold breeze rushes past you as the crypt door opens. Nothing is inside - whatever was, is now gone.',
  featuredCard: {
    id: 'e88ae6bf-9c58-4543-ba66-19ea41d01e9b',
    oracle_id: 'a31a66ee-5ddf-4d70-9ae9-725fc7327706',
  },
  main: CARDS.map(([id, oracle_id]) => ({ id, oracle_id, quantity: 1 })),
});
