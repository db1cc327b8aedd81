/*
 * Turns a list of cards into the form fields of Cardhoarder's deck upload. Without a zone reader
 * each card gives a line for the main deck; with one, the zones decide which lines there are, and
 * the list supplies ids and quantities. Cards without an online id are left out on both ways.
 */
import type { CardLike } from '#cards/core';
import type { BulkPurchaseOptions, ZoneReader } from './purchase-options';

export interface CardhoarderLine {
  id: number;
  quantity: number;
  is_sideboard: 0 | 1;
}

/**
 * The regular id wins over the foil one, and an id of 0 counts as none.
 */
export function onlineIdOf(card: CardLike): number | undefined {
  return card.mtgo_id || card.mtgo_foil_id;
}

/** One line for each entry that exists in Magic Online. */
export function cardhoarderLines(
  cards: readonly CardLike[],
  zoneOf?: ZoneReader,
): CardhoarderLine[] {
  if (!zoneOf) return cards.flatMap((card) => lineOf(card, card.quantity, 0));
  // Only cards with an online id are kept, so that an entry of a zone can take over an id that the
  // list has and it lacks.
  const listed = new Map(cards.filter(onlineIdOf).map((card) => [card.id, card]));
  const zones = [zoneOf('main') ?? [], zoneOf('sb') ?? []];
  // Counts over both zones: a printing with 3 in the main deck and 1 in the sideboard has two
  // entries, and each keeps its own quantity.
  const held = Map.groupBy(zones.flat(), (entry) => entry.id);
  return zones.flatMap((zone, index) =>
    zone.flatMap((entry) => {
      const card = listed.get(entry.id) ?? entry;
      // The list doesn't tell how a printing is divided among several entries; they do.
      const { quantity } = held.get(entry.id)?.length === 1 ? card : entry;
      return lineOf(card, quantity, index ? 1 : 0);
    }),
  );
}

export function cardhoarderForm(
  lines: readonly CardhoarderLine[],
  { optimize }: Pick<BulkPurchaseOptions, 'optimize'>,
): Record<string, string | number> {
  const fields = lines.flatMap((line, n) =>
    Object.entries(line).map(([name, value]) => [`data[Deck][cards][${n}][${name}]`, value]),
  );
  return { utf8: '✓', 'data[Deck][optimize]': optimize ? 1 : 0, ...Object.fromEntries(fields) };
}

function lineOf(
  card: CardLike,
  quantity: number | undefined,
  is_sideboard: 0 | 1,
): CardhoarderLine[] {
  const id = onlineIdOf(card);
  // An array lets the callers drop a card without an id by flattening. A missing quantity is sent
  // as 0.
  return id ? [{ id, quantity: quantity ?? 0, is_sideboard }] : [];
}
