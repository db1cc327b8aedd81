import type { Tournament } from '#tournaments/core/pure';
import { HttpError } from '../http/http-error';

type Fields = Record<string, unknown>;

/**
 * Refuses a record that would break the pages of whoever opens it. Not a schema, since that would
 * convert values to fit, and a tournament is to be kept as it came.
 */
export function checkEvent(event: Fields): Tournament {
  const { id, participants, rounds } = event;
  if (typeof id !== 'string' || !id || id.length > 100) {
    throw new HttpError(400, 'The tournament has no proper id.');
  }
  if (!isListOf(participants, isPlayer) || !isListOf(rounds, isRound) || !hasStandings(event)) {
    throw new HttpError(400, 'The tournament needs proper lists of players, rounds and pairings.');
  }
  if (!isCount(event['saves'] ?? 0)) {
    throw new HttpError(400, 'The tournament has no proper count of its saves.');
  }
  return event as unknown as Tournament;
}

function isCount(saves: unknown): boolean {
  return Number.isSafeInteger(saves) && Number(saves) >= 0;
}

function isPlayer({ id }: Fields): boolean {
  return typeof id === 'string';
}

function isRound(round: Fields): boolean {
  const isPairing = ({ home, away, replaced = [] }: Fields) =>
    isRecord(home) && isRecord(away) && Array.isArray(replaced);
  return isListOf(round['pairings'], isPairing) && hasStandings(round);
}

function hasStandings({ standings }: Fields): boolean {
  return isListOf(standings ?? [], () => true);
}

function isListOf(value: unknown, test: (item: Fields) => boolean): boolean {
  return Array.isArray(value) && value.every((item) => isRecord(item) && test(item));
}

function isRecord(value: unknown): value is Fields {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}
