/*
 * Renders the list with made-up cards and checks the texts shown and the taps reported.
 */
import { TestBed } from '@angular/core/testing';
import { buildCard } from '#cards/core/testing';
import { provideTestCore } from '#core/testing';
import { render } from '#ui/testing';
import { WinningCardsListComponent } from './winning-cards-list-component';

/**
 * The figures are chosen to need rounding: 3.96 becomes "4.0", 2.25 becomes "2.3", and 42.46
 * becomes "42.5%".
 */
const CARDS = [3.96, 2.25, 1].map((quantity, at) => ({
  ...buildCard({ oracle_id: `${at}`, quantity }),
  percent: 42.46,
}));

describe('WinningCardsListComponent', () => {
  beforeEach(() => TestBed.configureTestingModule({ providers: [provideTestCore()] }));

  it('rounds its figures, keeps its limit, and says so only when the cards are made up', () => {
    // The limit is given as a string, as an attribute would be, so its conversion is tested too.
    // It cuts off the third card.
    const list = render(WinningCardsListComponent, {
      cards: CARDS,
      limit: '2',
      header: false,
      prices: false,
    });
    // The notice's selector is part of the query, so its absence from the result shows that real
    // cards carry none.
    expect(list.texts('.share, .copies, qv-sample-notice')).toEqual([
      '42.5%',
      '4.0',
      '42.5%',
      '2.3',
    ]);
    list.set({ cards: [{ ...CARDS[0], sample: true }] });
    expect(list.texts('qv-sample-notice')).toEqual(['Sample data: these results are made up.']);
  });

  it('counts a double tap once', () => {
    const list = render(WinningCardsListComponent, { prices: false });
    const clicked = vi.fn();
    // Subscribed before the cards are set, as rows can be tapped only while there is a listener.
    list.host.cardClicked.subscribe(clicked);
    list.set({ cards: CARDS });
    list.find('button').click();
    // Falls well within the 300 ms pause after the first click and is therefore dropped.
    list.find('button').click();
    expect(clicked).toHaveBeenCalledOnce();
  });
});
