/*
 * Writes a set as plain text: its title and release line, its page's address and a checklist of
 * its cards. The functions keep no state and load nothing; the caller supplies the prices as a
 * function and the owned cards as a list. `haves` decides the form of the checklist, since its
 * mere presence adds a box to every line.
 */
import {
  type Card,
  type CardLike,
  type CardSet,
  type Finish,
  FINISHES,
  hasFinish,
  PRICE_NOT_AVAILABLE,
} from '#cards/core';
import { AppConstants } from '#core';
import { Dates, type Nil, Time } from '#util';

export function setToText(set: CardSet | Nil, { includeTitle = true } = {}): string {
  if (!set) return '';
  const count = set.card_count ?? 0;
  // Ends in a blank line, so the release line can follow directly. Without a release date nothing
  // does.
  const title = `${set.name} (${count} ${count === 1 ? 'card' : 'cards'})\n\n`;
  return (includeTitle ? title : '') + (set.released ? releaseLine(set.released) : '');
}

export function setToURL(set: CardSet): string {
  // The code is encoded, so a character such as `/` can't change the path.
  return `${AppConstants.APP_URL}/cards/sets/${encodeURIComponent(set.code)}`;
}

/** A price as the user reads it; nothing when the card has none in that finish. */
export type FinishPrice = (card: Card, finish: Finish) => string | undefined;

const FINISH_LABELS: Record<Finish, string> = { nonfoil: '', foil: 'F: ', etched: 'E: ' };

/** One line for each card: "[2] Lightning Bolt (161) [$1.00 x2] [F: $5.00]". */
export function checklistOf(
  cards: readonly Card[],
  priceOf: FinishPrice,
  haves?: readonly CardLike[],
): string {
  // The user may hold a card in several entries, one for each finish for example, so they are
  // grouped by card id.
  const owned = Map.groupBy(haves ?? [], (entry) => entry.id);
  const lineOf = (card: Card) => {
    const entries = owned.get(card.id) ?? [];
    const prices = FINISHES.filter((finish) => hasFinish(card, finish)).map((finish) => {
      const price = priceOf(card, finish);
      // A nonfoil finish without a price is left out, while foil and etched are written as not
      // available. Owned nonfoil copies then show only in the box.
      if (!price && finish === 'nonfoil') return '';
      const copies = copiesIn(entries.filter((entry) => entry.details?.finish === finish));
      return ` [${FINISH_LABELS[finish]}${price ?? PRICE_NOT_AVAILABLE}${copies > 0 ? ` x${copies}` : ''}]`;
    });
    // An empty `haves` still gives `[ ]` on each line; only a missing one leaves the boxes out.
    // The box counts all finishes together, so 1 nonfoil and 2 foil give `[3]`.
    const box = haves ? `[${copiesIn(entries) || ' '}] ` : '';
    return `${box}${card.name} (${card.collector_number})${prices.join('')}\n`;
  };
  return cards.map(lineOf).join('');
}

function copiesIn(entries: readonly CardLike[]): number {
  // An entry without a quantity counts as 0.
  return entries.reduce((sum, { quantity }) => sum + (quantity ?? 0), 0);
}

function releaseLine(released: string): string {
  const date = Dates.ensureDate(released);
  if (!date) return 'Unknown release date.';
  const style = { weekday: 'short', month: 'short', day: '2-digit', year: 'numeric' } as const;
  // The locale is fixed to keep the wording the same for everyone. Removing the commas turns "Sat,
  // Sep 09, 2023" into "Sat Sep 09 2023".
  const day = Dates.formatDay(date, style, 'en-US').replaceAll(',', '');
  return `Released ${day}, ${Time.getElapsedTime(new Date(), date)}`;
}
