import { isCompanion } from '#cards/core/pure';
import type { Catalogue } from '../../catalogue/catalogue';
import type { FullCard } from '../../catalogue/full-card';
import { SeededRandom } from '../../random/seeded-random';

export interface PoolCard {
  card: FullCard;
  /** From 0 to 1. All archetypes of the format prefer low ranks, which makes for staples. */
  rank: number;
  isCreature: boolean;
}

/** The cards that the made-up decks of one format are drawn from. */
export interface CardPool {
  spells: PoolCard[];
  /** Lands of two or more colours. */
  duals: FullCard[];
  basics: Map<string, FullCard>;
  legends: FullCard[];
}

const BASIC_LANDS = { W: 'Plains', U: 'Island', B: 'Swamp', R: 'Mountain', G: 'Forest' };
const MAX_SPELLS = 450;
const MAX_OTHERS = 60;

/**
 * Gives a function from a key of `legalities` to its pool. Candidates are found in the index, so
 * that of a real catalogue only the few hundred cards that are drawn get parsed.
 */
export function cardPools(catalogue: Catalogue): (legality: string) => CardPool {
  const { index } = catalogue;
  const has = (path: string, value: string) =>
    index.column(path).where((entry) => entry.includes(value));
  const isLand = has('card_faces.types', 'land');
  const isCreature = has('card_faces.types', 'creature');
  const isLegendary = has('card_faces.supertypes', 'legendary');
  const isOnCurve = index.column('cmc').where(([cmc]) => Number(cmc) >= 1 && Number(cmc) <= 6);
  const oracleIds = index.column('oracle_id');
  const seen = new Set<number>();
  const standing = index.rows.filter(
    (row) => !seen.has(oracleIds.codeAt(row)) && seen.add(oracleIds.codeAt(row)),
  );

  return (legality) => {
    const random = new SeededRandom(`pool of ${legality}`);
    const legal = standing.filter(has('legalities', `${legality}@legal`));
    const draw = (count: number, test: (row: number) => boolean) =>
      catalogue.cardsAt(random.shuffled(legal.filter(test)).slice(0, count));
    const isSpell = (row: number) => isOnCurve(row) && !isLand(row);
    const fronts = (card: FullCard) => card.card_faces[0]?.type_line ?? '';
    return {
      spells: draw(MAX_SPELLS, isSpell).map((card, at, all) => ({
        card,
        rank: at / all.length,
        isCreature: fronts(card).includes('Creature'),
      })),
      duals: draw(3 * MAX_OTHERS, isLand).filter(
        (card) => fronts(card).includes('Land') && card.color_identity.length > 1,
      ),
      basics: new Map(
        Object.entries(BASIC_LANDS).flatMap(([color, name]) => {
          const card = catalogue.byName(name);
          return card?.legalities[legality] === 'legal' ? [[color, card] as const] : [];
        }),
      ),
      legends: draw(
        MAX_OTHERS,
        (row) => isSpell(row) && isCreature(row) && isLegendary(row),
      ).filter((card) => /Legendary.*Creature/.test(fronts(card)) && !isCompanion(card)),
    };
  };
}
