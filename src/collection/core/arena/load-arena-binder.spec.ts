/*
 * Checks the arena binder in three cases: no right to connect, no account, and an account with
 * cards.
 */
import { Injector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { pageOf, TEST_USER_ID, mockHttp } from '#core/testing';
import { buildEntry } from '#decks/core/testing';
import { startCollection } from '../testing';
import { loadArenaBinder } from './load-arena-binder';

describe('the arena binder', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  // The load has to start before the reply, since firstValueFrom subscribes at once and so sends
  // the request that is answered here.
  function load(accounts: { arenaUserId: string }[]) {
    const binder = firstValueFrom(loadArenaBinder(TestBed.inject(Injector)));
    mockHttp.reply(`GET /users/${TEST_USER_ID}/arena/accounts`, pageOf(accounts));
    return binder;
  }

  it('is empty for a user who may not connect an account', async () => {
    const { collection } = await startCollection();
    const binder = await firstValueFrom(collection.loadBinderById(null));
    expect(binder).toMatchObject({ name: 'My Arena Cards', sourceId: '', totalCards: 0 });
  });

  it("holds the first account's cards, and is absent without an account", async () => {
    await startCollection();
    expect(await load([])).toBeNull();
    const binder = load([{ arenaUserId: 'Ada#1' }]);
    // Lets pending promises and due timers run under the fake clock, so that the collection's
    // request is out before it is answered.
    await vi.advanceTimersByTimeAsync(0);
    const cards = [buildEntry('Bolt', 4), buildEntry('Bear', 1)];
    // The # of the account id must arrive escaped as %23, or it would start a URL fragment.
    mockHttp.reply('GET /arena/users/Ada%231/collection', { doc: { cards } });
    // The total sums quantities, 4 + 1 = 5, not the two entries.
    expect(await binder).toMatchObject({ sourceId: 'Ada#1', totalCards: 5 });
  });
});
