import { isPlainRecord } from '#util';
import { HttpError } from '../http/http-error';

export const MAX_ENTRIES = 100_000;

const valuesOf = (value: unknown) => (isPlainRecord(value) ? Object.values(value) : []);

/** Refuses a binder with too many entries, or with a `refId` that can't be compared. */
export function checkEntries(binder: unknown): void {
  let count = 0;
  for (const printings of valuesOf(isPlainRecord(binder) && binder['cards'])) {
    // An empty list or card costs as much to walk as an entry.
    const lists = valuesOf(printings).map((list): unknown[] => (Array.isArray(list) ? list : []));
    count += lists.reduce((sum, { length }) => sum + (length || 1), 0) || 1;
    if (count > MAX_ENTRIES) throw new HttpError(413, 'A binder holds 100,000 entries at most.');
    if (lists.flat().some((entry) => isPlainRecord(entry) && entry['refId'] instanceof Object)) {
      throw new HttpError(400, 'The refId of an entry must be a text.');
    }
  }
}
