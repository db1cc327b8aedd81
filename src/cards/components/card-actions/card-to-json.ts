import { isObservable } from 'rxjs';
import type { CardLike } from '#cards/core';

/** Our own bookkeeping, prices (among them what the user paid), streams and links. */
const LEFT_OUT = /^_|^price|\$$|uris/;

export function cardToJSON(card: CardLike): string {
  const keep = (key: string, value: unknown) =>
    LEFT_OUT.test(key) || isObservable(value) ? undefined : value;
  return JSON.stringify(card, keep, 2);
}
