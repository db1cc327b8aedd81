/*
 * Checks where the picker's rows come from, how `CardPickerSearch` copes with late and failed
 * pages, and how `CardRefSelection` reports a choice. The source rules are called directly, while
 * the search runs in a `TestBed` whose card client answers from a subject. The tests therefore
 * decide when a page arrives, also after the term has moved on.
 */
import { TestBed } from '@angular/core/testing';
import { type Observable, Subject } from 'rxjs';
import { type Card, CardSearchClient, type SearchPage } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import { pageOf, provideTestCore } from '#core/testing';
import { CARD_PICKER_PROPS, type CardPickerProps } from './card-picker-props';
import { CardPickerSearch } from './card-picker-search';
import { CardRefSelection } from './card-ref-selection';
import { cardSource, isVersionSelect } from './picker-rules';

/**
 * The name doubles as the id, which is why the expected `ids` below read `Shock,Opt`.
 */
const [shock, opt] = ['Shock', 'Opt'].map((name) => buildCard({ id: name, name })) as [Card, Card];
const population = [shock, opt];
const populationSearchFn = (term: string) => (card: Card) => card.name === term;

describe('what the picker shows', () => {
  // `local` is a list shown without a request, `ids` limits the request to those cards, and an
  // empty object searches the whole catalogue. For the term "Opt", `populationOnly` without a
  // search function still asks the server, but just for `Shock,Opt`. With `populationDefault`
  // alone the same term is free to find other cards.
  it.each<[CardPickerProps, string, object]>([
    [{ populationOnly: true, populationSearchFn }, 'Opt', {}],
    [{ population, populationOnly: true }, '', { local: population }],
    [{ population, populationDefault: true }, '', { local: population }],
    [{ population }, '', { ids: 'Shock,Opt' }],
    [{ population, populationSearchFn }, 'Opt', { local: [opt] }],
    [{ population, populationOnly: true }, 'Opt', { ids: 'Shock,Opt' }],
    [{ population, populationDefault: true }, 'Opt', {}],
  ])('case %#', (props, term, source) => expect(cardSource(props, term)).toEqual(source));

  // Options without `unique` count as a search among printings once there is a term, whereas
  // `searchSet` does so even for an empty one.
  it('names rows after their sets only among printings', () => {
    expect(isVersionSelect({}, 'opt')).toBe(false);
    expect(isVersionSelect({ opts: { unique: true } }, 'opt')).toBe(false);
    expect(isVersionSelect({ opts: {} }, '')).toBe(false);
    expect(isVersionSelect({ opts: {} }, 'opt')).toBe(true);
    expect(isVersionSelect({ searchSet: true }, '')).toBe(true);
  });
});

describe('CardPickerSearch', () => {
  async function start(props: CardPickerProps) {
    TestBed.configureTestingModule({
      providers: [
        provideTestCore(),
        CardPickerSearch,
        { provide: CARD_PICKER_PROPS, useValue: props },
      ],
    });
    // One subject answers every request, so a page sent here reaches whichever requests are still
    // subscribed.
    const replies = new Subject<SearchPage>();
    const request = vi.spyOn(TestBed.inject(CardSearchClient), 'getCardsPost');
    request.mockImplementation((): Observable<SearchPage> => replies);
    const search = TestBed.inject(CardPickerSearch);
    // The first search waits for the user's preferences, so it may not have run yet when the
    // service is created.
    await vi.waitFor(() => expect(search.searches()).toBe(1));
    return { search, replies, request };
  }

  it('keeps the population when a page of an earlier search arrives', async () => {
    const { search, replies } = await start({ population, populationDefault: true });
    for (const term of ['bolt', '']) {
      search.term.set(term);
      // Runs the effect for this term. Without a tick in each round, the effect would see just the
      // last term and no request for "bolt" would be pending.
      TestBed.tick();
    }
    replies.next(pageOf([buildCard({ name: 'Bolt' })]));
    // The population went in as Shock, Opt and comes out sorted by name, the initial sort mode.
    expect(search.searchState()?.cards).toEqual([opt, shock]);
  });

  it('tells a failed page from an empty one, and asks for it again', async () => {
    const { search, replies, request } = await start({ opts: { limit: 5 } });
    replies.next({ ...pageOf([]), failed: true });
    expect(search.status()).toBe('failed');
    // Not awaited, because the page it asks for is sent by the next line.
    void search.loadNextPage();
    replies.next(pageOf([opt]));
    expect([search.status(), search.searchState()?.cards]).toEqual(['ended', [opt]]);
    // The caller's limit of 5 gives way to the page size of 100, and `unique` is filled in because
    // `opts` leaves it out.
    expect(request.mock.lastCall).toMatchObject([1, { limit: 100, unique: true }]);
  });
});

describe('CardRefSelection', () => {
  it('reports the last card, in a finish that the first one has', async () => {
    const selection = new CardRefSelection();
    // The third card has the id of the first and is dropped, so two remain and Opt is the last.
    selection.select([{ ...shock, finishes: ['foil', 'etched'] }, opt, shock]);
    // 1 - 5 is -4, which is raised to 1.
    selection.adjustQuantitySelected(-5);
    expect(await selection.getResult()).toMatchObject({
      selected: opt,
      selections: { length: 2 },
      finish: 'foil',
      quantity: 1,
    });
    // The initial `nonfoil` is not on offer, so the first step lands on `foil`, the second on
    // `etched`, and the third finds no further finish and changes nothing.
    for (let step = 0; step < 3; step++) selection.adjustNextFinish();
    expect(await selection.getResult({ includeQuantity: false })).toMatchObject({
      finish: 'etched',
      quantity: null,
    });
  });
});
