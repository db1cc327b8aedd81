/*
 * Builds a stored game of two seats for tests that resume old records. Both seats play the same
 * deck of one card, so within a seat only `simulatorId` tells the copies apart.
 */
import type { Simulation } from '../records';

/**
 * The nine copies have the ids 0 to 8. For a, that is 0 to 6 in hand, 8 in the library and the
 * lent 7 under `controlled`.
 */
const BEAR = {
  id: 'bear-1',
  oracle_id: 'bear',
  name: 'Bear',
  set_code: 'tst',
  collector_number: '1',
  cmc: 2,
  colors: ['G'],
  mana_cost: '{1}{G}',
  layout: 'normal',
  card_faces: [{ name: 'Bear', type_line: 'Creature — Bear', types: ['Creature'] }],
  quantity: 9,
  searchText: '["Bear","","Creature — Bear"]',
};
const DECK = {
  id: 'bears',
  name: 'Bears',
  format: 'modern',
  main: [BEAR],
  sb: [],
  command: [],
  maybe: [],
  tokens: [],
  other: [],
};

const bear = (simulatorId: number) => ({
  name: 'Bear',
  oracle_id: 'bear',
  simulatorId,
  quantity: 1,
});

/**
 * `zones` is spread last, so a zone given there replaces the default one as a whole. The card that
 * b has borrowed has the id 9, beyond the deck's own, and points back to a's card through
 * `ownerSimulatorId` 7.
 */
const seat = (id: string, zones: object) => ({
  id,
  controllers: [],
  deck: DECK,
  state: {
    id: `deal-${id}`,
    updated: '2026-01-05T18:00:00.000Z',
    version: 2,
    operation: 'keep_hand',
    gamelog: [
      { message: 'Kept (7) cards', operation: 'keep_hand', timestamp: '2026-01-05T18:00:00.000Z' },
    ],
    library: [bear(8)],
    hand: [0, 1, 2, 3, 4, 5, 6].map(bear),
    battlefield: [],
    graveyard: [],
    exile: [],
    stack: [],
    command: [],
    sideboard: [],
    other: [],
    controlled: [],
    phase: 'untap',
    opts: { libraryVisibleCount: 0, mulliganCount: 0, other: [], tokens: [] },
    life: { total: 20 },
    ...zones,
  },
  turn: { num: 1 },
});

/**
 * A table as the first version stored it, on which b has borrowed a card of a. It lacks the clocks of
 * seats, the deals of lent cards and the turns before a reset.
 */
export const FIRST_VERSION_TABLE = {
  id: 't',
  code: null,
  metadata: {},
  source: 'deck',
  sourceId: 'bears',
  participants: [
    seat('a', { controlled: [{ ...bear(7), ownerId: 'a', controllerId: 'b' }] }),
    seat('b', { battlefield: [{ ...bear(9), ownerId: 'a', ownerSimulatorId: 7 }] }),
  ],
  updated: '2026-01-05T18:00:00.000Z',
} as unknown as Simulation;
