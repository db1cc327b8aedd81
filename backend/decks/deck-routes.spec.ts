/*
 * Runs the deck routes against one backend that all the tests share, with two accounts made before
 * the first of them. The helpers build on each other: ask and statusOf send a line of method and
 * path, read and changesOf unwrap replies, and save sends a deck and returns it as the server
 * stored it. Such a returned deck carries its version, so passing it to save again makes the next
 * version of the same deck. Decks stay in the backend between tests unless a test deletes them.
 */
import { randomUUID } from 'node:crypto';
import { SAMPLE_DECK_IDS, type TestAccount, TestBackend } from '#backend/testing';
import type { Card } from '#cards/core/pure';
import {
  createEmptyDeck,
  type Deck,
  type DeckBracket,
  type DeckChange,
  DeckPatch,
} from '#decks/core/pure';
import type { PagedResult } from '#util';

describe('decks', () => {
  let backend: TestBackend;
  let ada: TestAccount;
  let bob: TestAccount;

  // Gives the body whatever the status was, so a refusal shows up as a missing member. Tests that
  // expect a refusal use statusOf.
  const ask = async <Body>(line: string, caller?: TestAccount, body?: unknown) =>
    (await backend.request<Body>(line, { token: caller?.token, body })).body;
  const statusOf = async (line: string, caller?: TestAccount, body?: unknown) =>
    (await backend.request(line, { token: caller?.token, body })).status;
  // Without an id the path ends in a slash and stands for the owner's whole list.
  const pathOf = (owner: TestAccount, id = '') => `/api/users/${owner.user.id}/decks/${id}`;
  const read = async (id: string, reader?: TestAccount) =>
    (await ask<{ doc: Deck }>(`GET /api/decks/${id}`, reader)).doc;
  const changesOf = async (id: string, reader?: TestAccount) =>
    (await ask<PagedResult<DeckChange>>(`GET /api/decks/${id}/changes?page=1&limit=50`, reader))
      .docs;
  // The random id gives way to an id among the fields, which is how a test saves an existing deck
  // again.
  const save = async (owner: TestAccount, fields: Partial<Deck>) => {
    const deck = createEmptyDeck({ id: randomUUID(), ...fields });
    return (await ask<{ doc: Deck }>(`PUT ${pathOf(owner, deck.id)}`, owner, deck)).doc;
  };
  // Takes the first hit for the exact name and throws if there is none. The refId is the name, so
  // two entries of one card share it.
  const entryOf = async (name: string, quantity = 1) => {
    const { docs } = await ask<PagedResult<Card>>('POST /api/cards', undefined, {
      q: [`name="${name}"`],
    });
    return { id: docs[0]!.id, oracle_id: docs[0]!.oracle_id, refId: name, quantity };
  };

  beforeAll(async () => {
    backend = await TestBackend.start();
    ada = await backend.signUp();
    bob = await backend.signUp();
  });
  afterAll(() => backend.stop());

  it('keeps all of a deck through a crash, with bookkeeping of its own', async () => {
    const content = {
      name: 'Burn',
      featuredCard: null,
      main: [{ ...(await entryOf('Shock', 4)), details: { notes: '7', priceSale: 1.5 } }],
      sideboardPlans: [{ against: 'elves' }],
    };
    // None of this is the client's to decide: the reply must name the caller as owner and drop the
    // query time.
    const forged = { source: 'paper_tournament', sourceId: bob.user.id, queried: new Date() };
    const first = await save(ada, { ...content, ...forged, details: { tier: 2 } });
    expect(first).toMatchObject({ ...content, source: 'user', sourceId: ada.user.id, version: 1 });
    // The tier comes from the client, while the server adds the colours, here red from Shock.
    expect(first.details).toEqual({ tier: 2, stats: { colors: ['R'] } });
    expect(first).not.toHaveProperty('queried');

    // This moves the stored deck from version 1 to 2. The next request still carries version 1 and
    // is refused with a conflict.
    await save(ada, { ...first, name: 'Second' });
    expect(await statusOf(`PUT ${pathOf(ada, first.id)}`, ada, first)).toBe(409);
    // Version 2 is the stored one, so the save succeeds as 3. The creation date sent along is
    // ignored, and the checksum equals the first because the content is back to what it was.
    const third = await save(ada, { ...first, version: 2, created: new Date(0) });
    expect(third).toMatchObject({ version: 3, created: first.created, checksum: first.checksum });
    const times = [first, third].map(({ updated }) => Date.parse(String(updated)));
    // A version ahead of the stored one is accepted and counted on from: 9 becomes 10, although
    // the server held 3. The lineage keeps the times of the earlier saves in milliseconds.
    expect(await save(ada, { ...first, version: 9 })).toMatchObject({
      version: 10,
      lineage: expect.arrayContaining(times),
    });
    // What is read after the restart has to come from storage.
    await backend.restart();
    expect(await read(first.id, ada)).toMatchObject({ ...content, version: 10 });
  });

  it('copes with an entry without an oracle id, an odd refId and a huge version', async () => {
    const bolt = await entryOf('Lightning Bolt');
    // The second entry has neither an oracle id nor a refId, and its id is no card's. It is stored
    // all the same, and the two requests below must cope with it.
    const deck = await save(bob, {
      version: 1e12,
      main: [bolt, { id: 'x', quantity: 1 } as typeof bolt],
    });
    expect(await statusOf('POST /api/cards/recommendation', bob, { w: [bolt.oracle_id] })).toBe(
      200,
    );
    const put = `PUT ${pathOf(bob, deck.id)}`;
    expect(await statusOf(put, bob, deck)).toBe(200);
    // Turning an object whose toString is a number into text throws, so such values have to be
    // refused before the server works with them. The same goes for a zone that is no list and for
    // an oversized lineage.
    for (const broken of [
      { main: [{ refId: { toString: 1 } }] },
      { tokens: {} },
      { updated: { toString: 1 } },
      { lineage: Array(300_000).fill(1) },
    ]) {
      expect(await statusOf(put, bob, { id: deck.id, ...broken })).toBe(400);
    }
    // Otherwise this deck would remain for the tests that follow.
    await statusOf(`DELETE ${pathOf(bob, deck.id)}`, bob);
  });

  it('stores a lone tag as a list', async () => {
    // The cast gets a plain string past the types. It must become a list of one, both on the deck
    // and on an entry.
    const details = { tags: 'burn' as unknown as string[] };
    const deck = await save(bob, { details, main: [{ ...(await entryOf('Shock')), details }] });
    const tagged = { details: { tags: ['burn'] } };
    expect(deck).toMatchObject({ ...tagged, main: [tagged] });
    await statusOf(`DELETE ${pathOf(bob, deck.id)}`, bob);
  });

  it('records changes that the application replays back to each version', async () => {
    const [shock, opt] = [await entryOf('Shock', 4), await entryOf('Opt', 2)];
    const first = await save(ada, { name: 'Burn', main: [shock], notes: 'Aim high.' });
    const second = await save(ada, { ...first, main: [{ ...shock, quantity: 1 }], sb: [opt] });
    // Nothing differs here, so the deck moves to version 3 without a record. That is why the next
    // save sends 3 and why the list below goes from 4 to 2.
    await save(ada, second);
    const last = await save(ada, {
      ...second,
      version: 3,
      name: 'Tempo',
      main: [],
      notes: '',
      tags: ['new'],
    });

    const changes = await changesOf(first.id, ada);
    expect(changes.map(({ version }) => version)).toEqual([4, 2, 1]);
    expect(changes[0]).toMatchObject({ source: 'deck', sourceId: first.id, diffVersion: 1 });
    // Going back one change from version 4 must give the content of version 2, and going back two
    // must give version 1. An empty diff means that the content is the same.
    for (const [index, earlier] of [second, first].entries()) {
      const replayed = DeckPatch.patch(last, changes, 0, index + 1, { reverse: true });
      expect(DeckPatch.diff(replayed, earlier)).toEqual({});
    }
  });

  it('holds nobody up over long texts that have nothing in common', async () => {
    const shock = await entryOf('Shock');
    // 300 ids of 36 characters make 10,800 characters for each text.
    const longText = () => Array.from({ length: 300 }, randomUUID).join('');
    // The refIds r0 to r39 are the same at each call, so the entries of the two saves differ in
    // their notes alone.
    const noted = () =>
      Array.from({ length: 40 }, (_, n) => ({
        ...shock,
        refId: `r${n}`,
        details: { notes: longText() },
      }));
    const first = await save(ada, { main: noted(), notes: longText() });
    const second = await save(ada, { ...first, main: noted(), notes: longText() });
    // The server gives up a detailed diff after 300 ms and records the texts as replaced whole.
    // Either kind of record must restore the first save when it is reversed.
    const replayed = DeckPatch.patch(second, await changesOf(first.id, ada), 0, 1, {
      reverse: true,
    });
    expect(replayed).toMatchObject({ main: first.main, notes: first.notes });
  });

  it('gives a private deck, and any history, to its owner only', async () => {
    const { id } = await save(ada, { name: 'Secret', private: true });
    const open = await save(ada, { name: 'Open' });
    const seenBy = async (reader?: TestAccount) => {
      // The repeated id must yield one deck, and the unknown one none, without failing the
      // request.
      const ids = [id, open.id, open.id, 'unknown'];
      const { docs } = await ask<PagedResult<Deck>>('POST /api/decks/bulk', reader, { ids });
      const names = docs.map(({ name }) => name);
      const histories = [await changesOf(id, reader), await changesOf(open.id, reader)];
      return [(await read(id, reader))?.name, histories.map(({ length }) => length), names];
    };
    // The owner sees both decks and one change for each. Others see the open deck, but not even
    // its history.
    expect(await seenBy(ada)).toEqual(['Secret', [1, 1], ['Secret', 'Open']]);
    expect(await seenBy(bob)).toEqual([undefined, [0, 0], ['Open']]);
    expect(await seenBy()).toEqual([undefined, [0, 0], ['Open']]);
  });

  it('shows what a card cost its owner, and the notes on it, to nobody else', async () => {
    const shock = await entryOf('Shock');
    const priced = { ...shock, details: { tags: ['burn'], notes: 'From Bob', priceAcquired: 2.5 } };
    // The same entry goes into two zones and the featured card, since the details have to
    // disappear from each of these places.
    const deck = await save(ada, { main: [priced], maybe: [priced], featuredCard: priced });
    const bulk = { ids: [deck.id] };
    const { docs } = await ask<PagedResult<Deck>>('POST /api/decks/bulk', undefined, bulk);
    const shown = { ...shock, details: { tags: ['burn'] } };
    const forOthers = { ...deck, main: [shown], maybe: [shown], featuredCard: shown };
    // One reader is signed in and the other is not; one reads the deck singly and the other in
    // bulk. The tags stay visible to both.
    expect([await read(deck.id, bob), ...docs]).toEqual([forOthers, forOthers]);
    expect(await read(deck.id, ada)).toEqual(deck);
  });

  it("lets nobody list, replace or delete another's decks, or a sample", async () => {
    const deck = await save(ada, { name: 'Mine' });
    const sample = await read(SAMPLE_DECK_IDS.burn);
    // The caller tries the other user's path first, then his own path with an id that is not his.
    const attempts: [string, Deck?][] = [
      [`GET ${pathOf(ada)}`],
      [`PUT ${pathOf(ada, deck.id)}`, deck],
      [`DELETE ${pathOf(ada, deck.id)}`],
      [`PUT ${pathOf(bob, deck.id)}`, deck],
      [`DELETE ${pathOf(bob, deck.id)}`],
      [`PUT ${pathOf(bob, sample.id)}`, sample],
      [`DELETE ${pathOf(bob, sample.id)}`],
    ];
    for (const [line, body] of attempts) {
      const statuses = [await statusOf(line, bob, body), await statusOf(line, undefined, body)];
      expect(statuses, line).toEqual([403, 401]);
    }
    // The id in the path must match the one in the body.
    expect(await statusOf(`PUT ${pathOf(bob, randomUUID())}`, bob, deck)).toBe(400);
    expect(await statusOf(`PUT ${pathOf(ada, deck.id)}`, ada, { ...deck, main: [7] })).toBe(400);
    // After all the refused requests the deck must be as it was saved.
    expect(await read(deck.id)).toEqual(deck);
  });

  it('lists in an order that saves do not disturb, and deletes with the history', async () => {
    // A new account has no decks from other tests, so the pages can be compared exactly.
    const cy = await backend.signUp();
    const first = await save(cy, { name: 'A' });
    await save(cy, { name: 'B', private: true });
    await save(cy, { name: 'C' });
    // A is now the deck saved last, yet it must stay first in the list.
    await save(cy, first);
    const page = async (number: number) => {
      const reply = await ask<PagedResult<Deck>>(`GET ${pathOf(cy)}?page=${number}&limit=2`, cy);
      return [...reply.docs.map(({ name }) => name), reply.nextPage];
    };
    expect([await page(1), await page(2)]).toEqual([
      ['A', 'B', 2],
      ['C', null],
    ]);

    // Deleting a deck that is already gone succeeds as well.
    const remove = () => statusOf(`DELETE ${pathOf(cy, first.id)}`, cy);
    expect([await remove(), await remove(), await read(first.id)]).toEqual([200, 200, null]);
    // The same id is used again. A second record in its history would show that the old history
    // outlived the deck.
    await save(cy, first);
    expect(await changesOf(first.id, cy)).toHaveLength(1);
  });

  it('recommends from public decks, and never from private ones', async () => {
    const wurm = await entryOf('Craw Wurm');
    await save(ada, { format: 'legacy', main: [wurm, await entryOf('Fog')] });
    // Ada owns this deck and also asks for the recommendations, but even to her a private deck
    // contributes nothing.
    await save(ada, { format: 'legacy', main: [wurm, await entryOf('Opt')], private: true });
    const body = { w: [wurm.oracle_id], formats: ['legacy'] };
    const { docs } = await ask<PagedResult<Card>>(
      'POST /api/cards/recommendation?unique=true',
      ada,
      body,
    );
    const names = docs.map(({ name }) => name);
    expect(names[0]).toBe('Fog');
    expect(names).not.toContain('Opt');
  });

  it.each(Object.entries(SAMPLE_DECK_IDS))('has the legal sample deck "%s"', async (_, id) => {
    const deck = await read(id);
    const validate = (body: Deck) =>
      ask(`POST /api/v1/decks/validate?formats=${deck.format}`, undefined, body);
    expect(await validate(deck)).toEqual([]);
    // Without its last entry the deck must break exactly one rule, which shows that the empty
    // answer above comes from a real check.
    expect(await validate({ ...deck, main: deck.main.slice(0, -1) })).toHaveLength(1);
  });

  it('has a legal deck for the tour, with a commander, ideas and card tags', async () => {
    const deck = await read('23bf4d11-1735-42d1-bba1-4b88d9600e7e');
    expect(await ask('POST /api/v1/decks/validate?formats=commander', undefined, deck)).toEqual([]);
    expect([deck.command?.length, deck.maybe?.length]).toEqual([1, 5]);
    expect(deck.main.some(({ details }) => details?.tags?.length)).toBe(true);
  });

  it('assesses brackets by tags that a search finds', async () => {
    const assess = async (id: string, tier: number) => {
      const body = { deck: await read(id), tier };
      return (await ask<{ doc: DeckBracket }>('POST /api/decks/bracket', ada, body)).doc;
    };
    // Tier 0 stands for no choice, so the bracket is detected from the cards.
    expect(await assess(SAMPLE_DECK_IDS.goblins, 0)).toMatchObject({ tier: 2, violations: [] });
    expect(await assess(SAMPLE_DECK_IDS.graveyard, 0)).toMatchObject({ tier: 3, violations: [] });
    // Two game changers keep the limit of 3 in tier 3, where the deck was detected, but exceed the
    // 0 of tier 2. Each of the two cards then gets a violation.
    expect(await assess(SAMPLE_DECK_IDS.graveyard, 2)).toMatchObject({
      name: 'Core',
      criteria: expect.arrayContaining([
        { key: 'game-changer', rule: 'No game changers', pass: false },
      ]),
      totals: { 'game-changer': 2, 'extra-turn': 0 },
      violations: [{ card: 'Demonic Tutor', zone: 'main' }, { card: 'Worldly Tutor' }],
    });

    const { docs: tags } = await ask<PagedResult<{ name: string }>>('GET /api/decks/brackets/tags');
    const tagged: string[] = [];
    for (const { name } of tags) {
      const { docs } = await ask<PagedResult<Card>>('POST /api/cards', ada, {
        q: [`tags.name=${name}`],
      });
      tagged.push(...docs.map((card) => `${name}: ${card.name}`));
    }
    expect(tagged).toEqual(
      expect.arrayContaining([
        'Game Changer: Rhystic Study',
        'Mass Land Denial: Armageddon',
        'Extra Turn: Time Warp',
        'Tutor: Goblin Matron',
      ]),
    );
    // Both cards search the library, but for lands, and must not count as tutors.
    expect(tagged).not.toContain('Tutor: Cultivate');
    expect(tagged).not.toContain('Tutor: Arid Mesa');
  });

  it('converts what fits of an old deck, and gives the rest its defaults', async () => {
    const { id, oracle_id } = await entryOf('Shock');
    // The first two entries survive: a quantity in text becomes a number, and a bare name is
    // looked up and counts once. A quantity of 0, an unknown id and null are dropped.
    const main = [{ id, quantity: '3' }, { name: 'Shock' }, { id, quantity: 0 }, { id: 'x' }, null];
    const old = {
      id: 'old',
      name: 'Burn',
      format: 'Modern',
      main,
      sb: 7,
      state: 'NEW',
      version: 4,
    };
    const { docs } = await ask<PagedResult<Deck>>('POST /api/decks/convert/v1', ada, {
      decks: [old],
    });
    expect(docs).toMatchObject([
      {
        id: 'old',
        name: 'Burn',
        format: 'modern',
        main: [
          { id, oracle_id, quantity: 3 },
          { oracle_id, quantity: 1 },
        ],
        sb: [],
        version: 0,
      },
    ]);
    expect(docs[0]).not.toHaveProperty('state');
  });

  it("answers for Arena, and only to the user's own questions", async () => {
    const accounts = `GET /api/users/${ada.user.id}/arena/accounts`;
    // The %23 is an encoded #, which would otherwise start a fragment and cut the path short.
    const [decks, collection] = ['decks?page=1&limit=100', 'collection'].map(
      (path) => `GET /api/arena/users/Ada%2312345/${path}`,
    ) as [string, string];
    expect(await ask(accounts, ada)).toMatchObject({ docs: [] });
    expect(await ask(decks, ada)).toMatchObject({ docs: [], nextPage: null });
    expect(await ask(collection, ada)).toEqual({ doc: null });
    expect(await ask('GET /api/decks/any/arena-winrate', ada)).toEqual({ doc: null });
    const refusals = [statusOf(accounts, bob), statusOf(decks), statusOf(collection)];
    expect(await Promise.all(refusals)).toEqual([403, 401, 401]);
  });
});
