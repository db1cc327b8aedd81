import { inject, Service } from '@angular/core';
import { shareReplay, switchMap } from 'rxjs';
import { CardsService } from '#cards/core';

/** The periods and price points on offer. They are part of the movers' record, which is large. */
@Service()
export class PriceMotionChoices {
  private readonly cards = inject(CardsService);

  /** Read once for all cards, and again only after a failure. */
  readonly options$ = this.cards.loadPriceMotion().pipe(
    switchMap((data) => this.cards.getPriceMotionOptions(data)),
    shareReplay(1),
  );
}
