import { Pipe, type PipeTransform } from '@angular/core';

/** Turns "#ff8000" into "255, 128, 0". */
@Pipe({ name: 'hex2rgb' })
export class Hex2rgbPipe implements PipeTransform {
  transform(color: string | null | undefined): string | null {
    const digits = /^#?([\da-f]{3}|[\da-f]{6})$/i.exec(String(color ?? ''))?.[1];
    if (!digits) return null;
    const wide = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits;
    return [0, 2, 4].map((at) => parseInt(wide.slice(at, at + 2), 16)).join(', ');
  }
}
