import { getOwn } from './objects/own-keys';

/** How many changes each device has made to a record, by the id of the device. */
export type VectorClock = Readonly<Record<string, number>>;

/** Whether a copy with the first clock holds every change that the second one counts. */
export function hasSeen(clock: VectorClock, other: VectorClock): boolean {
  return Object.entries(other).every(([device, count]) => (getOwn(clock, device) ?? 0) >= count);
}
