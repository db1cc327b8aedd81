import type { Card } from '#cards/core/pure';
import type { Nil } from '#util';
import { comparable, readSetCode, setNamesOf } from './import-texts';

/** Whether the text is the name of the card's set, or one that other programs give it. */
export function isOfSet(card: Card, name: string | undefined): boolean {
  return setNamesOf(name).includes(comparable(card.set_name));
}

/** The cards whose set one of the texts means. Each may be its code or its name, whatever the column. */
export function cardsOfSet(cards: readonly Card[], texts: readonly (string | Nil)[]): Card[] {
  const written = texts.filter((text) => !!text);
  const sets = new Set(written.flatMap((text) => [readSetCode(text), ...setNamesOf(text)]));
  const found = cards.filter((card) =>
    [card.set_code, card.set_name].some((set) => sets.has(comparable(set))),
  );
  return found.length ? found : written.flatMap((text) => cardsOfSetLike(cards, text ?? ''));
}

const wordsIn = (text: string) =>
  ` ${
    text
      .toLowerCase()
      .match(/[\p{L}\d]+/gu)
      ?.join(' ') ?? ''
  } `;

/**
 * The cards of a set that a text means without being its name: "Bloomburrow 2024", "Opt [XLN]",
 * "Tales of Middle-earth".
 */
export function cardsOfSetLike(cards: readonly Card[], text: string): Card[] {
  const written = wordsIn(text);
  const hasWords = /\p{L}{3}/u.test(written);
  const names = [...new Set(cards.map(({ set_name = '' }) => set_name))].filter(
    (name) => name && hasWords,
  );
  const within = names.filter((name) => written.includes(wordsIn(name)));
  const ended = names.filter((name) => wordsIn(name).endsWith(written));
  const longest = within.reduce((one, other) => (other.length > one.length ? other : one), '');
  const name = longest || (ended.length === 1 ? ended[0] : undefined);
  if (name) return cards.filter(({ set_name }) => set_name === name);
  // In small letters a code is one only before a number.
  const codes = text.match(/\b(?=\d*[A-Z])[A-Z\d]{3,5}\b|\b[a-z\d]{3,5}(?= #?\d)/g);
  return cards.filter(({ set_code }) => codes?.map(readSetCode).includes(comparable(set_code)));
}
