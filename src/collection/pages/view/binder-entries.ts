/*
 * Carries out taps, presses, steps and edits on single rows of the binder view. A row comes in as
 * the list rendered it and may be out of date, so the methods that change something first pass it
 * through `current` and then call the collection or the actions service. The mode decides what a
 * step means: it changes the copies held while editing and the selection while locked. Notes are
 * written through `EditMode` before an action on quantity, printing or menu reads the entry, and
 * changes of version are logged with `BinderSearch`.
 */
import { computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { addIcons } from 'ionicons';
import { createOutline, eyeOutline } from 'ionicons/icons';
import {
  detailsRoute,
  oncePerPress,
  type SearchPageController,
  spokenName,
  toResultsDisplayMode,
} from '#cards/components';
import { type CardLike, type CardListCard } from '#cards/core';
import { BinderActionsService } from '#collection/actions';
import {
  ActiveBinderService,
  type BinderSelection,
  CardVersionChangeService,
  CollectionService,
  type DetailChanges,
  getRefQuantity,
  type PopulatedBinderEntry,
  refMatches,
} from '#collection/core';
import { NamedOutletService } from '#navigation';
import { signalOf } from '#platform';
import { Announcer, mediaSignal, ScopedTimer, UndoToastService } from '#ui';
import { DomEvents } from '#util';
import { RoutedBinder } from '../routed-binder';
import type { BinderSearch } from './binder-search';
import type { EditMode } from './edit-mode';
import { withStoredEntry } from './with-stored-entry';

type Row = PopulatedBinderEntry;

const OPEN_DELAY_MS = 15;

/** What the user does with single rows of the binder view. Needs an injection context. */
export class BinderEntries {
  private readonly actions = inject(BinderActionsService);
  private readonly active = inject(ActiveBinderService);
  private readonly announcer = inject(Announcer);
  private readonly collection = inject(CollectionService);
  private readonly outlets = inject(NamedOutletService);
  private readonly routed = inject(RoutedBinder);
  private readonly undoToasts = inject(UndoToastService);
  private readonly opening = new ScopedTimer();
  private readonly isSmall = mediaSignal('<sm');
  private readonly cardsById = toSignal(this.active.populationById$);
  private readonly storedMode = signalOf(this.collection.query.selectDisplayMode$);
  private readonly query = toSignal(inject(ActivatedRoute).queryParamMap);

  readonly displayMode = computed(() => toResultsDisplayMode(this.storedMode()));
  readonly selection = toSignal(this.active.selection$, { initialValue: {} as BinderSelection });
  readonly selectionTotal = toSignal(this.active.selectionTotal$, { initialValue: 0 });
  readonly canEditDetails = toSignal(this.active.canEditDetails$, { initialValue: false });

  /** The entry under the list's cursor, as it is stored now. */
  readonly activeCard = computed(() => {
    const row = this.search.lastSelected();
    return row && this.current(row as Row);
  });
  /** The active entry while the card page was opened from this list, and so shows its card. */
  readonly openCard = computed(() =>
    this.query()?.get('s') === this.search.detailQuery.s ? this.activeCard() : undefined,
  );

  constructor(
    private readonly search: SearchPageController,
    private readonly results: BinderSearch,
    private readonly mode: EditMode,
  ) {
    addIcons({ createOutline, eyeOutline });
    inject(CardVersionChangeService)
      .versionChanged$.pipe(takeUntilDestroyed())
      .subscribe(({ current, next }) => this.changeVersion(current, next));
  }

  /** Reactive: the row with the quantity, details and printing that the binder holds now. */
  current(row: Row): Row {
    return withStoredEntry(row, this.routed.binder()?.cards, (id) => this.cardsById()?.[id]);
  }

  isActive(row: Row): boolean {
    return refMatches(this.search.lastSelected(), row);
  }

  selectedQuantity(row: Row): number {
    return getRefQuantity(this.selection(), row);
  }

  setActive(row: Row): void {
    void this.search.list.select(row);
  }

  handleCardTapped(row: Row, event?: Event): void {
    DomEvents.stopPropagation(event);
    // In a locked binder with 3 copies selected, a tap toggles this row. On a small screen it ends
    // there. On a larger one the row also becomes active, and its details open if it was active
    // before or the display mode isn't `visual`.
    const isLocked = !this.mode.editing();
    const isSelecting = isLocked && this.selectionTotal() > 0;
    // This has to be worked out before `setActive` runs, or the first tap could already count as a
    // tap on the active row and open it. While editing in the visual mode, one tap makes a row
    // active and the next one opens it.
    const opens =
      this.isActive(row) || (isLocked && !isSelecting) || this.displayMode() !== 'visual';
    if (isSelecting) this.toggleSelected(row);
    if (isSelecting && this.isSmall()) return;
    this.setActive(row);
    if (opens) this.openDetails(row);
  }

  handleCardPressed(row: Row, event: Event): void {
    DomEvents.stopPropagation(event);
    this.showCardMenu(row);
  }

  openDetails(row: CardLike, segment?: 'general' | 'details'): void {
    this.opening.start(OPEN_DELAY_MS, () => {
      void this.search.list.select(row);
      // No position: the list is sorted again after an edit, and only the `refId` stays true.
      const queryParams = { ...this.search.detailQuery, refId: row.refId, segment };
      void this.outlets.navigate(detailsRoute(row), { queryParams });
    });
  }

  toggleSelected(row: Row): void {
    const entry = this.current(row);
    // A row without copies can't be newly selected, but one that still has a selection gets
    // through, so that it can be deselected.
    if (!entry.quantity && !this.selectedQuantity(entry)) return;
    this.collection.toggleCardSelected(this.routed.id(), this.selection(), entry);
  }

  /** Changes the copies held while editing, and the copies selected while the binder is locked. */
  step(row: Row, delta: number): void {
    const entry = this.current(row);
    if (this.mode.editing()) return this.changeQuantity(entry, delta);
    const selected = this.selectedQuantity(entry);
    // The target is held between 0 and the copies in the binder, and the distance to it is what
    // gets applied. With 3 of 4 selected, a delta of 2 gives min(5, 4) = 4 and so a change of 1.
    // With 4 of 4 selected the change is 0, and nothing is announced or stored.
    const change = Math.max(0, Math.min(selected + delta, entry.quantity)) - selected;
    if (!change) return;
    this.announcer.say(`${spokenName(row)}: ${selected + change} selected`);
    const [id, selection] = [this.routed.id(), this.selection()];
    // An existing selection is moved by the difference. Without one `selected` is 0, so `change`
    // is itself the new quantity and can be set outright.
    if (selected) this.collection.updateSelectedQuantityDifference(id, selection, entry, change);
    else this.collection.setSelected(id, selection, entry, { quantity: change });
  }

  changeQuantity(row: Row, delta: number): void {
    const binder = this.routed.binder();
    // Has to come before `current` reads the entry, or the update could work with details that
    // lack the latest notes.
    this.mode.writeNotes();
    const entry = this.current(row);
    if (!binder || !this.routed.canEdit() || (!entry.quantity && delta < 0)) return;
    void this.actions.updateBinderCardQuantityDifference(binder, entry, delta, {
      selection: this.selection(),
    });
    // Read again after the update, which isn't awaited: the announcement and the test below count
    // on the binder already showing the new quantity.
    const { quantity } = this.current(row);
    this.announcer.say(`${spokenName(row)}: ${quantity}`);
    const isHeld = quantity > 0;
    // Goes on just when the step crossed between no copies and some. From 0 to 1 the row becomes
    // active and an open card page turns to its details. From 1 to 0 the page turns to the general
    // segment. From 2 to 3 nothing more happens.
    if (isHeld === entry.quantity > 0) return;
    if (isHeld) this.setActive(row);
    if (this.outlets.isRouteActive(['cards', 'details']))
      this.openDetails(entry, isHeld ? 'details' : 'general');
  }

  changeDetails(row: Row, { notes, ...others }: DetailChanges): void {
    const id = this.routed.id();
    if (!id || !this.canEditDetails()) return;
    const entry = this.current(row);
    // Notes go to `EditMode`, while the other details go straight to the collection. The test is
    // against `undefined`, so an empty text still gets through and can clear the notes.
    if (notes !== undefined) this.mode.typeNotes(entry, notes);
    if (Object.keys(others).length)
      this.collection.updateBinderCardDetails(id, entry, others, { deleteNils: true });
  }

  showCardVersionSelect(row: Row): void {
    const binder = this.routed.binder();
    this.mode.writeNotes();
    const entry = this.current(row);
    if (!binder || !entry.quantity) return;
    void this.actions.showCardVersionSelect(binder, entry, { onChangedFn: this.loggerOf(entry) });
  }

  /**
   * A tile or row listens to both `press` and `contextmenu`, and one long press can raise the two
   * of them, so the handler is wrapped to open a single menu.
   */
  private readonly showCardMenu = oncePerPress((row: Row) => {
    const binder = this.routed.binder();
    if (!binder) return;
    this.mode.writeNotes();
    const entry = this.current(row);
    this.setActive(row);
    void this.actions.showCardMenu(binder, entry, {
      selection: this.selection(),
      onChangedFn: this.loggerOf(entry),
      buttons: [
        {
          slot: 'start',
          text: 'View card',
          icon: 'eye-outline',
          handler: () => this.openDetails(entry, 'general'),
        },
        {
          slot: 'end',
          text: 'Edit details, price & condition',
          icon: 'create-outline',
          when: this.canEditDetails() && entry.quantity > 0,
          handler: () => this.openDetails(entry, 'details'),
        },
      ],
    });
  });

  /**
   * The later spreads win: the new card's fields replace those of the entry, then come the details
   * after the change, and last the old `refId`, so that the logged row keeps the identity it had.
   */
  private loggerOf(entry: Row) {
    return (changed: CardLike, card: CardLike) =>
      this.results.logVersionChange(entry, {
        ...entry,
        ...card,
        details: changed.details,
        refId: entry.refId,
      } as Row);
  }

  /** Follows a printing that was chosen on the card page. */
  private changeVersion(shown: CardListCard, printing: CardListCard): void {
    const id = this.routed.id();
    // A printing can also be chosen while another list is in use. This binder follows it just
    // while it is being edited and its own list is the active one.
    if (!id || !this.mode.editing() || !this.search.list.isActive()) return;
    this.mode.writeNotes();
    const former = this.openCard();
    // The open card must be a held entry of the same card as the one shown. Printings of a card
    // share their `oracle_id` and differ in `id`, so the next test ends the method if the entry
    // already has the chosen printing.
    if (!former?.quantity || !former.refId || former.oracle_id !== shown.oracle_id) return;
    if (former.id === printing.id) return;
    const { result: moved, undo } = this.collection.editUndoably(id, () =>
      this.collection.updateBinderCardVersion(id, former, printing),
    );
    // If the update returns no entry, there is nothing to log and no undo is offered.
    if (!moved) return;
    const next = {
      ...printing,
      refId: moved.refId,
      quantity: moved.quantity,
      details: moved.details,
    };
    this.results.logVersionChange(former, next);
    // Undoing restores the stored entry first and then logs the same change with its two ends
    // swapped.
    void this.undoToasts.displayUndo(`Version changed to: ${printing.set_name}`, () => {
      undo();
      this.results.logVersionChange(next, former);
    });
  }
}
