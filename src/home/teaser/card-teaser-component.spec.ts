/*
 * Renders the teaser with and without cards to check how many tiles appear, then taps one tile and
 * checks what the output reports.
 */
import { TestBed } from '@angular/core/testing';
import { buildCard } from '#cards/core/testing';
import { provideTestCore } from '#core/testing';
import { render } from '#ui/testing';
import { CardTeaserComponent } from './card-teaser-component';

const CARDS = Array.from({ length: 12 }, (_, at) => buildCard({ id: `${at}` }));

describe('CardTeaserComponent', () => {
  beforeEach(() => TestBed.configureTestingModule({ providers: [provideTestCore()] }));

  it('keeps its limit, and reports a tapped card once', () => {
    const teaser = render(CardTeaserComponent);
    const count = (inputs: Record<string, unknown>) => {
      teaser.set(inputs);
      return teaser.all('.card-instance').length;
    };
    // Inputs carry over from one entry to the next, so the 12 cards are still set when only the
    // limit changes. "many" is no number and falls back to 7.
    const counts = [{}, { cards: CARDS }, { limit: '3' }, { limit: 'many' }].map(count);
    expect(counts).toEqual([0, 7, 3, 7]);

    const clicked = vi.fn();
    teaser.host.cardClicked.subscribe(clicked);
    teaser.find('.card-instance--4 .tile').click();
    expect(clicked.mock.calls).toEqual([[CARDS[4]]]);
  });
});
