/*
 * Turns a deck into the options of a card search for commanders or for companions. Both searches
 * build their filters first, and hand them to one helper that adds the games, the selected fields
 * and the parsed query.
 */
import {
  type AllowedValues,
  CardPopulater,
  QueryParser,
  type SearchFilters,
  type SearchOptions,
} from '#cards/core';
import type { Nil } from '#util';
import type { DeckLike } from '../records';
import { getCardLegalityFilters, getCommanderFilters } from './commander-candidates';
import { FORMATS, isFormat } from './deck-formats';

export interface CandidateSearchOptions {
  allowed?: AllowedValues | Nil;
}

const DIGITAL_FORMATS = [FORMATS.BRAWL.value, FORMATS.STANDARD_BRAWL.value, FORMATS.ALCHEMY.value];

export function getCommanderSearchOpts(
  deck: DeckLike | Nil,
  options?: CandidateSearchOptions,
): SearchOptions {
  const games = isFormat(deck, DIGITAL_FORMATS) ? 'arena,paper' : 'paper';
  return searchFor(getCommanderFilters(deck), games, options);
}

/** Companions are the same in every format. */
export function getCompanionSearchOpts(
  _deck: DeckLike | Nil,
  options?: CandidateSearchOptions,
): SearchOptions {
  const filters = getCardLegalityFilters({
    format: FORMATS.VINTAGE.legalityname,
    type: 'creature',
  });
  // Spread last, so this condition on the text would win over a key of the same name from the
  // parser.
  return { ...searchFor(filters, 'paper', options), '~card_faces.oracle_text': 'Companion —' };
}

function searchFor(
  filters: SearchFilters,
  games: string,
  options?: CandidateSearchOptions,
): SearchOptions {
  // The parsed filters come last, so a key of theirs would replace `games` or `select`.
  return {
    games,
    select: CardPopulater.SELECTED_FIELDS,
    ...new QueryParser().parseFilters(filters, options?.allowed),
  };
}
