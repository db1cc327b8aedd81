/*
 * Runs the state behind a card page without rendering it. `open` starts the services on a fake
 * route, stored cards and mocked HTTP; the tests then change the route, answer requests and read
 * signals. Time is faked, so promises and delays move on through `settle`. Cards 1 and 2 are
 * printings of one card and lack the price history, which makes the page request it, while 3 is
 * another card that has it. Number 9 is not on the device.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap, type Params } from '@angular/router';
import { BehaviorSubject } from 'rxjs';
import { NamedOutletService } from '#navigation';
import { CardListCursorService } from '#cards/components';
import { type Card, CardsService } from '#cards/core';
import { buildCard, buildFace, provideStoredCards } from '#cards/core/testing';
import { CardVersionChangeService } from '#collection/core';
import { pageOf, provideTestCore, mockHttp } from '#core/testing';
import { FakeOverlays } from '#ui/testing';
import { CardDetail } from './card-detail';
import { CardSegments } from './card-segments';
import { CardStepper } from './card-stepper';
import { ContentWarning } from './picture/content-warning';
import { CardSynergies } from './synergy/card-synergies';
import { CardVersions } from './versions/card-versions';

/**
 * `queried` lies one hour before the clock set in `beforeEach`. The shared name gives printings
 * the same `oracle_id`, "oracle-fire-ice", and the second face is what lets `flip` have an effect.
 */
const printing = (number: number, fields: Partial<Card> = {}): Card =>
  buildCard({
    id: `00000000-0000-4000-8000-00000000000${number}`,
    name: 'Fire // Ice',
    collector_number: String(number),
    card_faces: [buildFace({ name: 'Fire' }), buildFace({ name: 'Ice' })],
    annotations: [{ type: 'censor', text: 'Take care.' }],
    queried: '2024-05-01T12:00:00Z',
    ...fields,
  });

const FIRST = printing(1);
const SECOND = printing(2);
/**
 * An empty `price_motion` is still truthy, so `lookUp` takes this card as complete and sends no
 * request for its history.
 */
const OTHER = printing(3, { oracle_id: 'other', price_motion: {} });
const withHistory = (card: Card) => ({ doc: { ...card, price_motion: { daily: [] } } });

/**
 * Even 0 ms lets waiting promises and due timers run. The tick afterwards runs the effects that
 * depend on them.
 */
async function settle(ms = 0): Promise<void> {
  await vi.advanceTimersByTimeAsync(ms);
  TestBed.tick();
}

/** The open requests whose URL holds the text. */
const requests = (text: string) =>
  TestBed.inject(HttpTestingController).match(({ url }) => url.includes(text));

async function open(number: number) {
  // `placeOf` lowers "TST" to "tst", the set code of the stored cards.
  const paramsOf = (number: number) => ({ setcode: 'TST', number: `${number}`, name: 'fire-ice' });
  const params = new BehaviorSubject<Params>(paramsOf(number));
  const queryParamMap = new BehaviorSubject(convertToParamMap({}));
  const snapshot = { queryParams: { format: 'modern', q: 'an old term' } };
  const overlays = new FakeOverlays();
  TestBed.configureTestingModule({
    providers: [
      provideTestCore(),
      provideStoredCards([FIRST, SECOND, OTHER]),
      overlays.provider,
      [CardDetail, CardSegments, CardStepper, CardSynergies, CardVersions, ContentWarning],
      {
        provide: ActivatedRoute,
        useValue: { params, queryParamMap, queryParams: params, snapshot },
      },
    ],
  });
  const detail = TestBed.inject(CardDetail);
  const segments = TestBed.inject(CardSegments);
  await settle();
  const goTo = (place: number | Params) => {
    params.next(typeof place === 'number' ? paramsOf(place) : place);
    return settle();
  };
  return { detail, segments, overlays, queryParamMap, goTo };
}

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2024-05-01T13:00:00Z') });
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
});

afterEach(() => {
  TestBed.resetTestingModule();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('the card of the page', () => {
  it('is shown from the device, and gets its history without losing the face', async () => {
    const { detail } = await open(1);
    // The copy with the history comes when no card is awaited any more, so `receive` only
    // refreshes the printing and leaves the side at 1, "Ice".
    detail.flip();
    mockHttp.reply(`GET /cards/${FIRST.id}`, withHistory(FIRST));
    expect(detail.current()?.price_motion).toBeDefined();
    expect([detail.status(), detail.faceName()]).toEqual(['ready', 'Ice']);
  });

  it('stays the printing that was picked last, whatever copies come late', async () => {
    const { detail } = await open(1);
    const changes: string[] = [];
    TestBed.inject(CardVersionChangeService).versionChanged$.subscribe(({ current, next }) =>
      changes.push(`${current.collector_number} > ${next.collector_number}`),
    );
    detail.setVersion(SECOND);
    detail.setVersion(OTHER);
    // Only a copy with the id of the printing shown may replace it. The answers for 1 and 2
    // therefore leave 3 in place, and the null for 3 is ignored, while the card of the URL still
    // gets its history.
    mockHttp.reply(`GET /cards/${FIRST.id}`, withHistory(FIRST));
    mockHttp.reply(`GET /cards/${SECOND.id}`, withHistory(SECOND));
    mockHttp.reply(`GET /cards/${OTHER.id}`, { doc: null });

    expect(detail.current()?.id).toBe(OTHER.id);
    expect(detail.card()).toMatchObject(withHistory(FIRST).doc);
    expect(changes).toEqual(['1 > 2', '2 > 3']);
  });

  it('gives way to the loading look only when the next one takes a while', async () => {
    const { detail, goTo } = await open(3);
    await goTo(9);
    expect(detail.current()?.id).toBe(OTHER.id);
    await settle(100);
    expect([detail.status(), detail.current()]).toEqual(['loading', undefined]);
  });

  it('is found by the id in the URL of a deck card', async () => {
    const { detail, goTo } = await open(1);
    // `cardId` alone makes the lookup go by id. The stored copy is ready before the request for
    // its history is answered.
    await goTo({ deckId: 'deck', zone: 'main', cardId: SECOND.id });
    expect([detail.status(), detail.card()?.id]).toEqual(['ready', SECOND.id]);
  });

  it('tells a failed request from a card that does not exist, and can ask again', async () => {
    const { detail } = await open(9);
    mockHttp.fail('GET /cards/tst/9/fire-ice', 0);
    // This is past the loading delay: had `clear` not cancelled that timer, the status would be
    // 'loading' again.
    await settle(200);
    expect(detail.status()).toBe('failed');

    // The error was caught inside `lookUp`, so the outer stream is still alive and can look up the
    // same place again.
    detail.retry();
    await settle();
    mockHttp.reply('GET /cards/tst/9/fire-ice', { doc: null });
    expect(detail.status()).toBe('missing');
  });
});

describe('a content warning', () => {
  it('stays away for the late copy of the card, and is back for the next card', async () => {
    const { goTo } = await open(1);
    const warning = TestBed.inject(ContentWarning);
    expect(warning.isCovered()).toBe(true);
    warning.removeBlur();
    // The copy is a new object with the same id, which must not count as another card.
    mockHttp.reply(`GET /cards/${FIRST.id}`, withHistory(FIRST));
    expect(warning.isCovered()).toBe(false);
    await goTo(2);
    expect(warning.isCovered()).toBe(true);
  });

  it('is switched off for all cards only when that is confirmed', async () => {
    const { goTo, overlays } = await open(1);
    vi.useRealTimers();
    const warning = TestBed.inject(ContentWarning);
    const answer = async (position: number) => {
      // Not awaited yet, as the alert has to be answered first. Position 0 is the button that
      // declines, and -1 the last one, which confirms.
      const asked = warning.removeBlurPermanently(true);
      const alert = await overlays.top('alert');
      await alert.press(alert.labels.at(position)!);
      await asked;
    };
    await answer(0);
    expect(warning.isCovered()).toBe(true);
    await answer(-1);
    // `goTo` calls `settle`, which can only advance fake timers.
    vi.useFakeTimers();
    await goTo(2);
    expect(warning.isCovered()).toBe(false);
    warning.blurTemporarily();
    expect(warning.isCovered()).toBe(true);
  });
});

describe('in a list', () => {
  // `index` counts from 0 and the cards from 1, so `openInList(1)` opens card 2, the middle entry.
  async function openInList(index: number) {
    const cards = [FIRST, SECOND, OTHER];
    const page = await open(index + 1);
    const list = TestBed.inject(CardListCursorService).createListManager('results');
    list.update({ cards, prop: 'id' });
    await list.select(cards[index]);
    return page;
  }

  it('ten presses make two steps, which keep the segment and the format', async () => {
    const { segments } = await openInList(1);
    const navigate = vi.spyOn(TestBed.inject(NamedOutletService), 'navigate');
    // With this mock no step changes the route, so the page stays on card 2 while the presses come
    // in.
    navigate.mockResolvedValue(true);
    segments.setSegment('rulings');
    const stepper = TestBed.inject(CardStepper);
    for (let press = 0; press < 10; press++) stepper.listNext();
    await settle(1000);

    expect(navigate).toHaveBeenCalledTimes(2);
    // `format` is taken over from the route's snapshot, while its `q` is left behind.
    expect(navigate).toHaveBeenCalledWith(['cards', 'details', 'tst', '3', 'Fire // Ice'], {
      queryParams: { s: 'results', i: 2, id: OTHER.id, segment: 'rulings', format: 'modern' },
    });
  });

  it('"details" is offered for the selected entry while its content is lent', async () => {
    const { segments, queryParamMap, goTo } = await openInList(0);
    queryParamMap.next(convertToParamMap({ segment: ' Details' }));
    expect(segments.segment()).toBe('general');
    segments.contentDetailsAttached.set(true);
    queryParamMap.next(convertToParamMap({ segment: 'rules' }));
    expect(segments.segment()).toBe('details');
    // The test leaves the content attached, so it is the move to another card that withdraws the
    // segment.
    await goTo(3);
    expect(segments.offered()).not.toContain('details');
  });
});

describe('the versions', () => {
  it('are fetched when first opened, and keep their pages when a later one fails', async () => {
    const { segments } = await open(3);
    const versions = TestBed.inject(CardVersions);
    await settle(1000);
    // `match` also takes what it finds off the open requests, so later calls see only new ones.
    expect(requests('page=1')).toEqual([]);

    segments.setSegment('versions');
    await settle();
    requests('page=1')[0]!.flush(pageOf([FIRST], { nextPage: 2 }));
    // Not awaited, since the request is answered only below. Meanwhile page 1 stays visible and
    // 'ready'.
    void versions.loadNextPage();
    expect(versions.list().status).toBe('ready');
    requests('page=2')[0]!.error(new ProgressEvent('error'));
    expect(versions.list()).toEqual({ visible: [FIRST], hasNextPage: true, status: 'failed' });

    void versions.loadNextPage();
    requests('page=2')[0]!.flush(pageOf([SECOND]));
    // The comma sets the segment first and makes `await` wait for `settle`. Coming back must keep
    // both pages.
    for (const segment of ['general', 'versions']) await (segments.setSegment(segment), settle());
    expect(versions.list()).toMatchObject({ visible: [FIRST, SECOND], hasNextPage: false });
  });

  it('are filtered by the name of the set and by the games mode', async () => {
    const { segments } = await open(3);
    // The bare word becomes a condition on the set's name, in lower case, and `r:` one on the
    // rarity.
    TestBed.inject(CardVersions).filter.set(' Alpha r:rare');
    TestBed.inject(CardsService).updateGamesMode('paper');
    segments.setSegment('versions');
    await settle();
    const conditions: string[] = requests('page=1')[0]!.request.body.q;
    // Leading signs are stripped and the rest is sorted, so neither prefixes nor order matter.
    expect(conditions.map((condition) => condition.replace(/^\W+/, '')).sort()).toEqual([
      'games=paper',
      'oracle_id=other',
      'rarity=rare',
      'set_name=alpha',
    ]);
  });
});

it('synergies are asked for at each opening until there are some, and a failure says so', async () => {
  const { segments } = await open(3);
  const { synergies } = TestBed.inject(CardSynergies);
  // Goes by way of 'general' so that 'synergy' is entered anew, and returns the requests that this
  // caused.
  const reopen = async () => {
    for (const segment of ['general', 'synergy']) await (segments.setSegment(segment), settle());
    return requests('/other/synergy');
  };
  await settle();
  expect(requests('synergy')).toEqual([]);

  (await reopen())[0]!.error(new ProgressEvent('error'));
  expect(synergies().status).toBe('failed');
  // An empty page is a valid answer, yet the next opening asks again.
  (await reopen())[0]!.flush(pageOf([]));
  expect(synergies().status).toBe('ready');
  // Score 2 is positive and -1 negative, while 0 and a missing score land in neither list. Now
  // that there are some, reopening sends nothing.
  (await reopen())[0]!.flush(pageOf([{ score: 2 }, { score: 0 }, { score: -1 }, {}]));
  expect(await reopen()).toEqual([]);
  expect(synergies()).toMatchObject({ positive: [{ score: 2 }], negative: [{ score: -1 }] });
});
