/*
 * Registers the routes that store and return what users have in Arena. The `read` and `write`
 * helpers take the user from the session and the account from the path, then hand both as the
 * owner to a callback that works on `ArenaData`. Saves may come twice, so each record gets a key
 * that is the same when it is repeated, and the repeat replaces the earlier row. Events and win
 * rates are not stored as such: `playedEvents` and `winRecord` work them out from the saved rows
 * at each request.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { createHash } from 'node:crypto';
import type { Backend } from '../backend';
import { MAX_LIMIT, PAGE_QUERY, pageOf, type PageQuery } from '../http/paging';
import { type JsonSchema, Schema } from '../http/schema';
import { ArenaData, type ArenaKind, type ArenaOwner } from './arena-data';
import {
  playedEvents,
  type SavedMatch,
  winRecord,
  withKnownCards,
  withKnownRank,
} from './played-events';

const ACCOUNT = '/api/arena/users/:arenaUserId';
const PAGED = { schema: { querystring: Schema.record({}, PAGE_QUERY) } };
const OBJECT: JsonSchema = { type: 'object' };
const IDENTIFIED = Schema.openRecord({}, { id: Schema.id });
const SIDE = Schema.openRecord({ name: Schema.text(), rank: Schema.text() });
const MATCH = Schema.openRecord({ player: SIDE, opponent: SIDE }, { id: Schema.id });
/**
 * `recorded` has to be text because the draft-pick route turns it into a string to sort by it. A
 * stored object that cannot be converted would make each later read of that list throw.
 */
const PICK = Schema.openRecord({ recorded: Schema.text(), pickedCard: OBJECT });
/**
 * A game without a `winner` counts as a draw in `winRecord`, and `number` becomes part of the key
 * that the game is stored under.
 */
const GAME = Schema.openRecord({ number: Schema.integer(0, 1000), winner: Schema.text() });

type Params = Record<'arenaUserId' | 'eventId' | 'matchId' | 'id' | 'userId', string>;
type Asked = { Params: Params; Querystring: PageQuery };
type DraftPick = { recorded?: string; pickedCard?: { arena_id?: number } };

/**
 * Serves as the key of records that have no id of their own. Equal content gives an equal key, but
 * the order of members counts: the same fields in another order make a second row.
 */
const digestOf = (value: unknown) =>
  createHash('sha256').update(JSON.stringify(value)).digest('hex');
const paged = <T>(items: T[], query: PageQuery) => pageOf(items, query, (item) => item);
/** For the lists that the application reads in one request. */
const whole = <T>(items: T[], query: PageQuery) => paged(items, { limit: MAX_LIMIT, ...query });

export function arenaRoutes(server: FastifyInstance, { database, sessions }: Backend): void {
  const arena = new ArenaData(database);

  // The path chooses the account but not the user, so asking for somebody else's account finds
  // only what the caller has saved under that name.
  const read = (path: string, answer: (owner: ArenaOwner, query: PageQuery) => unknown) =>
    server.get<Asked>(`${ACCOUNT}/${path}`, PAGED, (request) => {
      const { userId } = sessions.require(request);
      return answer({ userId, arenaUserId: request.params.arenaUserId }, request.query);
    });

  /** The overlay sends its saves whether or not anybody is signed in; a visitor's are not kept. */
  const write = <Body>(
    path: string,
    body: JsonSchema,
    save: (body: Body, owner: ArenaOwner, params: Params) => object,
  ) =>
    server.post<{ Params: Params }>(`${ACCOUNT}/${path}`, { schema: { body } }, (request) => {
      // `find` lets a visitor through, where the `require` of `read` would refuse them. The body
      // has been checked against its schema by then, so a malformed save is refused for visitors
      // too.
      const [session, { params }] = [sessions.find(request), request];
      if (!session) return { doc: null };
      const owner = { userId: session.userId, arenaUserId: params.arenaUserId };
      return save(request.body as Body, owner, params);
    });

  // Stores one record and replies with it. Without a `key`, an account has a single row of that
  // kind, so a new `rank` takes the place of the last.
  const keep = (owner: ArenaOwner, kind: ArenaKind, doc: unknown, key = '', eventId = '') => {
    arena.save(owner, kind, [[key, doc]], eventId);
    return { doc };
  };

  const eventsOfUser = (request: FastifyRequest<Asked>) => {
    const { userId } = sessions.require(request);
    // Accounts come in the order in which they were associated, so when two of them have an event
    // with the same id, a search from the front finds the one of the earlier account.
    return arena.accounts(userId).flatMap((account) => playedEvents(arena, { userId, ...account }));
  };

  server.get<Asked>('/api/users/:userId/arena/accounts', PAGED, ({ params, query }) =>
    paged(arena.accounts(params.userId), query),
  );
  server.post<{ Params: Params; Body: { arenaUserId: string } }>(
    '/api/users/:userId/arena/accounts',
    { schema: { body: Schema.record({ arenaUserId: Schema.id }) } },
    ({ params, body }) => {
      arena.associate({ userId: params.userId, ...body });
      return { doc: body };
    },
  );

  for (const kind of ['collection', 'inventory', 'rank'] as const) {
    // JSON leaves out a member that is `undefined`, so `null` is what tells the caller that
    // nothing has been saved.
    read(kind, (owner) => ({ doc: arena.get(owner, kind) ?? null }));
  }
  write('collection', Schema.record({ cards: Schema.list(OBJECT) }), (body, owner) =>
    keep(owner, 'collection', body),
  );
  write('inventory', OBJECT, (body, owner) => keep(owner, 'inventory', body));
  write('rank', OBJECT, (body, owner) => keep(owner, 'rank', body));

  read('decks', (owner, query) => paged(arena.list(owner, 'deck'), query));
  write<{ decks: { id: string }[] }>(
    'decks',
    Schema.record({ decks: Schema.list(IDENTIFIED) }),
    ({ decks }, owner) => {
      // This list is complete, so decks that it lacks are dropped. The route for a single deck
      // goes through `keep` instead, and leaves the others alone.
      arena.saveAll(
        owner,
        'deck',
        decks.map((deck) => [deck.id, deck]),
      );
      return { doc: { count: decks.length } };
    },
  );
  // The id from the path comes after the spread and wins over one in the body, which keeps the
  // record in step with its key.
  write<{ deck: object }>('decks/:id', Schema.record({ deck: OBJECT }), ({ deck }, owner, { id }) =>
    keep(owner, 'deck', { ...deck, id }, id),
  );

  // Rows come in the order of their first saves, so reversing them puts the newest first. A delta
  // that is sent again keeps its old place.
  read('inventory/delta', (owner, query) => paged(arena.list(owner, 'delta').reverse(), query));
  write<{ delta?: object; deltas?: object[] }>(
    'inventory/delta',
    Schema.record({}, { delta: OBJECT, deltas: Schema.list(OBJECT) }),
    ({ delta, deltas = [] }, owner) => {
      // A body may have one delta, a list, both or neither. With both, the single one goes first;
      // with neither, nothing is stored but the account is still associated.
      const docs = delta ? [delta, ...deltas] : deltas;
      arena.save(
        owner,
        'delta',
        docs.map((one) => [digestOf(one), one]),
      );
      return { docs };
    },
  );
  write('inventory/wildcards-redeemed', Schema.record({ cards: Schema.list({}) }), (body, owner) =>
    keep(owner, 'wildcards', body, digestOf(body)),
  );
  write('store/code-redeemed', Schema.record({ code: Schema.text() }), (body, owner) =>
    keep(owner, 'code', body, digestOf(body)),
  );

  read('events', (owner, query) => whole(playedEvents(arena, owner), query));
  read('events/matches', (owner) => ({ docs: arena.list(owner, 'match') }));
  // The event saved before has to be read ahead of the save that replaces it, since
  // `withKnownCards` may keep it. The row has the event's id as its key and no `eventId`, because
  // `playedEvents` takes the id from the record.
  write<{ event: object }>(
    'events/:eventId',
    Schema.record({ event: OBJECT }),
    ({ event }, owner, { eventId: id }) =>
      keep(owner, 'event', withKnownCards({ ...event, id }, arena.get(owner, 'event', id)), id),
  );
  write<{ pick: DraftPick }>(
    'events/:eventId/draft-pick',
    Schema.record({ pick: PICK }),
    ({ pick }, owner, { eventId }) => {
      // A pick has no id, so the event, `recorded` and the card identify it together, as in
      // `["e","1",1]`. As a JSON array the parts cannot run into each other, and a missing one
      // becomes `null`.
      const key = JSON.stringify([eventId, pick.recorded, pick.pickedCard?.arena_id]);
      return keep(owner, 'pick', pick, key, eventId);
    },
  );
  write<{ match: SavedMatch }>(
    'events/:eventId/match',
    Schema.record({ match: MATCH }),
    ({ match }, owner, { eventId }) => {
      // Read before `keep` overwrites the row, or the earlier rank would be lost. If `Gold` is
      // stored and the match comes again with `unknown`, it is stored with `Gold`.
      const before = arena.get<SavedMatch>(owner, 'match', match.id);
      return keep(owner, 'match', withKnownRank(match, before), match.id, eventId);
    },
  );
  // Games are numbered within their match, so the key needs both, as in `["m",1]`. `matchId` also
  // goes into the record, where `winRecord` uses it to find the deck of the match.
  write<{ game: { number?: number } }>(
    'events/:eventId/match/:matchId/games',
    Schema.record({ game: GAME }),
    ({ game }, owner, { eventId, matchId }) =>
      keep(owner, 'game', { ...game, matchId }, JSON.stringify([matchId, game.number]), eventId),
  );

  // All events are put together before one is looked up, since an event may be known only by its
  // matches or games and have no row of its own.
  server.get<Asked>('/api/events/:id', (request) => ({
    doc: eventsOfUser(request).find(({ id }) => id === request.params.id) ?? null,
  }));
  server.get<Asked>('/api/events/:id/draft-picks', PAGED, (request) => {
    // Picks are gathered from all the user's accounts and then narrowed to the event. They are
    // sorted as text, so `10` comes before `2`, and equal values stay in the order of their first
    // saves.
    const picks = arena
      .rows<DraftPick>({ userId: sessions.require(request).userId }, 'pick')
      .flatMap(({ eventId, record }) => (eventId === request.params.id ? record : []))
      .sort((a, b) => String(a.recorded).localeCompare(String(b.recorded)));
    return whole(picks, request.query);
  });

  server.post<{ Body: { number?: number } }>(
    '/api/arena/ranked-seasons',
    { schema: { body: Schema.openRecord({ number: Schema.integer(0, 1e6) }) } },
    (request) => {
      const session = sessions.find(request);
      // The number makes the id, as in `season-12`, or `season-0` without one. It overrides an id
      // in the body, and saving the same number again replaces that user's season.
      const season = { ...request.body, id: `season-${request.body.number ?? 0}` };
      return { doc: session ? arena.saveSeason(session.userId, season) : null };
    },
  );

  // The page of any deck may ask for this, so a visitor is told of no games instead of refused.
  server.get<Asked>('/api/decks/:id/arena-winrate', (request) => {
    const session = sessions.find(request);
    return { doc: session ? winRecord(arena, session.userId, request.params.id) : null };
  });
}
