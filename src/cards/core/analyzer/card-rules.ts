import { Dates, type MergeOptions, type Nil, Objects, Strings } from '#util';
import { type CardLike, type CardPart, type Finish, FINISHES } from '../records';
import { cardIsType, type FaceOption, getFaces } from './card-faces';

export * from './card-faces';
export * from './card-names';
export * from './card-statistics';

export interface FinishOptions {
  finish?: Finish | 'default' | null;
  /** The finish to prefer next, and the answer when the card has none. */
  default?: Finish | null;
}

const BASIC_LAND_NAME = /^(?:Snow-Covered )?(?:Wastes|Island|Plains|Forest|Mountain|Swamp)$/;
const TOKEN_TYPES = ['Token', 'Emblem', 'Dungeon', 'Card', 'Stickers'];
const TOKEN_SUBTYPES = ['Attraction', 'Contraption'];
const COLOR_ORDER = ['C', 'W', 'U', 'B', 'R', 'G'];
const FIRST_SET_CODE = 'lea';
const MAX_TAG_LENGTH = 30;

/** Stands for "without a tag" among tag groups, so no user may have it. */
export const RESERVED_TAG = 'other';

/** A release day begins this much earlier in the east than in universal time. */
const RELEASE_LEAD_MS = 12 * 60 * 60 * 1000;

export function hasFinish(card: CardLike | Nil, finish: string | Nil): boolean {
  if (!card || !finish) return false;
  if (card.finishes?.includes(finish as Finish)) return true;
  return finish === 'foil' ? !!card.foil : finish === 'nonfoil' && !!card.nonfoil;
}

/** The finish asked for if the card has it, else the best one that it has. */
export function getSupportedFinish(
  card: CardLike | Nil,
  options: FinishOptions & { default: Finish },
): Finish;
export function getSupportedFinish(card: CardLike | Nil, options?: FinishOptions): Finish | null;
export function getSupportedFinish(card: CardLike | Nil, options?: FinishOptions): Finish | null {
  if (hasFinish(card, options?.finish)) return options?.finish as Finish;
  const preferred = options?.default ?? null;
  if (hasFinish(card, preferred)) return preferred;
  return FINISHES.find((finish) => hasFinish(card, finish)) ?? preferred;
}

export function hasImages(card: CardLike | Nil, options?: FaceOption): boolean {
  return getFaces(card, options).some((face) => Object.keys(face.image_uris ?? {}).length > 0);
}

export function isReleased(card: CardLike | Nil): boolean {
  if (isBasicLand(card)) return true;
  if (!card?.released_at) return false;
  const release = Dates.ensureDate(card.released_at);
  return !release || Date.now() + RELEASE_LEAD_MS > release.getTime();
}

/** Whether the card can be had, in this printing or in an earlier one. */
export function isAvailable(card: CardLike | Nil): boolean {
  return !!card && (!!card.reprint || !card.released_at || isReleased(card));
}

export function getPartial<T extends CardLike>(
  card: T | Nil,
  keys: string | readonly string[],
  options?: MergeOptions,
): Partial<T> | undefined {
  return card ? Objects.pick<T>(card, keys, options) : undefined;
}

export function isAlpha(card: CardLike | Nil): boolean {
  return card?.set_code === FIRST_SET_CODE;
}

export function isBasicLand(card: CardLike | Nil): boolean {
  return BASIC_LAND_NAME.test(card?.name ?? '');
}

export function isCompanion(card: CardLike | Nil): boolean {
  // A card with the word in its name has it in its text for that reason.
  return (
    !!card?.card_faces?.[0]?.oracle_text?.includes('Companion') && !card.name?.includes('Companion')
  );
}

export function isDoubleSided(card: CardLike | Nil): boolean {
  const back = card?.card_faces?.[1]?.image_uris;
  return !!(back?.large || back?.normal);
}

/** Whether the second face is read by turning the card upside down. */
export function isRotatable(card: CardLike | Nil): boolean {
  return card?.layout === 'flip' && !isDoubleSided(card);
}

export function isFlippable(card: CardLike | Nil): boolean {
  return isDoubleSided(card) || isRotatable(card);
}

export function isMultiFaced(card: CardLike | Nil): boolean {
  return !!card?.card_faces?.[1]?.name;
}

export function isMeldCard(card: CardLike | Nil): boolean {
  return card?.layout === 'meld';
}

/** Whether this is the card that the backs of a meld pair form. */
export function cardIsBackside(card: CardLike | Nil): boolean {
  return isMeldCard(card) && !!card?.collector_number?.includes('b');
}

/** Whether this is a game piece that comes with a deck without being one of its cards. */
export function cardIsToken(card: CardLike | Nil): boolean {
  return (
    card?.layout === 'token' ||
    cardIsType(card, TOKEN_TYPES) ||
    cardIsBackside(card) ||
    cardIsType(card, TOKEN_SUBTYPES, { prop: 'subtypes' })
  );
}

export function getAssociatedTokens(card: CardLike | Nil): CardPart[] {
  return (card?.all_parts ?? []).filter(
    ({ name, component }) =>
      component === 'token' || component === 'emblem' || name?.endsWith('Emblem'),
  );
}

export function hasAssociatedTokens(card: CardLike | Nil): boolean {
  return getAssociatedTokens(card).length > 0;
}

export function getMeldParts(card: CardLike | Nil): CardPart[] {
  return (card?.all_parts ?? []).filter((part) => part.component === 'meld_part');
}

export function getMeldResult(card: CardLike | Nil): CardPart | null {
  return card?.all_parts?.find((part) => part.component === 'meld_result') ?? null;
}

export function hasMeldResult(card: CardLike | Nil): boolean {
  return getMeldResult(card) !== null;
}

/** The codes in upper case, in the order C, W, U, B, R, G, and then all others. */
export function sortColors(codes: readonly string[] | Nil): string[] {
  const rank = (code: string) => COLOR_ORDER.indexOf(code) + 1 || COLOR_ORDER.length + 1;
  return (codes ?? []).map((code) => code.toUpperCase()).sort((a, b) => rank(a) - rank(b));
}

export function verifyTag(tag: string | Nil): boolean {
  const name = tag?.trim().toLowerCase();
  return !!name && name.length <= MAX_TAG_LENGTH && name !== RESERVED_TAG;
}

export function sanitizeTag(tag: string | Nil): string {
  return Strings.sanitizeQuotes((tag ?? '').toLowerCase().trim());
}
