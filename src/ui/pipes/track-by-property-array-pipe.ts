/*
 * Identifies a row by joining one property of its items with commas, so that a row with sizes 1, 9
 * and 5 becomes "1,9,5".
 */
import { Pipe, type PipeTransform, type TrackByFunction } from '@angular/core';
import { Arrays } from '#util';
import { fieldOf } from './field-of';

/**
 * Shared by all instances of the pipe: the same name gives the same function, so lists needn't
 * rebuild their rows.
 */
const trackers = new Map<string, TrackByFunction<unknown>>();

/** A function that tells rows of items apart by one property of each item. */
@Pipe({ name: 'trackByPropertyArray' })
export class TrackByPropertyArrayPipe implements PipeTransform {
  transform(name: string): TrackByFunction<unknown> {
    const tracker = trackers.get(name) ?? ((_, items) => identify(items, name));
    trackers.set(name, tracker);
    return tracker;
  }
}

function identify(items: unknown, name: string): string | undefined {
  if (items == null) return undefined;
  return Arrays.arrayify(items)
    .map((item) => fieldOf(item, name))
    .join(',');
}
