import type { Nil } from '#util';
import type { CardFace, CardLike } from '../records';
import { type FaceOption, getFaces } from './card-faces';

/** "{T}: Add {G}." and "{T}: Add one mana of any color." */
export const MANA_ABILITY = /: Add (?:[^.]*\{[WUBRGC][^}]*\}|[^.]+\bmana\b)/;

export function linesOfFaces(faces: readonly CardFace[]): string[] {
  return faces.flatMap((face) => face.oracle_text?.split('\n') ?? []);
}

/** The abilities of the chosen faces, in order. */
export function linesOf(card: CardLike | Nil, options?: FaceOption): string[] {
  return linesOfFaces(getFaces(card, options));
}

/** Makes the test of whether a card has an ability that fits the pattern. */
export function lineTest(pattern: RegExp): (card: CardLike | Nil, options?: FaceOption) => boolean {
  return (card, options) => linesOf(card, options).some((line) => pattern.test(line));
}
