import { Arrays } from './arrays';
import { Dates } from './dates';
import { Diffs } from './diffs';
import { Uuids } from './ids';
import { Numbers } from './numbers';
import { Objects } from './objects';
import { Sort } from './sort';
import { Strings } from './strings';
import { Debounce, Threads, Throttle, Time, Timer } from './time';

/** The library under one name. Using it loads all of it: pages import the parts they need. */
export const CommonUtils = {
  Arrays,
  Dates,
  Debounce,
  Diffs,
  Numbers,
  Objects,
  Sort,
  Strings,
  Threads,
  Throttle,
  Time,
  Timer,
  Uuids,
};
