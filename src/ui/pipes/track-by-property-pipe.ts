import { Pipe, type PipeTransform, type TrackByFunction } from '@angular/core';
import { Objects } from '#util';
import { fieldOf } from './field-of';

type Names = string | readonly string[];

/** Lists rebuild their rows when they get another function, so each is made once. */
const trackers = new Map<string, TrackByFunction<unknown>>();

/** A function that tells list items apart by one or more properties. */
@Pipe({ name: 'trackByProperty' })
export class TrackByPropertyPipe implements PipeTransform {
  transform(names: Names): TrackByFunction<unknown> {
    const sorted: Names = Array.isArray(names) ? [...names].sort() : names;
    const key = JSON.stringify(sorted);
    const tracker = trackers.get(key) ?? ((_, item) => identify(item, sorted));
    trackers.set(key, tracker);
    return tracker;
  }
}

function identify(item: unknown, names: Names): unknown {
  if (item == null) return undefined;
  if (typeof names === 'string') return fieldOf(item, names);
  if (!Array.isArray(names)) throw new Error('trackByProperty: prop must be a string or string[]');
  if (names.length === 1) return Objects.get(item, names[0]);
  return names.reduce((key, name) => `${fieldOf(item, name)}${key}`, '');
}
