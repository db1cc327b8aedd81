/*
 * Tests the binder routes over HTTP with two users, Ada who owns most of the binders and Bob who
 * is the stranger to them. The helpers build entries, save binders and derive patches, so that
 * each test states only what it changes. Covered are versions, patches, privacy, the record of
 * deletions, and the limits on size and time. Binders get random ids where tests could otherwise
 * disturb each other on the shared backend.
 */
import { randomUUID } from 'node:crypto';
import { type TestAccount, TestBackend } from '#backend/testing';
import { indexify } from '#cards/core/pure';
import { type Binder, binderChecksum, SAMPLE_BINDER_IDS } from '#collection/core/pure';
import { BinderPatch } from '#decks/core/pure';

describe('binders', () => {
  let backend: TestBackend;
  let ada: TestAccount;
  let bob: TestAccount;

  const ask = (line: string, caller?: TestAccount, body?: unknown) =>
    backend.request<{ doc: Binder }>(line, { token: caller?.token, body });
  const pathOf = (owner: TestAccount, id: string) => `/api/users/${owner.user.id}/binders/${id}`;
  // `n` decides the card, while `refId` is new at each call, so two calls with the same `n` give
  // two separate entries of one card. The quantity of 2 explains the totals expected below.
  const entry = (n: number) => ({
    id: `p${n}`,
    oracle_id: `o${n}`,
    refId: randomUUID(),
    quantity: 2,
  });
  // Saves as Ada and returns the stored binder. `fields` come last, so passing an `id` saves over
  // an existing binder; unless `cards` are passed too, its content becomes the single entry of
  // card 0.
  const save = async (fields: Partial<Binder> = {}) => {
    const binder = { id: randomUUID(), cards: indexify([entry(0)]), ...fields };
    return (await ask(`PUT ${pathOf(ada, binder.id)}`, ada, binder)).body.doc;
  };
  // Builds the request that turns `stored` into `next`. The checksum is that of the whole result,
  // not of the diff, which lets the server compare what it arrives at.
  const patchOf = async (next: Binder, stored: Binder) => ({
    id: stored.id,
    diff: BinderPatch.diff(next, stored),
    checksum: await binderChecksum(next),
    diffVersion: 1,
  });

  beforeAll(async () => {
    backend = await TestBackend.start();
    [ada, bob] = [await backend.signUp(), await backend.signUp()];
  }, 60_000);
  afterAll(() => backend.stop());

  it(
    'takes a binder of 20,000 entries, and refuses an older version of it',
    { timeout: 60_000 },
    async () => {
      // 20,000 notes of 200 characters make 4 million characters, well above the 1 MiB that
      // Fastify accepts by default, so this also needs the larger `bodyLimit` of the route.
      const notes = 'n'.repeat(200);
      const entries = Array.from({ length: 20_000 }, (_, n) => ({
        ...entry(n),
        details: { notes },
      }));
      const { id, created } = await save({ cards: indexify(entries) });
      // The first save gave version 1, and this one builds on it and makes version 2. Sending
      // version 1 once more is therefore out of date and gets 409, while version 2 is current and
      // leads to 3.
      await save({ id, version: 1 });
      expect((await ask(`PUT ${pathOf(ada, id)}`, ada, { id, version: 1 })).status).toBe(409);
      expect(await save({ id, version: 2 })).toMatchObject({
        source: 'user',
        sourceId: ada.user.id,
        version: 3,
        totalCards: 2,
        created,
      });
    },
  );

  it('applies a patch, picture and inventory flag included', async () => {
    const stored = await save();
    const changes = {
      cards: indexify([entry(1), entry(2)]),
      featuredCard: { id: 'p1', oracle_id: 'o1' },
      inventoryEnabled: false,
    };
    const patch = await patchOf({ ...stored, ...changes }, stored);
    const { doc } = (await ask(`PUT ${pathOf(ada, stored.id)}/patch`, ada, patch)).body;
    // The two new entries have a quantity of 2 each, hence 4 cards in total. The patch counts as a
    // save and raises the version from 1 to 2.
    expect(doc).toMatchObject({
      featuredCard: changes.featuredCard,
      inventoryEnabled: false,
      version: 2,
      totalCards: 4,
    });
    // `o0` was in the stored binder, so its absence shows that the patch removes entries as well
    // as adding them.
    expect(Object.keys(doc.cards)).toEqual(['o1', 'o2']);
  });

  it('changes nothing for a patch that does not fit, or comes from somebody else', async () => {
    const stored = await save();
    // This patch would fit as it is. Each refusal below therefore comes from the one field that is
    // replaced, or from the caller.
    const patch = await patchOf({ ...stored, cards: {} }, stored);
    // `owner` is the user in the path. By default Bob asks under his own path for Ada's binder,
    // and with a third argument under hers; both must be refused.
    const statusOf = async (caller: TestAccount, fields: object, owner = caller) =>
      (await ask(`PUT ${pathOf(owner, stored.id)}/patch`, caller, { ...patch, ...fields })).status;

    // A checksum of the right form that does not match is a conflict, 409. An unsupported
    // `diffVersion` already fails the schema, hence 400.
    expect(await statusOf(ada, { checksum: 'abc' })).toBe(409);
    expect(await statusOf(ada, { diff: { cards: [{ quantity: 1 }] } })).toBe(409);
    expect(await statusOf(ada, { diffVersion: 2 })).toBe(400);
    expect([await statusOf(bob, {}), await statusOf(bob, {}, ada)]).toEqual([403, 403]);
    expect((await ask(`GET /api/binders/${stored.id}`)).body.doc).toEqual(stored);
  });

  it('gives up a patch that takes too long', { timeout: 30_000 }, async () => {
    // The entries are all of the same card and differ only in `refId`, and the patch below lists
    // all 30,000 of them again.
    const entries = Array.from({ length: 30_000 }, (_, n) => ({ ...entry(0), refId: `r${n}` }));
    const { id } = await save({ cards: indexify(entries) });
    const patch = { id, diff: { cards: entries }, checksum: 'abc', diffVersion: 1 };
    expect((await ask(`PUT ${pathOf(ada, id)}/patch`, ada, patch)).status).toBe(409);
  });

  it('gives a private binder and its trends to the owner only, and the samples to all', async () => {
    const { id } = await save({ private: true });
    // Answers for the owner, another user and a visitor, in that order. A binder that the caller
    // may not see comes back as a `null` doc, which counts as false here.
    const found = (path: string) =>
      Promise.all(
        [ada, bob, undefined].map(
          async (who) => !!(await ask(`GET /api/binders/${path}`, who)).body.doc,
        ),
      );
    expect(await found(id)).toEqual([true, false, false]);
    expect(await found(`${id}/trends-v1`)).toEqual([true, false, false]);
    for (const sample of SAMPLE_BINDER_IDS) expect(await found(sample)).toEqual([true, true, true]);
  });

  it('tells what its owner has deleted from what it never had', async () => {
    const [deleted, savedAgain, kept] = [await save(), await save(), await save()];
    // `in-no-backup` was not saved before, yet deleting it must be remembered too.
    for (const { id } of [deleted, savedAgain, { id: 'in-no-backup' }]) {
      await ask(`DELETE ${pathOf(ada, id)}`, ada);
    }
    // Saving under a deleted id brings the binder back, so it must no longer be reported as
    // deleted.
    await save(savedAgain);
    expect((await ask(`DELETE ${pathOf(bob, kept.id)}`, bob)).status).toBe(403);

    const ids = [deleted.id, 'in-no-backup', savedAgain.id, kept.id, 'unknown'];
    const answerTo = async (who: TestAccount) => {
      const path = `POST /api/users/${who.user.id}/deletions`;
      const { body } = await backend.request<{ docs: { id: string; deleted: boolean }[] }>(path, {
        token: who.token,
        body: { ids },
      });
      return body.docs.map((one) => one.deleted);
    };
    // Only the first two ids are deleted at this point. Bob gets false for the same ids because
    // deletions are told per owner.
    expect(await answerTo(ada)).toEqual([true, true, false, false, false]);
    expect(await answerTo(bob)).toEqual([false, false, false, false, false]);
  });

  it(
    "refuses too much, but cuts the owner's list into more pages",
    { timeout: 60_000 },
    async () => {
      const put = (id: string, fields: object) =>
        ask(`PUT ${pathOf(bob, id)}`, bob, { id, ...fields });
      expect((await put('many', { cards: { o: { p: Array(100_001).fill({}) } } })).status).toBe(
        413,
      );
      // The schema accepts any object as an entry, so this `refId` gets past it and is left for
      // `checkEntries` to refuse.
      expect((await put('odd', { cards: { o: { p: [{ refId: { toString: 1 } }] } } })).status).toBe(
        400,
      );

      const ids = ['one', 'two'];
      // Each binder has notes of 17 MiB and is accepted alone. Both in one bulk reply, 34 MiB, are
      // too much, whereas the owner's list puts the second on a page of its own although no limit
      // was asked for.
      for (const id of ids) await put(id, { notes: 'n'.repeat(17 * 2 ** 20) });
      expect((await ask('POST /api/binders/bulk', bob, { ids })).status).toBe(413);
      const { body } = await ask(`GET /api/users/${bob.user.id}/binders?page=2`, bob);
      expect(body).toMatchObject({ docs: [{ id: 'two' }], totalDocs: 2, nextPage: null });
    },
  );
});
