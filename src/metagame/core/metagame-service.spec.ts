/*
 * Tests the metagame service together with its real client, store and pager against a mocked HTTP
 * layer, and then the pure functions for format names. Requests are matched by method and full
 * URL, so the order of query parameters counts. The tests decide when each reply arrives, which
 * lets them play out late, failed and overlapping loads.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { mockHttp, pageOf, provideTestCore } from '#core/testing';
import { formatsToSelectOptions, normalizeFormats, selectFormat } from './format-names';
import { MetagameClient } from './metagame-client';
import { MetagameService } from './metagame-service';
import { MetagameStore } from './metagame-store';

const BOLT = '4457ed35-7c10-48c8-9776-456485fdf070';
const RESULTS = 'GET /metagame/results?page=';
const page = (...ids: string[]) => pageOf(ids.map((id) => ({ id })));

describe('MetagameService', () => {
  let service: MetagameService;
  // Reads the ids in store order, so the expectations below check the order of the results as well
  // as their presence.
  const stored = () => service.query.getValue().ids;

  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideTestCore()] });
    service = TestBed.inject(MetagameService);
  });

  it('sends the conditions of a deck search in order, without those that name no card', () => {
    TestBed.inject(MetagameClient)
      .searchMetaDecks(0, {
        limit: '15',
        format: ['modern', '', 'Modern'],
        oracleIds: [`${BOLT}>=2`, 'bolt>=1'],
        populate: true,
      })
      .subscribe();
    // The limit given as text arrives as a number, the empty format and the entry without a UUID
    // are gone, and the comparison signs are URL-encoded.
    expect(mockHttp.pending()).toEqual([
      `GET /metagame/decks?page=0&limit=15&format=modern&format=Modern&oracle_id=${BOLT}%3E%3D2&populate=true`,
    ]);
  });

  it('caches archetypes, but never answers a populated list with a plain one', async () => {
    const decks = firstValueFrom(service.loadFormatDecks());
    const docs = [{ id: 'a', example: { id: 'deck' } }, { id: 'b' }];
    // The request may go out some time after the subscription, so the reply is tried again until
    // there is a request to answer.
    await vi.waitFor(() => mockHttp.reply('GET /metagame/archetypes/all?populate=false', { docs }));
    expect(await decks).toEqual([{ id: 'deck' }]);

    // No second reply is given here, so this can only resolve from the list that `loadFormatDecks`
    // has cached.
    expect(await firstValueFrom(service.loadTopArchetypes())).toEqual(docs);
    service.loadTopArchetypes(null, { populate: true, deckLimit: 0 }).subscribe();
    await vi.waitFor(() =>
      mockHttp.expect('GET /metagame/archetypes/all?populate=true&deckLimit=0'),
    );
  });

  it('caches no answer that lacks its content, and asks again', async () => {
    // The replies are used up one per round. The third round can only succeed if the two failures
    // before it left nothing in the cache.
    for (const reply of [null, {}, { docs: [{ id: 'a' }] }]) {
      const archetypes = firstValueFrom(service.loadTopArchetypes('modern')).catch(() => 'failed');
      await vi.waitFor(() =>
        mockHttp.reply('GET /metagame/archetypes/modern?populate=false', reply),
      );
      expect(await archetypes).toEqual(reply?.docs ?? 'failed');
    }
  });

  it('stores only the latest refresh, and no page that was asked for before it ended', async () => {
    // All three calls start before any reply. The second refresh outdates the first, and the call
    // for more finds the first page still loading, so it asks for page 0 as well and its reply
    // can't be stored.
    const calls = [
      service.refresh({ formats: ['modern'] }),
      service.refresh({ formats: ['pauper'] }),
      service.loadMoreResults({ formats: ['legacy'] }),
    ];
    mockHttp.reply(`${RESULTS}0&format=pauper`, page('pauper'));
    await calls[1];
    mockHttp.reply(`${RESULTS}0&format=modern`, page('modern'));
    mockHttp.reply(`${RESULTS}0&format=legacy`, page('legacy'));
    const replies = await Promise.all(calls);

    expect(stored()).toEqual(['pauper']);
    // The dropped replies report a next page although their own data has none, so that they don't
    // end the scrolling of the list that is shown.
    expect(replies.map(({ hasNextPage }) => hasNextPage)).toEqual([true, false, true]);
    // The stored refresh moved the counter from 0 to 1, and the dropped replies left it there.
    const more = service.loadMoreResults();
    mockHttp.reply(`${RESULTS}1`, page('second'));
    await more;
    expect(stored()).toEqual(['pauper', 'second']);
  });

  it('asks for no next page after a failed first one', async () => {
    const refresh = service.refresh();
    mockHttp.fail(`${RESULTS}0`);
    await expect(refresh).rejects.toBeDefined();
    // Resolves without any HTTP reply, since the pager answers with an empty page once the first
    // one has failed.
    await service.loadMoreResults();
    expect(mockHttp.pending()).toEqual([]);
  });

  it('purges the oldest of the old results, the undated first', async () => {
    const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000).toISOString();
    // With the default age of three days, the results of 9 and 5 days and the undated one count as
    // old. `maxEntries: 1` keeps the newest of these, 5, while 1 and 2 are recent and don't use up
    // that allowance.
    const dated = [1, 2, 9, 5].map((days) => ({ id: `${days}`, date: daysAgo(days) }));
    TestBed.inject(MetagameStore).add([{ id: 'undated' }, ...dated]);
    await service.purgeLRU({ maxEntries: 1 });
    expect(stored()).toEqual(['1', '2', '5']);
  });
});

describe('format names', () => {
  it('are tidied for lists and selects', () => {
    expect(normalizeFormats({ formats: [' HISTORIC_BRAWL ', 'historic brawl'] })).toEqual({
      formats: ['Historic brawl'],
      formats_archetypes: [],
    });
    expect(formatsToSelectOptions(['Standard', 'historic_brawl', 'standard', ''])).toEqual([
      { name: 'Historic brawl', value: 'historic brawl' },
      { name: 'Standard', value: 'standard' },
    ]);
  });

  // A stored choice is matched regardless of case and of hyphen or space. One that isn't allowed,
  // such as `vintage`, gives way to the first allowed format.
  it.each([
    ['Modern', 'Modern'],
    ['duel-commander', 'duel commander'],
    ['vintage', 'standard'],
  ])('select %s as %s', (stored, selected) => {
    expect(selectFormat(stored, ['standard', 'modern', 'duel commander'])).toBe(selected);
  });
});
