import { Pipe, type PipeTransform } from '@angular/core';

/** Whether an item ends its column, for items laid out column by column. */
@Pipe({ name: 'isLastInColumn' })
export class IsLastInColumnPipe implements PipeTransform {
  transform(items: readonly unknown[], index: number, columns: number): boolean {
    return index === items.length - 1 || (index + 1) % Math.ceil(items.length / columns) === 0;
  }
}
