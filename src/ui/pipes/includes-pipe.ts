import { Pipe, type PipeTransform } from '@angular/core';
import { Arrays } from '#util';

/** Whether a text or a list includes a value, or every value of a list. */
@Pipe({ name: 'includes' })
export class IncludesPipe implements PipeTransform {
  transform(value: unknown, probe: unknown): boolean {
    const items: readonly unknown[] = Arrays.arrayify(value);
    return Arrays.arrayify(probe).every((wanted) =>
      typeof value === 'string' ? value.includes(String(wanted)) : items.includes(wanted),
    );
  }
}
