import { inject, Service } from '@angular/core';
import { map, type Observable, of, take } from 'rxjs';
import {
  type Card,
  type CardLike,
  type CardPopulateOptions,
  CardPopulater,
  CardSearchClient,
} from '#cards/core';
import { Arrays, type Nil, Objects } from '#util';
import { type DeckLike, type PopulatedDeckCard, zoneOf } from '../records';
import { type CombinedZonesOptions, getCombinedZones, type Zoned } from '../rules';
import { joinCards, type Populated, printingsOf, toCardTable } from './populate-zones';

export interface PopulationOption {
  /** Cards that the caller holds already. */
  population?: readonly Card[] | Nil;
}

export interface DeckPopulateOptions extends PopulationOption {
  /** Whether to fetch cards that aren't at hand. By default only where no population is given. */
  loadMissing?: boolean;
  /** Older cards are served, and then served again refreshed. */
  maxAgeMillis?: number;
}

export interface PopulateZonesOptions extends Pick<CardPopulateOptions, 'property'> {
  population$?: Observable<readonly Card[] | Nil>;
}

const ARENA_ZONES = ['main', 'sb', 'command'] as const;

/** Joins the entries of decks with their card records. An entry whose card isn't found is left out. */
@Service()
export class DeckPopulater {
  private readonly cards = inject(CardPopulater);
  private readonly search = inject(CardSearchClient);

  /** Delivers a second time where stale cards were refreshed. */
  populateDecks<D extends DeckLike>(
    decks: readonly (D | Nil)[] | Nil,
    options: DeckPopulateOptions = {},
  ): Observable<Populated<D>[]> {
    const present = (decks ?? []).filter((deck) => deck != null);
    return this.findCards(printingsOf(present), options).pipe(
      map((cards) => joinAll(present, cards)),
    );
  }

  populateDeck<D extends DeckLike>(
    deck: D,
    options?: DeckPopulateOptions,
  ): Observable<Populated<D>>;
  populateDeck<D extends DeckLike>(
    deck: D | Nil,
    options?: DeckPopulateOptions,
  ): Observable<Populated<D> | null>;
  populateDeck(deck: DeckLike | Nil, options?: DeckPopulateOptions) {
    return this.populateDecks([deck], options).pipe(map(([populated]) => populated ?? null));
  }

  /** Populates decks synchronously, without any lookup, from the given cards that have faces. */
  populateDecksStatic<D extends DeckLike>(
    decks: readonly (D | Nil)[] | Nil,
    options?: PopulationOption,
  ): Populated<D>[] {
    const present = (decks ?? []).filter((deck) => deck != null);
    return joinAll(
      present,
      options?.population?.filter((card) => card?.card_faces),
    );
  }

  populateDeckStatic<D extends DeckLike>(deck: D, options?: PopulationOption): Populated<D>;
  populateDeckStatic<D extends DeckLike>(
    deck: D | Nil,
    options?: PopulationOption,
  ): Populated<D> | undefined;
  populateDeckStatic(deck: DeckLike | Nil, options?: PopulationOption) {
    return this.populateDecksStatic([deck], options)[0];
  }

  populateZones<D extends DeckLike>(deck: D, options?: PopulationOption): Populated<D> {
    return joinCards(deck, toCardTable(options?.population));
  }

  /** Delivers once. The deck's icon is kept only if its card is among those of the zones. */
  populateZones$<D extends DeckLike>(
    deck: D,
    { property = 'id', population$ }: PopulateZonesOptions = {},
  ): Observable<Populated<D>> {
    const identifiers = () =>
      Arrays.uniqueValues(getCombinedZones(deck).map((entry: CardLike) => entry[property])).sort();
    const cards$: Observable<readonly Card[] | Nil> =
      population$ ?? this.cards.populate(identifiers(), { property });
    return cards$.pipe(
      take(1),
      map((population) => this.populateZones(deck, { population })),
    );
  }

  /** The deck's populated entries in one list. */
  getPopulation$(
    deck: DeckLike | Nil,
    options?: CombinedZonesOptions<PopulatedDeckCard>,
  ): Observable<Zoned<PopulatedDeckCard>[]> {
    return this.populateDeck(deck).pipe(map((populated) => getCombinedZones(populated, options)));
  }

  /** Decks of Arena name their cards by `arena_id`. Unknown ones stay as they are. */
  populateArenaDecks<D extends DeckLike>(decks: readonly D[] | Nil): Observable<D[]> {
    const arenaIds = Arrays.uniqueValues(
      (decks ?? [])
        .flatMap((deck): (CardLike | Nil)[] => [deck.featuredCard, ...arenaEntriesOf(deck)])
        .flatMap((reference) => reference?.arena_id || []),
    );
    if (!decks || !arenaIds.length) return of([]);

    return this.search.getAllCards({ arena_id: arenaIds.join(','), limit: arenaIds.length }).pipe(
      map((cards) => {
        const byArenaId = new Map(cards.map((card) => [String(card.arena_id), card]));
        const cardOf = (reference: CardLike | Nil) =>
          reference?.arena_id ? byArenaId.get(String(reference.arena_id)) : undefined;
        return Objects.clone(decks).map((deck) => {
          for (const entry of arenaEntriesOf(deck)) Object.assign(entry, cardOf(entry));
          const featuredCard = cardOf(deck.featuredCard);
          return featuredCard ? { ...deck, featuredCard } : deck;
        });
      }),
    );
  }

  private findCards(
    ids: readonly string[],
    { population, loadMissing, maxAgeMillis }: DeckPopulateOptions,
  ): Observable<readonly Card[]> {
    if (!population)
      return this.cards.populate(ids, { localOnly: loadMissing === false, maxAgeMillis });
    const held = new Set(population.map((card) => card?.id));
    const lacking = ids.filter((id) => !held.has(id));
    if (!lacking.length || !loadMissing) return of(population);
    return this.cards
      .populate(lacking, { maxAgeMillis })
      .pipe(map((found) => [...found, ...population]));
  }
}

function joinAll<D extends DeckLike>(
  decks: readonly D[],
  population: readonly Card[] | Nil,
): Populated<D>[] {
  const cards = toCardTable(population);
  return decks.map((deck) => joinCards(deck, cards));
}

function arenaEntriesOf(deck: DeckLike): CardLike[] {
  return ARENA_ZONES.flatMap((zone) => zoneOf(deck, zone));
}
