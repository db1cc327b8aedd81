/*
 * Runs the service inside the test core, with its real store and sync results, and reads back what
 * the lists hold. The tests cover the limit and order of each kind, the trimming and copying of
 * items, and deletions that arrive after a restart. A restart is played by calling start twice
 * with the same disk.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { TestDisk } from '#platform/testing';
import { StorageService } from '../storage';
import { type SyncResult, SyncResults } from '../sync';
import { provideTestCore } from '../testing';
import { RecentItemsModule } from './recent-items-module';
import { RecentItemsService } from './recent-items-service';

describe('RecentItemsService', () => {
  async function start(disk?: TestDisk): Promise<void> {
    TestBed.resetTestingModule().configureTestingModule({
      providers: [provideTestCore(disk), RecentItemsModule.forRoot()],
    });
    await TestBed.inject(StorageService).ready();
  }

  const service = () => TestBed.inject(RecentItemsService);
  const groups = () => firstValueFrom(service().getRecentItems());
  const idsOf = (items?: { id: string }[]) => items?.map(({ id }) => id).join('');
  const view = (ids: string) => {
    for (const id of ids) service().addRecentlyViewedCard({ id, oracle_id: id, name: id });
  };

  // Only Date is faked: the clock stands still for the order test, while real timers let the
  // storage go on working.
  beforeEach(() => vi.useFakeTimers({ toFake: ['Date'] }));
  afterEach(() => vi.useRealTimers());

  it('keeps the ten last viewed of each kind, even when the clock stands still', async () => {
    await start();
    service().addRecentlyViewedDeck({ id: 'D' });
    // Twelve views of eleven cards. The second view of a moves it to the front without dropping
    // anything; k then makes eleven, and b, by now the oldest, goes.
    view('abcdefghijak');
    const { card, deck } = await groups();
    expect([idsOf(card), idsOf(deck)]).toEqual(['kajihgfedc', 'D']);
    // This list keeps the order of first adding, so a stays in front although it was viewed again.
    expect(idsOf(await firstValueFrom(service().getRecentlyViewedCards()))).toBe('acdefghijk');
  });

  it('keeps a small copy that later changes do not reach', async () => {
    await start();
    const face = { oracle_text: 'Flying', image_uris: { small: 'a.png' } };
    const card = { id: 'a', oracle_id: 'o', name: 'Owl', prices: {}, card_faces: [face] };
    const binder = { id: 'b', name: 'Trades', totalCards: 0, cards: { o: {} } };
    service().addRecentlyViewedCard(card);
    service().addRecentlyViewedBinder(binder);
    // Changes a nested object after the call, which a shallow copy would let through.
    face.image_uris.small = 'changed';

    const recent = await groups();
    expect(recent.card?.[0]?.item).toEqual({
      id: 'a',
      oracle_id: 'o',
      name: 'Owl',
      card_faces: [{ image_uris: { small: 'a.png' } }],
    });
    expect(recent.binder?.[0]?.item).toEqual({ id: 'b', name: 'Trades', totalCards: 0 });
  });

  it('drops what was deleted here or by a sync, before any page has asked for the list', async () => {
    const disk = new TestDisk();
    await start(disk);
    for (const id of 'ABD') service().addRecentlyViewedDeck({ id });
    service().addRecentlyViewedBinder({ id: 'C' });
    // Without the flush the second start might not find the items on the disk.
    await TestBed.inject(StorageService).flush();

    await start(disk);
    // B is named by a result of another type, so it must survive. The service is not asked for
    // until groups, so it hears these results only because the module started it.
    for (const [type, id] of Object.entries({ DECK_SYNC: 'A', BINDER_SYNC: 'C', OTHER: 'B' })) {
      TestBed.inject(SyncResults).publish({
        type,
        deleted: [{ id }],
        errors: [] as Error[],
      } as SyncResult);
    }
    TestBed.inject(SyncResults).noteDeletion('D');
    const { deck, binder } = await groups();
    // C was the only binder, so the whole key is gone.
    expect([idsOf(deck), binder]).toEqual(['B', undefined]);
  });
});
