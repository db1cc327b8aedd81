import { HttpErrorResponse } from '@angular/common/http';
import { Time } from '#util';
import { httpStatusOf } from '../api';
import type { SyncItem } from './sync-item';

/** The back end's refusal of an item for its size. */
export interface SizeRefusal {
  /** The length of the item's JSON text. */
  size: number;
  /** When it was refused, in epoch milliseconds. */
  noted: number;
}

const TOO_LARGE = 413;

/** The limit may have been raised since, so after this long an item is sent once more as it is. */
const VALID_MS = Time.DAY;

/** Shorter than any entry of a deck or binder. The value in money changes by a few digits. */
const TOLERANCE = 100;

/** The text of a large binder takes a while to make, and every run asks for its size. */
const sizes = new WeakMap<SyncItem, number>();

export function isTooLarge(error: unknown): boolean {
  return httpStatusOf(error) === TOO_LARGE;
}

export function refusalOf(item: SyncItem): SizeRefusal {
  return { size: sizeOf(item), noted: Date.now() };
}

/** Fails as the back end would if the item has not shrunk since that refused it. */
export function failIfStillTooLarge(item: SyncItem, refusal: SizeRefusal | null | undefined): void {
  if (!refusal || Time.ageOf(refusal.noted) > VALID_MS) return;
  if (sizeOf(item) > refusal.size - TOLERANCE) throw new HttpErrorResponse({ status: TOO_LARGE });
}

function sizeOf(item: SyncItem): number {
  const size = sizes.get(item) ?? JSON.stringify(item).length;
  sizes.set(item, size);
  return size;
}
