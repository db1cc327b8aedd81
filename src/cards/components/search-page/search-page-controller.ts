import { DestroyRef, inject } from '@angular/core';
import { outputToObservable, takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { map, merge, switchMap } from 'rxjs';
import type { CardLike } from '#cards/core';
import { type Shortcut, transaction } from '#platform';
import { FocusHelper } from '#ui';
import { CardListCursorService } from '../cursor';
import { detailsRoute } from '../viewer/viewed-card';
import { holdCardInPlace } from './hold-card-in-place';
import { SearchField, type SearchFieldOptions } from './search-field';

const SCROLL_TO_CARD_MS = 500;
/** Keeps the selected card clear of the search bar. */
const ROOM_ABOVE_CARD = 100;

export interface SearchPageOptions extends SearchFieldOptions {
  /** Names the page's list to the card detail page, in the query parameter `s`. */
  listId: string;
  /** For a list of entries, told apart by `refId`: the heading of its keys, and how one opens. */
  entries?: { label: string; open(entry: CardLike): void };
  /** The scroll offset of the card at this index of the list. */
  offsetOf(index: number): number | undefined;
}

/** A page's search together with the selected card of its list, and the keys that move it. */
export class SearchPageController extends SearchField {
  readonly list;
  readonly selected;
  readonly detailQuery;
  /** The card that was selected last, also after its details have been closed. */
  readonly lastSelected;
  readonly shortcuts: readonly Shortcut[];
  /** The user has closed the selected card, which new results must not select again. */
  private isClosed = false;

  constructor(protected override readonly options: SearchPageOptions) {
    super(options);
    this.detailQuery = { s: options.listId };
    this.list = inject(CardListCursorService)
      .createListManager(options.listId, { scrollOnIndexChanged: false })
      .subscribe();
    this.selected = toSignal(this.list.list$.pipe(map((list) => list?.cursor.item?.id)));
    this.lastSelected = toSignal(this.list.latest$.pipe(map(({ item }) => item)));
    inject(DestroyRef).onDestroy(() => this.list.unsubscribe());
    this.shortcuts = [
      this.shortcut('enter', 'View selected card details', () => this.openSelected()),
      this.shortcut('up', 'Select previous card', () => this.step(-1)),
      this.shortcut('down', 'Select next card', () => this.step(1)),
    ];

    this.clearSelectionOnClose();
    this.options.page.ready$
      .pipe(
        switchMap((frame) => holdCardInPlace(frame, () => this.offsetOfLast())),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  /** Call it whenever the page is entered: another page may have taken the keys and the cursor. */
  enter(): void {
    this.list.activate(true);
    this.retry();
  }

  /** Makes these the cards that the keys and the card detail page step through. */
  showCards(cards: readonly CardLike[]): void {
    // Not activated here: a page that was left still follows the order and the filters.
    const full = this.options.entries && true;
    this.isClosed &&= !this.list.hasSelected();
    transaction(() => {
      this.list.update({ prop: full ? 'refId' : 'id', cards }, { full });
      if (this.isClosed) this.list.update({ activeIndex: -1 }, { full: false });
    });
  }

  private offsetOfLast(): number | undefined {
    const { lastIndex = -1 } = this.list.get() ?? {};
    return lastIndex < 0 ? undefined : this.options.offsetOf(lastIndex);
  }

  private clearSelectionOnClose(): void {
    this.options.page.ready$
      .pipe(
        switchMap((frame) =>
          merge(outputToObservable(frame.detailClosed), outputToObservable(frame.modalClosed)),
        ),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        // Clearing activates the list, which a page that was left must not do.
        if (!this.list.isActive()) return;
        void this.list.clearSelected();
        this.isClosed = true;
      });
  }

  private shortcut(key: string, description: string, command: () => void): Shortcut {
    const label = this.options.entries?.label ?? 'Cards & Prices';
    return { key, label, description, preventDefault: true, command };
  }

  private openSelected(): void {
    const card = this.list.getSelected();
    if (!card) return;
    if (this.options.entries) this.options.entries.open(card);
    else void this.outlets.navigate(detailsRoute(card), { queryParams: this.detailQuery });
  }

  private step(delta: number): void {
    if (!this.list.isActive() || !this.list.canShiftIndex(delta)) return;
    // Enter is to open the selected card, not to press what was clicked last.
    const focused = FocusHelper.getFocusedElement();
    // The detail panel keeps the focus, which Escape needs.
    if (!focused?.matches('.detail__panel')) focused?.blur();
    this.list.shiftIndex(delta, { scroll: false });
    const offset = this.options.offsetOf(this.list.getSelectedIndex());
    if (offset === undefined) return;
    void this.content()?.scrollToPoint(0, Math.max(offset - ROOM_ABOVE_CARD, 0), SCROLL_TO_CARD_MS);
  }
}
