import { Service } from '@angular/core';
import { Arrays } from '#util';
import { TAGS_INPUT_COLORS } from './tags-input-colors';

/** Deals random chip colours so that each comes once before any repeats. */
@Service()
export class TagColorDeck {
  private names: string[] = [];

  draw(): string {
    if (!this.names.length) this.names = Arrays.shuffle([...TAGS_INPUT_COLORS.keys()]);
    return this.names.pop()!;
  }
}
