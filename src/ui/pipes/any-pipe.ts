import { Pipe, type PipeTransform } from '@angular/core';

/** Lets a template use a value without type checks. */
@Pipe({ name: 'any' })
export class AnyPipe implements PipeTransform {
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- giving up the type is the point
  transform(value: unknown): any {
    return value;
  }
}
