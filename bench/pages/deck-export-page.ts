/*
 * Times two ways of writing a deck of 1000 entries as text, `deckToText` and the simpler
 * `plainText`, and then the making of a PDF from the first 100 entries. The entries are built once
 * at load and shared by the runs, so `plainText` adds up quantities in records of its own and
 * leaves the cards unchanged.
 */
import '@angular/compiler';
import { createApplication } from '@angular/platform-browser';
import { buildCard } from '#cards/core/testing';
import type { PopulatedDeckCard } from '#decks/core';
import { DeckExporter, deckToText } from '#decks/sharing';
import { measure } from '../harness';

const TYPES = ['Creature', 'Planeswalker', 'Instant', 'Sorcery', 'Artifact', 'Enchantment', 'Land'];

/** Every tenth entry is a second printing of an earlier card. Real records come from JSON. */
const entries: PopulatedDeckCard[] = JSON.parse(
  JSON.stringify(
    Array.from({ length: 1000 }, (_, index) => {
      // 97 and 900 share no factor, so entries 0 to 899 name 900 different cards in scattered
      // order, and entry 900 is `Card 0` again, like entry 0.
      const card = (index * 97) % 900;
      const fields = { type_line: TYPES[card % TYPES.length], mana_cost: `{${card % 6}}` };
      return buildCard({ ...fields, id: `printing-${index}`, name: `Card ${card}`, quantity: 2 });
    }),
  ),
);

function plainText(): string {
  const merged = new Map<string, { card: PopulatedDeckCard; quantity: number }>();
  for (const card of entries) {
    const line = merged.get(card.oracle_id) ?? { card, quantity: 0 };
    line.quantity += card.quantity;
    merged.set(card.oracle_id, line);
  }
  // The first match in `TYPES` decides, so an artifact creature counts as a creature. A card that
  // matches none is grouped under `undefined`, which the walk over `TYPES` below does not read.
  const groups = Map.groupBy(merged.values(), ({ card }) =>
    TYPES.find((type) => card.card_faces?.[0]?.type_line?.includes(type)),
  );
  return TYPES.flatMap((type) =>
    (groups.get(type) ?? [])
      .sort(({ card: a }, { card: b }) => a.cmc! - b.cmc! || a.name.localeCompare(b.name))
      .map(({ card, quantity }) => `${quantity} ${card.name}  \n`),
  ).join('');
}

async function probe() {
  const exporter = (await createApplication()).injector.get(DeckExporter);
  const deck = { name: 'Cube', main: entries.slice(0, 85), sb: entries.slice(85, 100) };
  return {
    text: await measure(() => deckToText({ main: entries }), { calls: 20 }),
    plainText: await measure(plainText, { calls: 20 }),
    sheet: await measure(() => exporter.deckToPdf(deck)),
  };
}

declare global {
  var deckExportProbe: typeof probe | undefined;
}
globalThis.deckExportProbe = probe;
