import type { SearchOptions } from '../query';

export interface CardPopulateOptions {
  /** The field that the identifiers refer to; "id" by default. */
  property?: 'id' | 'oracle_id' | 'name' | 'set_code' | 'collector_number';
  /** Further conditions. The memory is not asked when there are any. */
  searchOptions?: SearchOptions;
  /** Older cards are given at once and then again, refreshed. With -1 every card is too old. */
  maxAgeMillis?: number;
  /** Reads only from the device and never asks the back end. */
  localOnly?: boolean;
  /** Makes a failed request an error instead of "no such card". */
  strict?: boolean;
}
