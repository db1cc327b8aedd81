/*
 * Names a format from a fixed table of short names, and otherwise turns the raw key into words in
 * title case, so that new_format becomes New Format.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { TitleCasePipe, TitleifyPipe } from '#ui';
import type { Nil } from '#util';

const SHORT_NAMES = new Map([
  ['competitivebrawl', 'Comp. Brawl'],
  ['historicbrawl', 'Hist. Brawl'],
  ['oathbreaker', 'Oathbreak'],
  ['paupercommander', 'Paup. Cmdr.'],
  ['predh', 'PreDH'],
  ['standardbrawl', 'Std. Brawl'],
  ['tlr', 'TLR'],
]);

const titleify = new TitleifyPipe();
const titleCase = new TitleCasePipe();

/** A format's name, short enough for its badge. */
@Pipe({ name: 'legalityname' })
export class LegalitynamePipe implements PipeTransform {
  transform(format: string | Nil): string {
    // A null format has no entry in the table; the two pipes turn it into Unknown.
    return SHORT_NAMES.get(format ?? '') ?? titleCase.transform(titleify.transform(format));
  }
}
