import { computed, inject, Injectable, Injector } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import {
  auditTime,
  combineLatest,
  debounce,
  distinctUntilChanged,
  filter,
  finalize,
  map,
  merge,
  type Observable,
  of,
  startWith,
  switchMap,
  timer,
} from 'rxjs';
import {
  CollectionIndexAnalyzer,
  type CollectionIndexResult,
  NeedsService,
} from '#collection/core';
import { RoutedDeck } from '#decks/components';
import { DynamicStore } from '#core';
import { ActiveDeckService, DecksService, getCombinedZones, PLAYED_ZONES } from '#decks/core';
import { signalOf } from '#platform';
import { SegmentManagerService, UndoToastService } from '#ui';
import { equal, shareDistinct } from '#util';
import {
  countNeeded,
  type NeededCards,
  neededCardsOf,
  type NeededLists,
  NOTHING_SELECTED,
} from './needed-cards';

export const NEEDED_SEGMENT = 'needed cards';
const SEGMENTS = ['general', 'display', 'groups', NEEDED_SEGMENT];

/** Counting waits this long, so that it stays out of the way of a burst of edits. */
const DECK_WAIT_MILLIS = 2000;
const QUIET_WHILE_SHOWN_MILLIS = 50;
const QUIET_WHILE_HIDDEN_MILLIS = 5000;

interface DecklistToolsUIState {
  segment: string;
  missingCardsSelected: NeededLists;
}

/** What the segments of the tools page share: the deck, its needed cards and their selection. */
@Injectable()
export class DeckToolsState {
  private readonly active = inject(ActiveDeckService);
  private readonly decks = inject(DecksService);
  private readonly injector = inject(Injector);
  private readonly needs = inject(NeedsService);
  private readonly undoToasts = inject(UndoToastService);
  private readonly inventory$ = inject(CollectionIndexAnalyzer).getCollectionBinders$();
  /** Lives as long as the application, so that the page opens on the segment last shown. */
  readonly segments = inject(SegmentManagerService);
  readonly routed = new RoutedDeck();
  private store?: DynamicStore<DecklistToolsUIState>;

  readonly segment = signalOf(this.segments.current$);
  readonly selection = toSignal(
    this.routed.id$.pipe(switchMap((id) => (id ? this.openStore(id) : of(NOTHING_SELECTED)))),
    { initialValue: NOTHING_SELECTED },
  );
  readonly selectedCount = computed(() => countNeeded(this.selection()));

  private readonly populated$ = this.routed
    .populated$(this.routed.deck$.pipe(auditTime(DECK_WAIT_MILLIS)))
    .pipe(shareDistinct());
  private readonly cards$ = this.populated$.pipe(
    map((deck) => this.needs.getMergedRefs(getCombinedZones(deck, { zones: PLAYED_ZONES }))),
  );
  /** The user's copies of the deck's cards: in binders, and in decks that count as inventory. */
  readonly ownedCards$ = this.withRecords(this.needs.getOwnedCards$(this.cards$));
  readonly deckInventory$ = this.withRecords(this.needs.getOwnedDeckCards$(this.cards$));

  /** Nothing until the needs of this very deck are known. */
  readonly needed = toSignal(
    this.routed.id$.pipe(switchMap((id) => this.neededOf(id).pipe(startWith(undefined)))),
  );
  /** The needed cards that the footer acts on. Without any it acts on the whole deck. */
  readonly targets = computed(() => {
    const needed = this.needed();
    if (this.segment() !== NEEDED_SEGMENT || !needed || !countNeeded(needed)) return undefined;
    return this.selectedCount() ? this.selection() : needed;
  });

  constructor() {
    this.segments.allow(SEGMENTS);
    this.segments.current$
      .pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe((segment) => this.store?.update({ segment }));
    const linked$ = inject(ActivatedRoute).paramMap.pipe(
      distinctUntilChanged((a, b) => a.get('segment') === b.get('segment')),
    );
    this.segments.manage(linked$).pipe(takeUntilDestroyed()).subscribe();
  }

  setMissingWantedSelected(selection: NeededLists): void {
    this.store?.update({ missingCardsSelected: selection });
  }

  clearMissingWanted(): void {
    const [store, before] = [this.store, this.store?.getValue()];
    this.setMissingWantedSelected(NOTHING_SELECTED);
    void this.undoToasts.displayUndo('Selection cleared', () => {
      if (!before || store !== this.store) return;
      this.setMissingWantedSelected(before.missingCardsSelected);
      this.segments.set(before.segment);
    });
  }

  /** Makes the deck the active one, and follows the selection that is remembered for it. */
  private openStore(id: string): Observable<NeededLists> {
    const isAnotherDeck = !!this.store;
    const store = (this.store = DynamicStore.createStore<DecklistToolsUIState>({
      name: `decklist-tools-ui-${id}`,
      reentrant: true,
      injector: this.injector,
      initialState: { segment: 'general', missingCardsSelected: NOTHING_SELECTED },
    }));
    this.active.activate(id);
    if (isAnotherDeck) this.segments.set(store.getValue().segment);
    return store.query.select('missingCardsSelected').pipe(finalize(() => store.destroy()));
  }

  private neededOf(id: string | undefined) {
    const deck$ = this.populated$.pipe(
      filter(Boolean),
      filter((deck) => deck.id === id),
    );
    const shown$ = this.segments.current$.pipe(
      filter((segment) => segment === NEEDED_SEGMENT),
      auditTime(QUIET_WHILE_SHOWN_MILLIS),
    );
    return combineLatest([deck$, this.inventory$]).pipe(
      map(([deck, inventory]) =>
        neededCardsOf(deck, inventory, !!deck.inventoryEnabled && this.decks.query.mayEdit(deck)),
      ),
      distinctUntilChanged<NeededCards>(equal),
      debounce(() => merge(shown$, timer(QUIET_WHILE_HIDDEN_MILLIS))),
    );
  }

  private withRecords(result$: Observable<CollectionIndexResult>) {
    return result$.pipe(
      switchMap((result) => this.needs.populateIndexResult$(result)),
      shareDistinct(),
    );
  }
}
