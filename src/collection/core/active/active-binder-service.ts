/*
 * Turns one binder into shared streams of its details, rights, UI state, entries, cards,
 * statistics and selection. The binder gives `contents$`, whose ids make `answer$` load the cards,
 * and `populated$` joins the two once they belong together; rows and statistics start from there.
 * What hangs on the binder's id alone goes through `follow`, which switches when the id changes.
 * Field initialisers run from top to bottom and call the private helpers at once, so a stream has
 * to be declared below the ones it reads.
 */
import { inject, Service } from '@angular/core';
import {
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  filter,
  first,
  map,
  type Observable,
  of,
  startWith,
  switchMap,
} from 'rxjs';
import { CardPopulater, CardValuationService } from '#cards/core';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { Arrays, Dates, derive, equal, shareDistinct } from '#util';
import { MAX_CARD_AGE } from '../population';
import type { Binder, BinderSelection } from '../records';
import { BinderAnalyzer, getBinderName, getCardCount, indexFindRef, sumQuantities } from '../rules';
import { CollectionService } from '../service';
import type { BinderUIState } from '../store';
import { BinderSource } from './binder-source';
import { EntryRows } from './entry-rows';

/** Everything that the binder view and its panels show of the active binder, worked out once. */
@Service()
export class ActiveBinderService {
  private readonly access = inject(AccessService);
  private readonly analyzer = inject(BinderAnalyzer);
  private readonly cardPopulater = inject(CardPopulater);
  private readonly collection = inject(CollectionService);
  private readonly valuation = inject(CardValuationService);
  private readonly query = this.collection.query;

  /**
   * Undefined where no `BinderSource` is provided; `id$` and `binder$` then both fall back to the
   * store's active binder.
   */
  private readonly shown$ = inject(BinderSource, { optional: true })?.binder$;
  private readonly rows = new EntryRows();

  readonly id$ = (this.shown$?.pipe(map(({ id }) => id)) ?? this.query.selectActiveId()).pipe(
    shareDistinct(),
  );
  /**
   * Passes on nothing while the store has no active binder, whereas `id$` can carry null.
   */
  readonly binder$ = (this.shown$ ?? this.query.selectActive().pipe(filter(Boolean))).pipe(
    shareDistinct(),
  );

  readonly source$ = this.select(({ source }) => source);
  readonly type$ = this.select(({ type }) => type);
  readonly name$ = this.select(getBinderName);
  readonly updated$ = this.select(({ updated }) => Dates.ensureDate(updated), equal);
  readonly featuredCard$ = this.select(({ featuredCard }) => featuredCard, equal);
  readonly featuredCardId$ = this.select(({ featuredCard }) => featuredCard?.id);

  /**
   * The right depends on the binder's owner, so it is asked for again when `sourceId` changes.
   */
  readonly canEdit$ = this.select(({ sourceId }) => sourceId).pipe(
    switchMap((userId) => this.access.can$(ACCESS_ACTIONS.collection.EDIT_BINDER, { userId })),
    shareDistinct(),
  );
  readonly canEditDetails$ = this.whenEditable(
    this.access.can$(ACCESS_ACTIONS.cards.GENERAL.EDIT_DETAILS),
  );
  readonly isInventoryEnabled$ = this.whenEditable(this.select((one) => !!one.inventoryEnabled));

  /**
   * Without an active binder there is nothing to save, so a null id gives false and the collection
   * isn't asked.
   */
  readonly dirty$ = this.follow((id) => (id ? this.collection.isDirty$(id) : of(false)));
  readonly syncState$ = this.follow((id) => this.query.getSyncState$(id));
  readonly head$ = this.selectUI(({ head }) => head);
  readonly modified$ = this.selectUI(({ modified }) => modified, equal);
  readonly editing$ = this.selectUI(({ editing }) => editing);
  /**
   * Two states count as the same when these three fields match. A change of `head` or `modified`
   * alone doesn't show here; follow `head$` or `modified$` for those.
   */
  readonly ui$ = this.selectUI(
    (ui) => ui,
    (a, b) => a.id === b.id && a.editing === b.editing && a.selectedCards === b.selectedCards,
  );

  /** Entries and the ids of their cards travel together, so that no list meets another's cards. */
  private readonly contents$ = this.binder$.pipe(
    distinctUntilChanged(
      (a, b) => a.id === b.id && a.cards === b.cards && a.featuredCard?.id === b.featuredCard?.id,
    ),
    map(({ id, cards, featuredCard }) => {
      // The featured card's id always takes the last place, even when undefined, because
      // `populatedFeaturedCard$` reads it with `at(-1)`. Entries a and b without a featured card
      // give [a, b, undefined], so b isn't mistaken for it.
      const entries = this.rows.list(cards);
      return { id, entries, wanted: [...entries.map((entry) => entry.id), featuredCard?.id] };
    }),
    shareDistinct(),
  );

  /** The entries, each with a finish among its details. */
  readonly cards$ = derive(this.contents$, ({ entries }) => entries);
  /**
   * Sorted, so that the same ids in another order compare as equal. The sort works on the new
   * array from `map` and leaves the shared entries alone.
   */
  readonly cardIds$ = derive(
    this.contents$,
    ({ entries }) => entries.map(({ id }) => id).sort(),
    equal,
  );
  readonly numEntries$ = derive(this.cards$, (entries) => entries.length);
  /**
   * The zero debounce lets a burst of synchronous changes settle, so the dictionary is built only
   * for the last of them.
   */
  readonly cardsByRefId$ = derive(this.cards$.pipe(debounceTime(0)), (entries) =>
    Arrays.toDictionary(entries, 'refId'),
  );

  /**
   * The ids are compared by value, so an edit that only changes a quantity loads nothing.
   * `startWith` is needed because `combineLatest` waits for a first value from both; each later
   * retry asks for the same ids again. The answer carries the ids it was asked for, so that
   * `populated$` can match it.
   */
  private readonly answer$ = combineLatest([
    derive(this.contents$, ({ wanted }) => wanted, equal),
    this.cardPopulater.retries$.pipe(startWith(null)),
  ]).pipe(
    switchMap(([wanted]) =>
      this.cardPopulater.populate(wanted, { maxAgeMillis: MAX_CARD_AGE }).pipe(
        map((population) => ({
          wanted,
          population,
          byId: new Map(population.map((card) => [card.id, card])),
        })),
      ),
    ),
    shareDistinct(),
  );
  /**
   * After a card is added, the new contents first meet the old answer. With [a, b] answered and
   * [a, b, c] wanted, the filter holds the pair back until the answer for all three is in. A
   * changed quantity leaves the ids equal, so the rows are joined at once with the cards already
   * there.
   */
  private readonly populated$ = combineLatest([this.contents$, this.answer$]).pipe(
    filter(([contents, answer]) => equal(contents.wanted, answer.wanted)),
    distinctUntilChanged((a, b) => a[0] === b[0] && a[1] === b[1]),
    map(([{ id, entries }, { byId }]) => ({
      id,
      entries,
      cards: this.rows.join(entries, byId),
    })),
    shareDistinct(),
  );

  readonly population$ = derive(this.answer$, ({ population }) => population);
  readonly populationById$ = derive(this.population$, (cards) => Arrays.toDictionary(cards, 'id'));
  readonly populationByOracleId$ = derive(this.population$, (cards) =>
    Arrays.toDictionary(cards, 'oracle_id'),
  );
  readonly populatedFeaturedCard$ = derive(
    this.answer$,
    ({ wanted, population }) => population.find(({ id }) => id === wanted.at(-1)),
    (a, b) => a?.id === b?.id,
  );
  readonly populatedCards$ = derive(this.populated$, ({ cards }) => cards);
  /** How many copies `populatedCards$` lacks because their cards could not be loaded. */
  readonly unloaded$ = derive(this.populated$, ({ entries, cards }) =>
    entries.length === cards.length ? 0 : sumQuantities(entries) - sumQuantities(cards),
  );
  /** One answer, which waits for the card of a printing that has only just been added. */
  readonly currentCards$ = combineLatest([this.cards$, this.populated$]).pipe(
    first(([entries, populated]) => entries === populated.entries),
    map(([, { cards }]) => cards),
  );
  /**
   * Starts at false for each new id. Comparing the ids keeps rows of the former binder, which may
   * still be the latest ones, from counting as loaded.
   */
  readonly loaded$ = this.follow((id) =>
    this.populated$.pipe(
      map((populated) => populated.id === id),
      startWith(false),
    ),
  );
  /**
   * Covers only the copies whose cards were loaded; `unloaded$` tells how many are left out.
   */
  readonly stats$ = this.populatedCards$.pipe(
    switchMap((cards) => this.valuation.getStats(cards)),
    shareDistinct(),
  );

  /** The selection, less the entries that the binder no longer holds. */
  readonly selection$ = derive(
    combineLatest([this.selectUI((ui) => ui.selectedCards), this.select(({ cards }) => cards)]),
    ([selected, cards]): BinderSelection =>
      this.analyzer.indexFilterAll(selected ?? {}, (one) => indexFindRef(cards, one).length),
    equal,
  );
  /**
   * Counts the pruned selection, so selected entries that have left the binder don't keep
   * `selected$` true.
   */
  readonly selectionTotal$ = derive(this.selection$, getCardCount);
  readonly selected$ = derive(this.selectionTotal$, (total) => total > 0);

  /** Asks again for the cards that could not be loaded, as also happens once the device is online. */
  reload(): void {
    this.cardPopulater.retry();
  }

  private select<T>(read: (binder: Binder) => T, same?: Same<T>): Observable<T> {
    return derive(this.binder$, read, same);
  }

  /**
   * A binder without a UI state, or a null id, emits nothing rather than passing undefined to
   * `read`.
   */
  private selectUI<T>(read: (ui: BinderUIState) => T, same?: Same<T>): Observable<T> {
    return derive(
      this.follow((id) => this.query.ui.selectEntity(id)).pipe(filter(Boolean)),
      read,
      same,
    );
  }

  /**
   * `switchMap` drops the former binder's stream, so its late values can't show up under the new
   * id.
   */
  private follow<T>(streamOf: (id: string | null) => Observable<T>): Observable<T> {
    return this.id$.pipe(switchMap(streamOf), shareDistinct());
  }

  /**
   * Emits once both the right to edit and the flag are known, and is true only if both are.
   */
  private whenEditable(flag$: Observable<boolean>): Observable<boolean> {
    return derive(combineLatest([this.canEdit$, flag$]), (flags) => flags.every(Boolean));
  }
}

/**
 * `NoInfer` leaves T to be inferred from `read` alone, so the comparison function has no say in
 * the stream's type.
 */
type Same<T> = NoInfer<(a: T, b: T) => boolean>;
