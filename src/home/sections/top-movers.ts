import { inject } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { combineLatest, map, of, switchMap } from 'rxjs';
import {
  type Card,
  CardPopulater,
  CardsQuery,
  CardsService,
  populateCards,
  PriceMotionService,
  type PriceMover,
} from '#cards/core';
import { type Loaded, loaded } from '#ui';
import { Sort } from '#util';

/** The movers of the view that the user chose last, highest gain first. Needs an injection context. */
export function topMovers(): Loaded<Card[]> {
  const catalogue = inject(CardsService);
  const motion = inject(PriceMotionService);
  const populater = inject(CardPopulater);
  const view$ = inject(CardsQuery).selectMotionView$;

  const withCards = (movers: PriceMover[]) =>
    populater
      .populate(
        movers.map(({ id }) => id),
        { property: 'id' },
      )
      .pipe(
        map((population) => {
          // A lookup never fails: offline it answers with the cards at hand, which may be none.
          if (!population.length) throw new Error('No card could be loaded.');
          return populateCards('id', movers, { population });
        }),
      );

  return loaded(
    rxResource({
      stream: () =>
        combineLatest([catalogue.loadPriceMotion(), view$]).pipe(
          map(([data, view]) => motion.getMotionData(data, view)),
          switchMap((movers) => (movers.length ? withCards(movers) : of([]))),
          map((movers) => Sort.desc(movers, ({ difference }) => difference)),
        ),
    }),
  );
}
