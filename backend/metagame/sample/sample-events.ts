/*
 * Invents recent events for five formats, with the decks of their best finishers dealt from the
 * catalogue's cards. For one format, a single seeded generator serves the archetype plans, the
 * field and then each event in turn, so adding, dropping or moving one draw changes everything
 * drawn after it. The field is drawn up once, and the events use it up eight decks at a time.
 */
import { createEmptyDeck, FORMATS, isCommanderFormat } from '#decks/core/pure';
import { Strings, Time } from '#util';
import type { Catalogue } from '../../catalogue/catalogue';
import { SeededRandom } from '../../random/seeded-random';
import type { PlayedEvent } from '../played-event';
import { type ArchetypePlan, archetypePlans } from './archetype-plans';
import { cardPools } from './card-pool';
import { dealDeck } from './deal-deck';

/**
 * With one digit for the format and seven for the position, these 28 characters make an id of UUID
 * length. `SampleMetagame.deck` tells its own decks by this prefix.
 */
export const EVENT_DECK_PREFIX = 'dec00000-0000-4000-8000-0002';
const EVENT_PREFIX = 'e7e00000-0000-4000-8000-0000';
const ARCHETYPE_PREFIX = 'a2c00000-0000-4000-8000-0000';

const SAMPLE_FORMATS = [
  FORMATS.STANDARD,
  FORMATS.PIONEER,
  FORMATS.MODERN,
  FORMATS.PAUPER,
  FORMATS.DUEL,
];

/** A kind without players is a league, whose decks have records and no places. */
const KINDS = [
  { title: 'Championship', size: 'premier', players: [300, 900] },
  { title: 'League', size: 'small' },
  { title: 'Challenge', size: 'medium', players: [33, 96] },
  { title: 'Open', size: 'large', players: [128, 299] },
  { title: 'Store Night', size: 'small', players: [9, 32] },
] as const;

const FINISHERS = 8;
const DAYS = 58;

type Archetype = ArchetypePlan & { id: string };

/**
 * Made-up events in the weeks before `today`, a time in milliseconds. With one catalogue they are
 * always the same but for their dates.
 */
export function sampleEvents(catalogue: Catalogue, today: number, perFormat = 20): PlayedEvent[] {
  const poolOf = cardPools(catalogue);
  return SAMPLE_FORMATS.flatMap(({ value: format, legalityname }, formatAt) => {
    const random = new SeededRandom(`events of ${format}`);
    // Position 13 of the third format ends in "20000013". A format index of two digits would make
    // the id too long.
    const idOf = (prefix: string, at: number) => prefix + formatAt + String(at).padStart(7, '0');
    const archetypes = archetypePlans(poolOf(legalityname), isCommanderFormat(format), random).map(
      (plan, at) => ({ ...plan, id: idOf(ARCHETYPE_PREFIX, at) }),
    );
    if (!archetypes.length) return [];
    const field = fieldOf(archetypes, perFormat * FINISHERS, random);

    return Array.from({ length: perFormat }, (_, at): PlayedEvent => {
      // Starts one kind later in each format: the newest event is a Championship in the first and
      // a League in the second.
      const kind = KINDS[(at + formatAt) % KINDS.length] ?? KINDS[0];
      const players =
        'players' in kind ? random.whole(kind.players[0], kind.players[1]) : undefined;
      const id = idOf(EVENT_PREFIX, at);
      // Each event has its own slot of 58 * 24 / 20 = 69.6 hours at the default count, so the list
      // runs from newest to oldest.
      const age = Math.ceil(((at + random.fraction()) / perFormat) * DAYS * 24) * Time.HOUR;
      const date = new Date(today - age).toISOString();
      // Counts down, so the newest event has the highest number.
      const name = `Sample ${Strings.capitalize(format)} ${kind.title} ${perFormat - at}`;
      // Taking the entries out of the shared field keeps the next event from getting the same
      // ones.
      const finishes = field.splice(0, FINISHERS).map((archetype, seat) => {
        const player = `Sample Player ${random.whole(1, 400)}`;
        // Seats 0 to 4 finish 5-0 and seats 5 to 7 finish 4-1. Only leagues show it.
        const losses = Math.floor(seat / 5);
        const deck = createEmptyDeck({
          ...dealDeck(archetype, random),
          id: idOf(EVENT_DECK_PREFIX, at * FINISHERS + seat),
          name: `Sample ${archetype.name}`,
          description: `${player} at ${name}`,
          format,
          private: false,
        });
        const bookkeeping = { source: 'paper_tournament', sourceId: id, version: 1 };
        return {
          name: player,
          ...(players ? { place: seat + 1 } : { wins: 5 - losses, losses }),
          archetype: { id: archetype.id, name: archetype.name },
          deck: { ...deck, ...bookkeeping, created: date, updated: date },
        };
      });
      return { id, name, date, format, size: kind.size, players, finishes, sample: true };
    });
  });
}

/** The archetype of each deck: every one at least once, and the first far more often than the last. */
function fieldOf(archetypes: Archetype[], count: number, random: SeededRandom): Archetype[] {
  // Lots per archetype fall from 15 to 10 to 8, and never below one.
  const lots = archetypes.flatMap((one, at) =>
    Array<Archetype>(Math.ceil(30 / (at + 2))).fill(one),
  );
  // The first draws go through the archetypes in order, which covers them all only if `count` is
  // at least their number. Shuffling then spreads these over the events.
  const drawn = Array.from({ length: count }, (_, at) => archetypes[at] ?? random.pick(lots));
  return random.shuffled(drawn);
}
