import type { WinningCard } from '#metagame/components';
import { Numbers, Sort, Strings } from '#util';

const MAX_ROWS = 150;

/** The cards with any of the types on any face. Without types, all but the basic lands. */
export function matchingType(
  cards: readonly WinningCard[],
  types: readonly string[],
): WinningCard[] {
  const wanted = types.map((type) => type.toLowerCase());
  const wordsOf = ({ card_faces }: WinningCard, key: 'types' | 'supertypes') =>
    card_faces?.flatMap((face) => face[key] ?? []).map((word) => word.toLowerCase()) ?? [];
  return cards.filter((card) =>
    wanted.length
      ? wordsOf(card, 'types').some((type) => wanted.includes(type))
      : !wordsOf(card, 'supertypes').includes('basic'),
  );
}

/** The most played of the cards, with their quantities as they are shown. */
export function mostPlayed(cards: readonly WinningCard[]): WinningCard[] {
  return Sort.desc(cards, ({ percent }) => percent)
    .slice(0, MAX_ROWS)
    .map((card) => ({ ...card, quantity: Numbers.round(Numbers.ensureFloat(card.quantity), 1) }));
}

export function matchingName(cards: readonly WinningCard[], term: string): WinningCard[] {
  const pattern = Strings.generateFuzzyRegex(term);
  return cards.filter(
    ({ name, flavor_name }) => `${name}${flavor_name ?? ''}`.search(pattern) >= 0,
  );
}
