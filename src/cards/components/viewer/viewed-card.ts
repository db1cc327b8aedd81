import type { CardLike } from '#cards/core';

/** A card that is looked at is fetched anew when its prices are older than three hours. */
export const RECENT_RECORDS = { maxAgeMillis: 3 * 60 * 60 * 1000 };

export const VIEWER_CATEGORY = 'card-viewer';

/** The route of a card's detail page; none when the record doesn't tell which printing it is. */
export function detailsRoute({ set_code, collector_number, name }: CardLike): string[] | undefined {
  if (!set_code || !collector_number || !name) return undefined;
  return ['cards', 'details', set_code, collector_number, name];
}
