import { inject, Service } from '@angular/core';
import { combineLatest, map, startWith, switchMap } from 'rxjs';
import { indexify, CardPopulater, CurrencyService, listify, PriceService } from '#cards/core';
import { CollectionService } from '#collection/core';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { Arrays, derive, equal, shareDistinct, Time } from '#util';
import { countUnpriced, getTradeValue } from './trade-rules';
import { TradeService } from './trade-service';

/** The active trade as the screen shows it: its binders, their cards, and the value of each side. */
@Service()
export class ActiveTradeService {
  private readonly query = inject(TradeService).query;
  private readonly binders = inject(CollectionService).query;
  private readonly populater = inject(CardPopulater);

  readonly canTrade$ = inject(AccessService).can$(ACCESS_ACTIONS.trade.USE_TRADE_TOOL);
  readonly id$ = this.query.selectActiveId().pipe(shareDistinct());
  readonly trade$ = this.query.selectActive().pipe(shareDistinct(equal));
  readonly participants$ = derive(this.trade$, (trade) => trade?.participants ?? []);

  readonly binders$ = this.participants$.pipe(
    switchMap((sides) => this.binders.selectMany(sides.map(({ targetId }) => targetId))),
    shareDistinct(),
  );
  readonly bindersById$ = derive(this.binders$, (binders) => Arrays.toDictionary(binders, 'id'));
  /** Both sides of a trade made by one user share one list. */
  readonly bindersByParticipantId$ = derive(
    combineLatest([this.participants$, this.binders$]),
    ([sides, binders]) =>
      Arrays.toDictionaryTable(
        binders,
        ({ id }) => sides.find(({ targetId }) => targetId === id)?.sourceId ?? null,
      ),
  );

  readonly cards$ = derive(this.binders$, (all) => all.flatMap(({ cards }) => listify(cards)));
  /** The latest additions come first. */
  readonly cardsByBinderId$ = derive(this.binders$, (binders) =>
    Object.fromEntries(binders.map(({ id, cards }) => [id, listify(cards).reverse()])),
  );
  // Not distinct: every edit gives records that were missing another chance.
  readonly cardIds$ = derive(this.cards$, (cards) =>
    [...new Set(cards.map(({ id }) => id))].sort(),
  );
  readonly hasEntries$ = derive(this.cardIds$, (ids) => ids.length > 0);

  readonly population$ = this.cardIds$.pipe(
    switchMap((ids) => this.populater.populate(ids, { maxAgeMillis: Time.HOUR })),
    shareDistinct(),
  );
  readonly populationById$ = derive(this.population$, (cards) => Arrays.toDictionary(cards, 'id'));
  readonly populationByOracleId$ = derive(this.population$, (cards) =>
    Object.fromEntries(cards.map((card) => [card.oracle_id, card])),
  );

  /** An entry whose card record is missing is left out, and so adds nothing to its side. */
  readonly populatedBinders$ = derive(
    combineLatest([this.binders$, this.populationById$]),
    ([binders, records]) =>
      binders.map((binder) => {
        const entries = listify(binder.cards).flatMap((entry) => {
          const card = records[entry.id];
          return card ? { ...card, ...entry } : [];
        });
        return { ...binder, cards: indexify(entries) };
      }),
  );
  readonly populatedBindersById$ = derive(this.populatedBinders$, (binders) =>
    Arrays.toDictionary(binders, 'id'),
  );

  private readonly priceConfig$ = inject(PriceService).priceConfig$;
  /** In US dollars, by binder id. */
  readonly totalValuesById$ = derive(
    combineLatest([
      this.populatedBinders$,
      this.priceConfig$,
      inject(CurrencyService).getConfig$(),
    ]),
    ([binders, config, rates]): Partial<Record<string, number>> =>
      Object.fromEntries(
        binders.map(({ id, cards }) => [id, getTradeValue(listify(cards), { config, rates })]),
      ),
  );
  /** How many cards a total leaves out for want of a price, by binder id. */
  readonly unpricedById$ = derive(
    combineLatest([this.populatedBinders$, this.priceConfig$]),
    ([binders, config]): Partial<Record<string, number>> =>
      Object.fromEntries(
        binders.map(({ id, cards }) => [id, countUnpriced(listify(cards), { config })]),
      ),
  );

  readonly loaded$ = this.participants$.pipe(
    switchMap((sides) =>
      this.populatedBinders$.pipe(
        map((binders) => binders.every(({ id }) => sides.some(({ targetId }) => targetId === id))),
        startWith(false),
      ),
    ),
    shareDistinct(),
  );
}
