/*
 * Builds the fixed binder that stands in when an id leads nowhere, by giving the entries of the
 * missing deck ids of their own and indexing them.
 */
import { indexify } from '#cards/core/pure';
import { NOT_FOUND_DECK } from '#decks/core/pure';
import type { Binder } from './binder';

const ID = '519e4319-376a-4cbf-ad8e-157f9c9755aa';

/**
 * Paired with the deck's entries by position. They are constants because the entries go into the
 * checksum, which would change with fresh ids on each load.
 */
const REF_IDS = [
  'd16e4d52-a12a-4a8f-9434-eccaa7ee37b7',
  'f0df2167-58fe-43bb-a72e-f2dfdda7e535',
  '82ebf2a6-0b05-41a6-8a31-a61c8486ea43',
  '24ca7fb9-ec16-47b9-b6f7-94423c104cb8',
  '7a7e3a77-b7b2-40f7-b803-b1ca0e10076f',
  '48d9c440-e594-4388-9033-838ee8e0b28d',
  'e5245124-fa04-47e0-95a5-57d987f2d3aa',
  '1fd7d9f4-d14c-48f9-8f14-ad053b2844e9',
];

/** Shown for an id that leads nowhere. It has the words and the cards of the missing deck. */
export const NOT_FOUND_BINDER: Binder = {
  id: ID,
  sourceId: ID,
  source: '404',
  name: 'Binder not found',
  description: NOT_FOUND_DECK.description,
  notes: NOT_FOUND_DECK.notes,
  type: 'custom',
  inventoryEnabled: false,
  totalCards: 0,
  value: 0,
  featuredCard: NOT_FOUND_DECK.featuredCard,
  cards: indexify(NOT_FOUND_DECK.main.map((entry, i) => ({ ...entry, refId: REF_IDS[i] }))),
};
