import { Pipe, type PipeTransform } from '@angular/core';
import { Arrays } from '#util';

/** The first item for each value under a key. */
@Pipe({ name: 'unique' })
export class UniquePipe implements PipeTransform {
  transform<T extends readonly unknown[] | null | undefined>(
    list: T,
    by: string | { key: string },
  ): T {
    const key = typeof by === 'string' ? by : by.key;
    return Array.isArray(list) ? (Arrays.uniqueValuesByKey(list, key) as unknown as T) : list;
  }
}
