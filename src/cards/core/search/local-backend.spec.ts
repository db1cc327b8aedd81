/*
 * Runs the card search client against a back end that starts once for the whole suite and stops
 * after it. Before each test the TestBed is configured with providers bound to that back end, and
 * the client is injected from it. Replies are checked against each other or against named cards,
 * so the tests depend on the data that the back end holds.
 */
import { TestBed } from '@angular/core/testing';
import { lastValueFrom } from 'rxjs';
import { TestBackend } from '#backend/testing';
import { provideLocalBackend } from '#core/testing';
import { CardPopulater } from '../database';
import { CardSearchClient } from './card-search-client';

describe('CardSearchClient against the local back end', { timeout: 60_000 }, () => {
  let backend: TestBackend;
  let client: CardSearchClient;

  // `void` drops the assigned value, so the hook resolves to nothing. The start needs its own
  // limit, since the suite's timeout covers tests and not hooks.
  beforeAll(async () => void (backend = await TestBackend.start()), 60_000);
  afterAll(() => backend.stop());
  beforeEach(() => {
    TestBed.configureTestingModule({ providers: provideLocalBackend(backend) });
    client = TestBed.inject(CardSearchClient);
  });

  it('finds cards by a typed query, and again by id and by number', async () => {
    const options = client.parseQuery('fire ice c>=ur is:split', { unique: true, sort: ['-cmc'] });
    const { docs } = await lastValueFrom(client.getCardsPost(1, options));
    expect(docs.map(({ name }) => name)).toEqual(['Fire // Ice']);

    const { id, name, set_code = '', collector_number = '' } = docs[0]!;
    for (const request of [
      client.getCardById(id),
      client.getCard(set_code, collector_number, name),
    ]) {
      // The empty `price_motion` matches whatever fields the reply has there, but the key must be
      // present.
      expect((await lastValueFrom(request)).doc).toMatchObject({ id, price_motion: {} });
    }
  });

  it('reads every page, with all that the card database needs to keep a card', async () => {
    const select = [...CardPopulater.SELECTED_FIELDS];
    const cards = await lastValueFrom(client.getAllCards({ limit: 500, force: true, select }));
    const { docs: sets } = await lastValueFrom(client.getSets());
    const dictionary = await lastValueFrom(client.getSetDictionary(sets.map(({ code }) => code)));
    // More cards than the limit of 500 shows that reading went on past the first page.
    expect(cards.length).toBeGreaterThan(500);
    expect(cards).toHaveLength(Object.values(dictionary).flat().length);
    // Collects the fields that at least one card lacks. Any falsy value counts as lacking, so 0 or
    // an empty string fails too.
    expect(
      CardPopulater.VERIFY_FIELDS.filter((field) => cards.some((card) => !card[field])),
    ).toEqual([]);
  });

  it('filters by the values that the back end offers', async () => {
    const { doc: allowed } = await lastValueFrom(client.getAllowedValues());
    const only = (...value: string[]) =>
      ({ group: 'general', type: 'list', combinator: 'only', value }) as const;
    const options = client.parseFilters(
      { colors: only('R'), types: only('Instant'), mana_cost: only('R') },
      allowed,
    );
    const { docs } = await lastValueFrom(client.getCardsPost(1, client.parseQuery('', options)));
    expect(
      new Set(docs.map((card) => `${card.mana_cost} ${card.card_faces?.[0]?.types}`)),
    ).toContain('{R} Instant');
    // Accepts `{R}` and `{R}{R}` but not `{1}{R}`. A missing cost becomes an empty string, which
    // fails as well.
    expect(docs.filter((card) => !/^(\{R\})+$/.test(card.mana_cost ?? ''))).toEqual([]);
  });

  it('gets movers with their trends, recent cards and deck scores', async () => {
    const { doc } = await lastValueFrom(client.getMoversAndShakers({ populate: true }));
    const cards = doc?.population?.slice(0, 3) ?? [];
    const ids = cards.map(({ id }) => id);
    // Needs at least three movers, as the slice above may give fewer.
    expect(await lastValueFrom(client.getPriceTrends(ids, { limit: 3 }))).toHaveLength(3);
    expect((await lastValueFrom(client.getRecentlyAddedCards())).docs).toHaveLength(50);
    const played = await lastValueFrom(client.getAllCards({ name: '"Lightning Bolt"', limit: 1 }));
    const scores = await lastValueFrom(client.getPowerAndSynergy(played, { formats: 'modern' }));
    expect(scores.doc?.power?.explanation).not.toHaveLength(0);
    expect(await lastValueFrom(client.getSynergies())).not.toHaveProperty('failed');
  });
});
