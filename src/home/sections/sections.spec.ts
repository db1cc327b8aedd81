/*
 * Tests the top movers and the winning cards against replaced services, with no request sent. Each
 * test puts its spies on the services of a fresh TestBed before it creates the resource or
 * component, because loading starts from there and would otherwise reach the real methods.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { of, throwError } from 'rxjs';
import { type Card, CardPopulater, CardsService, type PriceMotionData } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import { provideTestCore } from '#core/testing';
import { MetagameService } from '#metagame/core';
import { render } from '#ui/testing';
import { topMovers } from './top-movers';
import { WinningCardsComponent } from './winning-cards-component';

/**
 * Answers each lookup with these same cards, whatever ids are asked for, and returns the spy so
 * that a test can read the calls.
 */
function knowCards(cards: Card[]) {
  return vi.spyOn(TestBed.inject(CardPopulater), 'populate').mockReturnValue(of(cards));
}

describe('the sections', () => {
  beforeEach(() =>
    TestBed.configureTestingModule({ providers: [provideTestCore(), provideRouter([])] }),
  );

  it('orders the movers by gain, and leaves out those without a card', async () => {
    // "unknown" has the second highest number by size but the highest gain, 8, so it would come
    // first if movers without a card were kept.
    const market = Object.entries({ a: -9, b: 2, unknown: 8, c: 5 }).map(([id, difference]) => ({
      id,
      difference,
    }));
    // Only this branch of the data is filled, and the test picks no view, so it relies on the view
    // that the state starts with.
    const data = { categories: { interests: { daily: { difference: { market } } } } };
    vi.spyOn(TestBed.inject(CardsService), 'loadPriceMotion').mockReturnValue(
      of(data as unknown as PriceMotionData),
    );
    knowCards(['a', 'b', 'c'].map((id) => buildCard({ id })));
    const movers = TestBed.runInInjectionContext(topMovers);
    // The resource loads asynchronously and has no value at first, so the check is repeated until
    // the order 5, 2, -9 appears.
    await vi.waitFor(() => expect(movers.value()?.map(({ id }) => id)).toEqual(['c', 'b', 'a']));
  });

  it('tries the winning cards again after a failure, and shows five that are not basic', async () => {
    // Every third card from 0 on is basic, written in capitals to show that case is ignored.
    // Without 0, 3 and 6 the first five are 1, 2, 4, 5 and 7.
    const cards = Array.from({ length: 25 }, (_, at) =>
      buildCard({
        oracle_id: `${at}`,
        name: `Card ${at}`,
        card_faces: [{ supertypes: at % 3 ? ['Legendary'] : ['BASIC'] }],
      }),
    );
    const top = cards.map(({ oracle_id }) => ({ oracle_id, quantity: 4, percent: 50 }));
    const zone = { top, quads: [] };
    vi.spyOn(TestBed.inject(MetagameService), 'loadTopCards')
      .mockReturnValueOnce(throwError(() => new Error('offline')))
      .mockReturnValue(of({ standard: { main: zone, sb: zone } }));
    const populate = knowCards(cards);

    const section = render(WinningCardsComponent);
    (await vi.waitFor(() => section.find('qv-request-failed ion-button'))).click();
    await vi.waitFor(() =>
      expect(section.texts('.q-name')).toEqual([1, 2, 4, 5, 7].map((at) => `Card ${at}`)),
    );
    // Of the 25 top cards only 20 are looked up, which leaves spare ones for the basics that drop
    // out.
    expect(populate.mock.lastCall?.[0]).toHaveLength(20);
  });
});
