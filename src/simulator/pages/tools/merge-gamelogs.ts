import { type GamelogEntry, type SimulationParticipant, stateOf } from '#simulator/core';

export interface MergedEntry extends GamelogEntry {
  /** The participant from whose log the line comes. */
  partId?: string;
}

/** The lines of all participants, newest first. Of simultaneous ones the later logged comes first. */
export function mergeGamelogs(participants: readonly SimulationParticipant[]): MergedEntry[] {
  return participants
    .flatMap((one) => (stateOf(one)?.gamelog ?? []).map((line) => ({ ...line, partId: one.id })))
    .sort((a, b) => Number(a.timestamp > b.timestamp) - Number(a.timestamp < b.timestamp))
    .reverse();
}
