import {
  type Card,
  type CardPriceTrends,
  type CardSet,
  hasFinish,
  type PriceTrendPoint,
  QueryParser,
  type SearchOptions,
} from '#cards/core';
import { Numbers } from '#util';

const MIN_CARD_LIMIT = 2000;
/** A set's `card_count` leaves out some of its variants. */
const UNCOUNTED_PRINTINGS = 100;

export type SetPriceTrends = Record<'daily' | 'weekly' | 'monthly', PriceTrendPoint[]>;

/** The set and then its own subsets; nothing for a code that no set has. */
export function familyOf(code: string, sets: readonly CardSet[]): CardSet[] {
  const set = sets.find((one) => one.code === code);
  return set ? [set, ...sets.filter((one) => one.parent_set_code === code)] : [];
}

/** The search for every printing of these sets. */
export function printingsOf(sets: readonly CardSet[]): SearchOptions & { limit: number } {
  const counted = sets.reduce((sum, { card_count = 0 }) => sum + card_count, 0);
  return {
    select: ['keywords', 'prices'],
    unique: false,
    set_code: new QueryParser().joinTerms(sets.map(({ code }) => code)),
    limit: Math.max(MIN_CARD_LIMIT, counted + UNCOUNTED_PRINTINGS),
  };
}

/** What one copy of every card was worth, day by day. */
export function sumTrends(
  histories: readonly CardPriceTrends[],
  cards: readonly Card[],
): SetPriceTrends {
  const foilOnly = new Set(cards.filter((card) => !hasFinish(card, 'nonfoil')).map(({ id }) => id));

  const sumPeriod = (period: keyof SetPriceTrends) => {
    const days = new Map<string, { sums: Record<string, number>; foilOnly: number }>();
    for (const { id, trends } of histories) {
      for (const { date, ...amounts } of trends?.[period] ?? []) {
        const key = date.slice(0, 10);
        const day = days.get(key) ?? { sums: {}, foilOnly: 0 };
        days.set(key, day);
        if (foilOnly.has(id)) day.foilOnly += Numbers.ensureFloat(amounts['foil'], 0);
        for (const [point, amount] of Object.entries(amounts)) {
          if (point !== 'id')
            day.sums[point] = (day.sums[point] ?? 0) + Numbers.ensureFloat(amount, 0);
        }
      }
    }
    return Array.from(days, ([date, { sums, foilOnly }]) => {
      // A card that only exists in foil is worth its foil price at every point, also those it lacks.
      for (const point in sums) if (point !== 'foil') sums[point]! += foilOnly;
      return { ...sums, date };
    });
  };
  return { daily: sumPeriod('daily'), weekly: sumPeriod('weekly'), monthly: sumPeriod('monthly') };
}
