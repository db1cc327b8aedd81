import { Pipe, type PipeTransform } from '@angular/core';
import { isMarked } from './is-marked';

/** The records that a lookup record marks, or that a list holds; by a key or by themselves. */
@Pipe({ name: 'filterRecords' })
export class FilterRecordsPipe implements PipeTransform {
  transform<T>(
    records: readonly T[] | null | undefined,
    lookup: object | null = {},
    key?: keyof T,
  ): T[] {
    const keyOf = (record: T) => (key === undefined ? record : record?.[key]);
    if (Array.isArray(lookup)) {
      const wanted = new Set(lookup.map(keyOf));
      return (records ?? []).filter((record) => wanted.has(keyOf(record)));
    }
    return (records ?? []).filter((record) => isMarked(lookup, keyOf(record)));
  }
}
