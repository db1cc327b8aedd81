import { type JsonSchema, Schema } from '../http/schema';

const ZONES = [
  'library',
  'hand',
  'battlefield',
  'graveyard',
  'exile',
  'stack',
  'command',
  'sideboard',
  'other',
  'controlled',
];

/** An id becomes part of a resource id, so it can hold no point. */
const ID = { type: 'string', pattern: '^[\\w-]{1,100}$' };
const RECORD = { type: 'object' };
const RECORDS = Schema.list(RECORD);

const listsOf = (names: string[]) => Object.fromEntries(names.map((name) => [name, RECORDS]));
const orNull = (schema: JsonSchema) => ({ ...schema, nullable: true });

// Other players' browsers draw these, so a list that they walk may be absent, but not null.
const drawn = (properties: Record<string, JsonSchema>) => ({ type: 'object', properties });
const DECK = drawn(listsOf(['main', 'sb', 'command', 'maybe', 'tokens', 'other']));
const STATE = drawn({
  ...listsOf([...ZONES, 'gamelog']),
  opts: drawn({ tokens: RECORDS }),
  life: RECORD,
});
const SEAT = { state: orNull(STATE), turn: Schema.openRecord({ num: { type: 'integer' } }) };
const CLOCK = {
  type: 'object',
  maxProperties: 10_000,
  additionalProperties: Schema.integer(0, Number.MAX_SAFE_INTEGER),
};
const PARTICIPANT = Schema.record({ id: ID, deck: DECK }, SEAT);

/** The parameters of the live channel's calls. Members that aren't listed are dropped. */
export const LIVE_PARAMS = {
  token: Schema.record({ token: Schema.text(4096) }),
  unsubscribe: Schema.record({}, { count: Schema.integer(1, 1e9) }),
  new: Schema.record(
    { id: ID, sourceId: ID, participants: Schema.list(PARTICIPANT, 100) },
    { source: Schema.text(), metadata: RECORD },
  ),
  join: PARTICIPANT,
  set: Schema.record({}, { deck: DECK, ...SEAT, clock: CLOCK }),
  leave: Schema.record({ id: ID }),
  delete: Schema.record({ id: ID }),
};

export const STARTING_HAND = Schema.record(
  {
    sessionId: Schema.id,
    cards: Schema.list(RECORD, 100),
    mulligan: Schema.integer(0, 100),
    kept: Schema.flag,
  },
  {
    replaced: Schema.list(RECORD, 100),
    deck: RECORD,
    type: Schema.text(),
    sideboarded: Schema.flag,
  },
);
