/*
 * Turns an archetype's plan into the card lists of one deck. Core copies are set first, flex cards
 * fill the slots left beside the planned lands, and basics take up what remains, so the main deck
 * reaches its exact size. Colours and price are then worked out from the finished lists.
 */
import { sortColors } from '#cards/core/pure';
import type { Deck, DeckCard } from '#decks/core/pure';
import { Arrays, Numbers } from '#util';
import type { FullCard } from '../../catalogue/full-card';
import type { SeededRandom } from '../../random/seeded-random';
import type { ArchetypePlan } from './archetype-plans';

type Copies = [card: FullCard, quantity: number];

const SIDEBOARD_SIZE = 15;

/** The content of one player's deck: the archetype's core, and choices of the player's own. */
export function dealDeck(
  plan: ArchetypePlan,
  random: SeededRandom,
): Pick<Deck, 'main' | 'sb' | 'command' | 'featuredCard' | 'details'> {
  const { commander, featured } = plan;
  // With a commander, the limit of 1 turns each 3 or 4 drawn below into a single copy.
  const [size, limit] = commander ? [100, 1] : [60, 4];
  const command: Copies[] = commander ? [[commander, 1]] : [];
  const core = plan.core.map((card): Copies => [card, Math.min(limit, random.chance(0.8) ? 4 : 3)]);
  const open = size - plan.landCount - countOf([...command, ...core]);
  // The commander is part of `main` as well as of `command`, so it counts towards the 100 cards
  // and the price without being added again.
  const spells = [...command, ...core, ...fill(plan.flex, open, limit, random)];
  const duals = plan.duals.map((card): Copies => [card, Math.min(limit, random.whole(3, 4))]);
  const basicCount = size - countOf([...spells, ...duals]);
  // Shares the basics out evenly, with later colours taking the remainder: 16 over three colours
  // gives 5, 5 and 6.
  const basics = plan.basics.map((card, at, { length }): Copies => [
    card,
    Math.floor((basicCount + at) / length),
  ]);
  const main = [...spells, ...duals, ...basics];
  const sb = fill(plan.side, SIDEBOARD_SIZE, limit, random);

  const colors = sortColors([...new Set(spells.flatMap(([card]) => card.color_identity))]);
  // A card without a known price counts as 0.
  const costs = [...main, ...sb].map(([{ prices }, n]) => n * (prices.summary?.lowest?.usd ?? 0));
  return {
    main: main.map(entryOf),
    sb: sb.map(entryOf),
    command: command.map(entryOf),
    featuredCard: { id: featured.id, oracle_id: featured.oracle_id, name: featured.name },
    details: {
      colors,
      stats: { colors },
      prices: { lowest: { usd: Numbers.round(Arrays.sum(costs), 2) } },
    },
  };
}

/** Some of the cards, with as many copies as there are slots. Earlier ones are taken more often. */
function fill(cards: FullCard[], slots: number, limit: number, random: SeededRandom): Copies[] {
  // The position adds from 0 to almost 1 to the lot, so a late card can still overtake an early
  // one.
  const order = cards
    .map((card, at) => ({ card, lot: random.fraction() + at / cards.length }))
    .sort((a, b) => a.lot - b.lot);
  let open = slots;
  return order.flatMap(({ card }, at): Copies[] => {
    // What the cards after this one cannot hold must be taken now. With 7 slots, two cards and a
    // limit of 4, the first takes at least 3. This fills all slots as long as `slots` is at most
    // `limit` times the number of cards.
    const needed = open - limit * (order.length - 1 - at);
    // Once no slot is open the quantity is 0, and the card is left out.
    const quantity = Math.min(open, limit, Math.max(needed, random.whole(2, 3)));
    open -= quantity;
    return quantity ? [[card, quantity]] : [];
  });
}

function countOf(cards: readonly Copies[]): number {
  return Arrays.sum(cards.map(([, quantity]) => quantity));
}

function entryOf([{ id, oracle_id }, quantity]: Copies): DeckCard {
  return { id, oracle_id, refId: id, quantity };
}
