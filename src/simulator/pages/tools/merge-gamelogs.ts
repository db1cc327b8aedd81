import { type GamelogEntry, type SimulationParticipant, stateOf } from '#simulator/core';
import { Uuids } from '#util';

export interface MergedEntry extends GamelogEntry {
  /** The participant from whose log the line comes. */
  partId?: string;
}

/**
 * The lines of all participants, newest first. Of simultaneous ones the later logged comes first.
 * Only the reader's own lines name the cards that the others can't see.
 */
export function mergeGamelogs(
  participants: readonly SimulationParticipant[],
  readerId?: string,
): MergedEntry[] {
  return participants
    .flatMap((one) =>
      (stateOf(one)?.gamelog ?? []).map((line) => ({
        ...(one.id === readerId ? inFull(line) : line),
        partId: one.id,
      })),
    )
    .sort((a, b) => Number(a.timestamp > b.timestamp) - Number(a.timestamp < b.timestamp))
    .reverse();
}

export function inFull(line: GamelogEntry): GamelogEntry {
  return { ...line, message: line.full ?? line.message };
}

/**
 * Names the player with whose id a line about a lent card ends. The line holds the id, because each
 * reader has other names for the players.
 */
export function namePlayer(line: MergedEntry, nameOf: (id: string) => string): MergedEntry {
  const { message } = line;
  const id = message.slice(message.lastIndexOf(' ') + 1);
  if (!Uuids.isUUID(id)) return line;
  return { ...line, message: message.slice(0, -id.length) + nameOf(id) };
}
