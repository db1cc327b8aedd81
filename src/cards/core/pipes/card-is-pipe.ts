import { Pipe, type PipeTransform } from '@angular/core';
import { Arrays, type Nil } from '#util';
import { type FaceOption, getFaces, type TypeWords } from '../analyzer/card-faces';
import type { CardLike } from '../records';

export interface CardIsOptions extends FaceOption {
  /** Asks whether the card exists only in Arena; with `false`, whether it doesn't. */
  arenaOnly?: boolean | null;
  /** Words to find in the type lines. */
  types?: TypeWords;
  /** Whether one matching word is enough. */
  any?: boolean;
}

/** Tests where a card exists, or what its type lines say. */
@Pipe({ name: 'cardis' })
export class CardIsPipe implements PipeTransform {
  transform(card: CardLike | Nil, options?: CardIsOptions): boolean {
    if (!card || !options) return false;
    if (options.arenaOnly != null) return isArenaOnly(card) === options.arenaOnly;
    if (!options.types) return false;
    const lines = getFaces(card, options).map((face) => face.type_line?.toLowerCase() ?? '');
    const matches = (word: string) => lines.some((line) => line.includes(word.toLowerCase()));
    const words = Arrays.arrayify(options.types);
    return options.any ? words.some(matches) : words.every(matches);
  }
}

/** Whether a card exists only in Arena. */
export function isArenaOnly({ games, games_available }: CardLike): boolean {
  return games?.length === 1 && games[0] === 'arena' && (games_available?.length ?? 0) < 2;
}
