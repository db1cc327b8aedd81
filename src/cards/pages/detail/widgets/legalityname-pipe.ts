import { Pipe, type PipeTransform } from '@angular/core';
import type { Nil } from '#util';

const SHORT_NAMES = new Map([
  ['standardbrawl', 'std. brawl'],
  ['oathbreaker', 'oathbreak'],
  ['paupercommander', 'paup. cmdr.'],
]);

/** A format's name, short enough for its badge. */
@Pipe({ name: 'legalityname' })
export class LegalitynamePipe implements PipeTransform {
  transform(format: string | Nil): string {
    return format ? (SHORT_NAMES.get(format) ?? format) : 'unknown';
  }
}
