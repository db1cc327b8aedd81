/*
 * Lets templates show a zone's name as getZoneName words it.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import type { Nil } from '#util';
import { getZoneName, type ZoneNameOptions } from '../rules';

@Pipe({ name: 'zonename' })
export class ZonenamePipe implements PipeTransform {
  transform(zone: string | Nil, options?: ZoneNameOptions): string {
    // A missing zone is passed on as an empty text.
    return getZoneName(zone ?? '', options);
  }
}
