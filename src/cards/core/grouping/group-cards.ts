/*
 * Applies group configs to a list of cards. The cards are first copied with the mana value that
 * counts, then each config filters those copies by zone and by its tests, sorts them and sums them
 * up. The source cards are never written to.
 */
import { Arrays, md5, type Nil, Numbers } from '#util';
import type { CardLike, CardListCard } from '../records';
import type { CardGroup, CardGroupConfig } from './card-group';

/** Most groups of a list are empty. */
const NO_CARDS_DIGEST = /* @__PURE__ */ md5('');

/** One group for each config, the empty ones included. */
export function groupCards<T extends CardLike>(
  cards: readonly T[] | Nil,
  configs: NoInfer<CardGroupConfig<T> | readonly CardGroupConfig<T>[]>,
): CardGroup<T>[] {
  // Copied once for all configs: the groups share the copies, and tests that remember results by
  // list, as those for tags do, get the same array each time.
  const copies = withManaValues(cards);
  return Arrays.arrayify<CardGroupConfig<T>>(configs).map((config) => collect(copies, config));
}

export function getGroup<T extends CardLike>(
  cards: readonly T[] | Nil,
  config: NoInfer<CardGroupConfig<T>>,
): CardGroup<T> {
  return collect(withManaValues(cards), config);
}

/** A config that takes every card, unless the options bring tests of their own. */
export function createConfig<T extends CardLike = CardListCard>(
  options: CardGroupConfig<T> = {},
): CardGroupConfig<T> {
  const { includes = () => true, excludes = () => false, quantity, sort, title, zone } = options;
  return { includes, excludes, quantity, sort, title, zone };
}

/**
 * The tests may return anything, and only its truthiness counts. A missing `includes` takes every
 * card, and `excludes` has the last word.
 */
export function belongsTo<T extends CardLike>(
  { includes, excludes }: CardGroupConfig<T>,
  card: T,
  cards: readonly T[],
): boolean {
  return (!includes || !!includes(card, cards)) && !excludes?.(card, cards);
}

function withManaValues<T extends CardLike>(cards: readonly T[] | Nil): T[] {
  return Arrays.nonNullValues(cards).map((card) => ({
    ...card,
    cmc: Numbers.ensureInteger(card.details?.cmc, card.cmc ?? 0),
  }));
}

/**
 * Only the ids count, so a changed quantity leaves the digest as it was.
 */
function digestOf(cards: readonly CardLike[]): string {
  return cards.length ? md5(cards.map((card) => card.id).join(',')) : NO_CARDS_DIGEST;
}

function collect<T extends CardLike>(all: readonly T[], config: CardGroupConfig<T>): CardGroup<T> {
  const { zone, title, description, sort } = config;
  // The tests receive the whole list, not just the cards of the zone.
  const members = all.filter(
    (card) => (!zone || card.zone === zone) && belongsTo(config, card, all),
  );
  // The filter has made a new array, so a sort that works in place disturbs no other group.
  const cards = sort ? sort(members) : members;
  const copiesOf = config.quantity ?? ((card: T) => Numbers.ensureInteger(card.quantity, 1));
  return {
    id: [zone, title, digestOf(cards)].join('_'),
    name: title ?? 'Unknown',
    description,
    zone,
    cards,
    length: cards.length,
    quantity: cards.reduce((total, card) => total + copiesOf(card), 0),
  };
}
