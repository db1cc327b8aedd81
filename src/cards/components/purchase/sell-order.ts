/*
 * Splits a list of cards into those with a CardKingdom product id for their finish and those
 * without, and words the result for the shop and for the user. sellOrder makes the split, sellForm
 * packs only the sendable half into form fields, and sellReport covers both halves. The split and
 * the table of unsent cards find an entry's finish through the same helper, so the mark shown is
 * the finish whose id was missing.
 */
import { type CardLike, type Finish, getSupportedFinish } from '#cards/core';
import { html, type PromptOptions } from '#ui';

export const PRODUCT_ID_FIELDS = {
  nonfoil: 'cardkingdom_id',
  foil: 'cardkingdom_foil_id',
  etched: 'cardkingdom_etched_id',
} as const;

export interface SellOrder {
  contents: { id: number; qty: number }[];
  unsent: CardLike[];
}

/** Sells each entry as the product of its own finish, and never as that of another. */
export function sellOrder(entries: readonly CardLike[]): SellOrder {
  const order: SellOrder = { contents: [], unsent: [] };
  for (const entry of entries) {
    // An id that is missing or 0 sends the entry to unsent.
    const id = entry[PRODUCT_ID_FIELDS[finishOf(entry)]];
    if (id) order.contents.push({ id, qty: entry.quantity ?? 0 });
    else order.unsent.push(entry);
  }
  return order;
}

export function sellForm({ contents }: SellOrder): Record<string, string | number> {
  return { json: JSON.stringify({ contents }), po_origin: 1, source: '' };
}

/** Tells what was sent, or else which cards have to be entered by hand on the vendor's site. */
export function sellReport({ contents, unsent }: SellOrder, site: string): PromptOptions {
  const subHeader =
    'NOTE: Your sell cart will only show cards that CardKingdom is currently buying.';
  // Both sums count copies, not entries: 3 copies sent and 2 left read "Could not send 2 of 5
  // cards".
  const sent = contents.reduce((sum, { qty }) => sum + qty, 0);
  const left = unsent.reduce((sum, { quantity }) => sum + (quantity ?? 0), 0);
  if (!left) {
    const message = `Sent ${countOf(sent)} to CardKingdom buylist.`;
    return { header: 'Sell order', subHeader, message };
  }
  const lead = `Could not send ${left} of ${countOf(sent + left)}. Please add individually on ${site}:`;
  const heads = ['#', 'Card', 'Set', 'Fin.'].map((title) => html`<th>${title}</th>`);
  // prettier-ignore
  const message = html`${lead}<table class="unsent-cards"><tr>${heads}</tr>${unsent.map(rowOf)}</table>`;
  return { header: 'Partial sell order', subHeader, message };
}

function rowOf(entry: CardLike) {
  const finish = finishOf(entry);
  // Foil gives "[F]" and etched "[E]"; nonfoil gives false instead of a text.
  const mark = finish !== 'nonfoil' && `[${finish.charAt(0).toUpperCase()}]`;
  const cells = [entry.quantity, entry.name, `[${entry.set_code ?? ''}]`, mark];
  // prettier-ignore
  return html`<tr>${cells.map((cell) => html`<td>${cell}</td>`)}</tr>`;
}

function finishOf(entry: CardLike): Finish {
  const { finish, foil } = entry.details ?? {};
  // A stated finish wins over the foil flag, and only when neither decides is it taken from what
  // the card supports.
  return finish ?? (foil ? 'foil' : getSupportedFinish(entry, { default: 'nonfoil' }));
}

function countOf(cards: number): string {
  return `${cards} ${cards === 1 ? 'card' : 'cards'}`;
}
