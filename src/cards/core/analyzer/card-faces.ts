import { Arrays, type Nil, Objects } from '#util';
import type { CardFace, CardLike } from '../records';

export interface FaceOption {
  /** The index of the one face to look at. Without it, all faces count. */
  face?: number | null;
}

export type TypeWords = string | readonly string[];

/** Passes what has one of `includes` (anything, without them) and none of `excludes`. */
export interface TypeFilter {
  title?: string;
  includes?: TypeWords;
  excludes?: TypeWords;
}

export type TypeFilters = TypeFilter | readonly TypeFilter[];

export type TypeProperty = 'types' | 'subtypes' | 'supertypes';

export interface CardTypeOptions extends FaceOption {
  excludes?: TypeWords;
  prop?: keyof CardFace;
}

/** The value of a face property, or one item of it where it is a list. */
export type FaceValue<P extends keyof CardFace> =
  NonNullable<CardFace[P]> extends readonly (infer Item)[] ? Item : NonNullable<CardFace[P]>;

export function getFaces(card: CardLike | Nil, options?: FaceOption): CardFace[] {
  const faces = card?.card_faces ?? [];
  if (options?.face == null) return faces;
  const face = faces[options.face];
  return face ? [face] : [];
}

/** The values that the faces have for a property, in one list; null for a card without faces. */
export function getFacePropertyArray<P extends keyof CardFace>(
  card: CardLike | Nil,
  property: P,
  options?: FaceOption,
): FaceValue<P>[] | null {
  if (!card?.card_faces?.length) return null;
  // Every test of a type comes through here, and `flatMap` takes several times as long.
  const values = getFaces(card, options).map((face) => face[property] ?? []);
  return ([] as unknown[]).concat(...values) as FaceValue<P>[];
}

/** The faces' values of a property, joined as on a card with several faces. */
export function mergeFaceProperty(card: CardLike | Nil, property: keyof CardFace): string {
  return getFaces(card)
    .map((face) => String(face[property] ?? ''))
    .filter(Boolean)
    .join(' // ');
}

/** Whether the faces have one of the types and none of the excluded ones, whatever their case. */
export function cardIsType(
  card: CardLike | Nil,
  words: TypeWords | Nil,
  options?: CardTypeOptions,
): boolean {
  const filter = { includes: words ?? undefined, excludes: options?.excludes };
  return cardIsTypeProperty(card, options?.prop ?? 'types', filter, options);
}

/** The first filter whose `includes` fit decides. */
export function cardIsTypeProperty(
  card: CardLike | Nil,
  property: keyof CardFace,
  filters: TypeFilters | Nil,
  options?: FaceOption,
): boolean {
  const values = getFacePropertyArray(card, property, options)?.map((value) =>
    String(value).toLowerCase(),
  );
  if (!values || !filters) return false;
  const hasAny = (words: TypeWords = []) =>
    Arrays.arrayify(words).some((word) => values.includes(word.toLowerCase()));
  const deciding = Arrays.arrayify(filters).find(
    ({ includes }) => !includes?.length || hasAny(includes),
  );
  return !!deciding && !hasAny(deciding.excludes);
}

const testOf =
  (property: TypeProperty) =>
  (card: CardLike | Nil, filters: TypeFilters | Nil, options?: FaceOption): boolean =>
    cardIsTypeProperty(card, property, filters, options);

export const cardIsTypes = testOf('types');
export const cardIsSubTypes = testOf('subtypes');
export const cardIsSuperTypes = testOf('supertypes');

export function getCardsOfType<T extends CardLike>(
  cards: readonly T[] | Nil,
  property: string,
  words: TypeWords,
  options?: FaceOption,
): T[] {
  if (!cards || !words.length) return [];
  const prop = property.toLowerCase() as keyof CardFace;
  return cards.filter((card) => cardIsType(card, words, { ...options, prop }));
}

/** Whether the value at the path is, or holds, one of the given values. */
export function cardHasPropertyValue(card: CardLike | Nil, path: string, values: unknown): boolean {
  const held = Arrays.arrayify(Objects.get(card, path.toLowerCase()));
  return Arrays.arrayContainsAny(held, Arrays.arrayify(values));
}
