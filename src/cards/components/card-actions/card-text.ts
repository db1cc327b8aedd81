/*
 * Renders a card as a title, as plain text and as a path within the application. Each of the three
 * gives an empty string for a missing card. The text is joined from pieces that bring their own
 * line breaks, so a piece that is left out leaves no gap.
 */
import { type CardFace, type CardLike, flavorPieces, getName } from '#cards/core';
import { type Nil, Urls } from '#util';
import type { CardTextOptions } from './card-actions-options';

const SEPARATOR = `\n${'-'.repeat(30)}\n`;

export function cardToTitle(card: CardLike | Nil): string {
  return card ? withCost(getName(card, { mode: 'expanded' }).trim(), card.mana_cost) : '';
}

export function cardToText(
  card: CardLike | Nil,
  { includeTitle = true, includeRulings }: CardTextOptions = {},
): string {
  if (!card) return '';
  const faces = card.card_faces ?? [];
  // Only a card with several faces needs headings; the name of a single face would repeat the
  // title.
  const headingOf = (face: CardFace) =>
    faces.length > 1 ? `${SEPARATOR}${withCost(face.name ?? '', face.mana_cost)}\n` : '';
  const rulings = includeRulings ? (card.rulings ?? []) : [];
  return [
    includeTitle ? `${cardToTitle(card)}\n\n` : '',
    ...faces.map((face) => headingOf(face) + bodyOf(face)),
    rulings.length ? `${SEPARATOR}Rulings:\n` : '',
    ...rulings.map(({ date, text }) => `${date}: ${text}\n`),
  ].join('');
}

/** The path that shows the card's details beside the page of its set. */
export function cardToDetailURL(card: CardLike | Nil): string {
  if (!card) return '';
  const set = encodeURIComponent(card.set_code ?? '');
  const number = encodeURIComponent(card.collector_number ?? '');
  return `/cards/sets/${set}(detail:cards/details/${set}/${number}/${Urls.urlify(getName(card))})`;
}

function withCost(name: string, cost: string | undefined): string {
  return cost ? `${name} — ${cost}` : name;
}

function bodyOf({ type_line, oracle_text, power, toughness, loyalty, flavor_text }: CardFace) {
  // Power 2 and toughness 3 give `2 / 3`. Unless both are there, loyalty 4 gives `Loyalty: 4`, and
  // a card with none of them gives a falsy value that the filter drops.
  const figures = power && toughness ? `${power} / ${toughness}` : loyalty && `Loyalty: ${loyalty}`;
  return [type_line, oracle_text, figures, flavorPieces(flavor_text).join('')]
    .filter(Boolean)
    .map((paragraph) => `${paragraph}\n\n`)
    .join('');
}
