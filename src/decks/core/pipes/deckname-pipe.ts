/*
 * Lets templates show a deck's name, worked out anew only when given another deck object.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import type { Nil } from '#util';
import type { DeckLike } from '../records';
import { getDeckName } from '../rules';

@Pipe({ name: 'deckname' })
export class DecknamePipe implements PipeTransform {
  transform(deck: DeckLike | Nil): string {
    return getDeckName(deck);
  }
}
