import { inject, Service } from '@angular/core';
import {
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  EMPTY,
  map,
  type Observable,
  of,
  scan,
  startWith,
  switchMap,
  timer,
} from 'rxjs';
import {
  type Card,
  CardPopulater,
  type CardPriceSortOptions,
  CardValuationService,
  getSupportedFinish,
  PriceService,
  sortColors,
} from '#cards/core';
import { Arrays, derive, equal, shareDistinct, Time } from '#util';
import { DeckPopulater, printingsOf } from '../population';
import type { Deck, PopulatedDeck, PopulatedDeckCard } from '../records';
import {
  getCombinedZones,
  getDeckAverageCMC,
  getDeckColors,
  getNonTokenCards,
  getZoneCount,
  PLAYED_ZONES,
} from '../rules';
import { ActiveDeckRecord } from './active-deck-record';
import { groupDeckCards } from './deck-groups';
import {
  getViolationsMaps,
  haveSameEntries,
  haveSameZones,
  mapZones,
  zonesOf,
} from './zone-records';

/** How long an edit is held back for the record of a card that it brought in. */
const PATIENCE_MILLIS = 250;

/** The card records that came for one state of one deck. */
interface Answer {
  deckId: string;
  asked: ReadonlySet<string>;
  population: Card[];
}

interface Joined {
  deck: Deck;
  population: Card[];
  populated: PopulatedDeck;
}

/** Everything that the editor and its panels show of the active deck, worked out once for all. */
@Service()
export class ActiveDeckService extends ActiveDeckRecord {
  private readonly cardPopulater = inject(CardPopulater);
  private readonly deckPopulater = inject(DeckPopulater);
  private readonly prices = inject(PriceService);
  private readonly valuation = inject(CardValuationService);

  private readonly answer$: Observable<Answer> = derive(
    this.deck$.pipe(distinctUntilChanged(needSameCards)),
    (deck) => ({ deckId: deck.id, ids: printingsOf([deck]).sort() }),
    equal,
  ).pipe(
    switchMap(({ deckId, ids }) =>
      this.cardPopulater.retries$.pipe(
        startWith(null),
        switchMap(() => this.cardPopulater.populate(ids, { maxAgeMillis: Time.DAY })),
        map((population) => ({ deckId, asked: new Set(ids), population })),
      ),
    ),
    shareDistinct(),
  );

  readonly population$ = derive(this.answer$, ({ population }) => population);
  readonly populationById$ = derive(this.population$, (cards) => Arrays.toDictionary(cards, 'id'));
  readonly populationByOracleId$ = derive(this.population$, (cards) =>
    Arrays.toDictionary(cards, 'oracle_id'),
  );
  readonly populatedFeaturedCard$ = derive(
    combineLatest([this.populationById$, this.featuredCardId$]),
    ([cards, id]) => cards[id ?? ''] ?? null,
    (a, b) => a?.id === b?.id,
  );

  /** The deck with its cards. For display only: entries whose card wasn't found are missing. */
  readonly populatedDeck$ = combineLatest([this.deck$, this.answer$]).pipe(
    switchMap(([deck, answer]) => whenFit(deck, answer).pipe(map(() => ({ deck, ...answer })))),
    scan(
      (last: Joined | undefined, next) => this.join(next.deck, next.population, last),
      undefined,
    ),
    map((joined) => joined!.populated),
    shareDistinct(),
  );
  readonly populatedZones$ = derive(this.populatedDeck$, zonesOf<PopulatedDeckCard>, haveSameZones);
  readonly populatedDeckCards$ = derive(this.populatedZones$, (zones) => getCombinedZones(zones));
  readonly loaded$ = this.follow((id) =>
    this.populatedDeck$.pipe(
      map((deck) => deck.id === id),
      startWith(false),
    ),
  );

  readonly colors$ = derive(
    this.populatedDeck$.pipe(distinctUntilChanged(haveSameColors)),
    (deck) => sortColors(getDeckColors(deck).map(({ code }) => code)),
    equal,
  );
  readonly zoneCounts$ = derive(
    this.populatedDeckCards$,
    (cards) => getZoneCount(getNonTokenCards(cards)),
    equal,
  );
  readonly violationsMaps$ = derive(
    combineLatest([this.violations$, this.populatedZones$]),
    ([violations, zones]) => getViolationsMaps(violations, zones),
  );

  private readonly groupPrices$ = derive(
    combineLatest([
      this.prices.getPriceFn$,
      this.prices.getPriceSummaryFn$,
      this.prices.pricePoint$,
      this.query.selectPriceSummaryRange$,
    ]),
    ([priceOf, summaryOf, point, range]): CardPriceSortOptions => ({
      getPriceFn: range === 'exact' ? priceOf : (card) => summaryOf(card, { range, point }),
      getVariationFn: (card) => getSupportedFinish(card, { finish: card.details?.finish }),
    }),
  );
  readonly populatedGroups$ = derive(
    combineLatest({
      cards: this.populatedDeckCards$,
      isCommander: this.isCommanderFormat$,
      showCommanders: this.query.selectShowCommanders$,
      mode: this.query.selectGroupByMode$,
      tagsMode: this.query.selectGroupTagsMode$,
      tags: this.cardTagsEnabled$,
      canEdit: this.canEdit$,
      prices: this.groupPrices$,
    }),
    ({ cards, isCommander, showCommanders, tags, tagsMode, ...options }) =>
      groupDeckCards(cards, {
        ...options,
        hideCommanders: isCommander && !showCommanders,
        tags: { tags, mode: tagsMode },
      }),
  );
  readonly populatedGroupsById$ = derive(this.populatedGroups$, (groups) =>
    Arrays.toDictionary(groups, 'id'),
  );

  /** The statistics of the main deck and the sideboard. */
  readonly stats$ = combineLatest([this.populatedDeckCards$, this.decks.pricing$]).pipe(
    debounceTime(0),
    switchMap(([cards, pricing]) =>
      this.valuation.getStats(
        cards.filter(({ zone }) => PLAYED_ZONES.some((played) => played === zone)),
        pricing,
      ),
    ),
    shareDistinct(),
  );
  readonly statsAverageCMC$ = derive(this.populatedZones$, getDeckAverageCMC);
  readonly statsPricePoint$ = this.decks.getPriceStatsPoint$();
  readonly statsPricePointLabel$ = this.decks.getPriceStatsPointLabel$();

  /** Asks again for the cards that could not be loaded, as also happens once the device is online. */
  retry(): void {
    this.cardPopulater.retry();
  }

  /** A zone that has not changed keeps its populated list, and whatever was derived from that. */
  private join(deck: Deck, population: Card[], last: Joined | undefined): Joined {
    const fresh = this.deckPopulater.populateDeckStatic(deck, { population });
    if (last?.population !== population) return { deck, population, populated: fresh };
    const zones = mapZones(fresh, (entries, zone) =>
      deck[zone] === last.deck[zone] ? last.populated[zone] : entries,
    );
    return { deck, population, populated: { ...fresh, ...zones } };
  }
}

function needSameCards(a: Deck, b: Deck): boolean {
  return a.id === b.id && a.featuredCard?.id === b.featuredCard?.id && haveSameEntries(a, b);
}

/** Finding the colours means reading every rules text, which one more copy doesn't call for. */
function haveSameColors(a: PopulatedDeck, b: PopulatedDeck): boolean {
  return (
    a.format === b.format &&
    haveSameEntries(a, b, (one, other) => one.card_faces === other.card_faces)
  );
}

/**
 * A deck is never shown with the cards of another. An entry whose record is on its way doesn't
 * flicker out of its own deck, but a slow connection doesn't hide later edits either.
 */
function whenFit(deck: Deck, { deckId, asked }: Answer): Observable<unknown> {
  if (deck.id !== deckId) return EMPTY;
  return printingsOf([deck]).every((id) => asked.has(id)) ? of(true) : timer(PATIENCE_MILLIS);
}
