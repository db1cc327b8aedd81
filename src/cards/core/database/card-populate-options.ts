import type { SearchOptions } from '../query';

export interface CardPopulateOptions {
  /** The field that the identifiers refer to; "id" by default. */
  property?: 'id' | 'oracle_id' | 'name' | 'set_code' | 'collector_number';
  /** Further conditions. The memory is not asked when there are any. */
  searchOptions?: SearchOptions;
  /** Older cards are given at once and then again, refreshed. With -1 every card is too old. */
  maxAgeMillis?: number;
  /** Never asks the back end. */
  localOnly?: boolean;
  /** For one card that the device lacks: a failed request is an error, and not "no such card". */
  strict?: boolean;
}
