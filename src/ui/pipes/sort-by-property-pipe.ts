import { Pipe, type PipeTransform } from '@angular/core';
import { Objects, Sort } from '#util';

/** A copy sorted by the value at a dotted path, largest first. */
@Pipe({ name: 'sortByProperty' })
export class SortByPropertyPipe implements PipeTransform {
  transform<T>(list: readonly T[] | null | undefined, path: string): T[] {
    return Sort.by(list ?? [], { desc: (item: T) => Objects.get(item, path) });
  }
}
