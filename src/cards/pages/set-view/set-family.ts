import { CardPopulater, type CardSet, QueryParser, type SearchOptions } from '#cards/core';
import { Dates } from '#util';
import { type SearchScope } from '#collection/components';
import { writeDay } from './write-day';

const LEAST_LIMIT = 2000;
/** A set's `card_count` leaves out some of its variants. */
const UNCOUNTED_PRINTINGS = 100;

/** A set with the one above it and those directly below it. */
export interface SetFamily {
  set: CardSet;
  parent: CardSet | undefined;
  children: CardSet[];
}

export function findSetFamily(sets: readonly CardSet[], code: string): SetFamily | undefined {
  const set = sets.find((one) => one.code === code);
  const parent = sets.find((one) => one.code === set?.parent_set_code);
  return set && { set, parent, children: sets.filter((one) => one.parent_set_code === code) };
}

/** The one search for the cards of a set and its children. The filters win over the term. */
export function setSearchOptions(
  { set, children }: SetFamily,
  term: string,
  { owned, filters, collection }: SearchScope,
): SearchOptions {
  const parser = new QueryParser();
  const sets = [set, ...children];
  const counted = sets.reduce((sum, { card_count }) => sum + (card_count ?? 0), 0);
  return {
    ...owned,
    ...parser.parseQuery(term),
    games: null,
    select: CardPopulater.SELECTED_FIELDS,
    ...filters,
    set_code: parser.joinTerms(sets.map(({ code }) => code)),
    ...collection,
    limit: Math.max(LEAST_LIMIT, counted + UNCOUNTED_PRINTINGS),
  };
}

export function releaseOf(set: CardSet | undefined, locale: string) {
  const isFuture = (Dates.ensureDate(set?.released)?.getTime() ?? 0) > Date.now();
  const day = writeDay(set?.released, locale);
  return { label: isFuture ? 'Releases' : 'Released', day };
}
