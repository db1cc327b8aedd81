/*
 * Hands rule functions to templates as they are. The pipes are pure, so they run again when an
 * argument is replaced, which suits players that are copied on change.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { colorStyleOf } from './player-colors';
import { damageSourceOf, isDead } from './player-rules';

@Pipe({ name: 'isdead' })
export class IsdeadPipe implements PipeTransform {
  readonly transform = isDead;
}

@Pipe({ name: 'damageSource' })
export class DamageSourcePipe implements PipeTransform {
  readonly transform = damageSourceOf;
}

@Pipe({ name: 'playerColors' })
export class PlayerColorsPipe implements PipeTransform {
  readonly transform = colorStyleOf;
}
