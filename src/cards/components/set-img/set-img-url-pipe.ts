import { Pipe, type PipeTransform } from '@angular/core';
import { Environment } from '#core';
import type { Nil } from '#util';

/** A card, a set or a set's code. */
type OfSet = string | { set_code?: string; code?: string } | Nil;

export function setImgUrl(value: OfSet): string | Nil {
  if (!value) return value;
  const code = typeof value === 'string' ? value : (value.set_code ?? value.code);
  const { SETS_HOST, SETS_PATH } = Environment.images;
  return code && `${SETS_HOST}${SETS_PATH}${encodeURIComponent(code.trim().toLowerCase())}.svg`;
}

/** The URL of a set's symbol. */
@Pipe({ name: 'setImgUrl' })
export class SetImgUrlPipe implements PipeTransform {
  transform(value: OfSet): string | Nil {
    return setImgUrl(value);
  }
}
