import { map, type Observable } from 'rxjs';
import {
  Arrays,
  createDictionary,
  equal,
  type Nil,
  Numbers,
  Objects,
  shareDistinct,
  Strings,
} from '#util';
import type { CardFace, CardLike } from '../records';
import { getFacePropertyArray, getFaces } from './card-faces';

export interface CardStatisticOptions {
  /** A dotted path on the entry, such as "details.tags". */
  prop?: string;
  /** A property of every face. */
  faceprop?: keyof CardFace;
  /** `false` leaves the names of a distribution in lower case. */
  capitalize?: boolean;
}

type Entries = readonly CardLike[] | Nil;

/** The mean mana value per copy, by the face that each entry shows. */
export function getAverageCMC(cards: Entries): number {
  const mean = new WeightedMean();
  for (const card of cards ?? []) {
    if (!card?.card_faces?.length) continue;
    const face = card.card_faces[Numbers.ensureInteger(card.details?.face)];
    mean.add(Numbers.ensureInteger(card.details?.cmc, face?.cmc ?? 0), copiesOf(card));
  }
  return mean.value();
}

/** For each value of the property, the mean mana value of the copies that have it. */
export function getPropAverageMV(
  cards: Entries,
  { prop, faceprop }: CardStatisticOptions = {},
): Record<string, number> {
  const means = createDictionary<WeightedMean>();
  const count = (values: unknown, cmc: unknown, card: CardLike) => {
    for (const value of listOf(values)) {
      (means[String(value)] ??= new WeightedMean()).add(Numbers.ensureInteger(cmc), copiesOf(card));
    }
  };
  for (const card of cards ?? []) {
    count(Objects.get(card, prop), card?.cmc, card);
    if (faceprop) getFaces(card).forEach((face) => count(face[faceprop], face.cmc, card));
  }
  return Objects.map(means, (mean) => mean.value());
}

/** For each value of the property, the number of copies that have it on any face. */
export function getPropDistribution(
  cards: Entries,
  { prop, faceprop, capitalize = true }: CardStatisticOptions = {},
): Record<string, number> {
  const nameOf = (value: unknown) => {
    if (typeof value !== 'string') return String(value);
    const name = value.trim().toLowerCase();
    return capitalize ? Strings.capitalizeFirst(name) : name;
  };
  const totals = createDictionary<number>();
  for (const card of cards ?? []) {
    const values = [
      ...listOf(Objects.get(card, prop)),
      ...listOf(faceprop && getFacePropertyArray(card, faceprop)),
    ];
    for (const name of new Set(values.map(nameOf))) {
      totals[name] = (totals[name] ?? 0) + copiesOf(card);
    }
  }
  return totals;
}

export function getTypeAverageMV(cards: Entries, faceprop: keyof CardFace): Record<string, number> {
  return getPropAverageMV(cards, { faceprop });
}

export function getTypeDistribution(
  cards: Entries,
  faceprop: keyof CardFace,
): Record<string, number> {
  return getPropDistribution(cards, { faceprop });
}

/** The sorted, distinct values of a property (the `id` unless given), whenever they change. */
export function getUniqueCardValues<T extends CardLike, P extends keyof T = 'id'>(
  cards$: Observable<readonly T[] | Nil>,
  options?: { property?: P },
): Observable<T[P][]> {
  const property = options?.property ?? ('id' as P);
  return cards$.pipe(
    map((cards) => Arrays.uniqueValues(cards?.map((card) => card[property])).sort()),
    shareDistinct<T[P][]>(equal),
  );
}

class WeightedMean {
  private sum = 0;
  private weight = 0;

  add(value: number, weight: number): void {
    this.sum += value * weight;
    this.weight += weight;
  }

  value(): number {
    return Numbers.round(this.sum / (this.weight || 1), 2);
  }
}

function copiesOf(card: CardLike): number {
  return Numbers.ensureInteger(card.quantity, 1);
}

function listOf(value: unknown): unknown[] {
  return Arrays.arrayify(value).filter((item) => item != null);
}
