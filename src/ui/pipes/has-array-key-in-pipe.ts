import { Pipe, type PipeTransform } from '@angular/core';
import { isMarked } from './is-marked';

/** Whether a lookup record marks any record's value under a key. */
@Pipe({ name: 'hasArrayKeyIn' })
export class HasArrayKeyInPipe implements PipeTransform {
  transform<T>(
    records: readonly T[] | null | undefined,
    lookup: object | null | undefined,
    key: keyof T,
  ): boolean {
    return !!records?.some((record) => isMarked(lookup, record?.[key]));
  }
}
