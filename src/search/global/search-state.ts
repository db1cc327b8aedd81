import { computed, inject, Injectable, linkedSignal, signal } from '@angular/core';
import type { TemplateDetailComponent } from '#shell/frame';
import { ACCESS_ACTIONS, AccessService, DynamicStore } from '#core';
import type { SearchBarComponent } from '#ui';
import { type Nil, Strings } from '#util';
import { INITIAL_STATE, SEGMENTS } from './global-search-state';

/** What the segments of the global search share: its stored state, its field and its frame. */
@Injectable()
export class SearchState {
  private readonly access = inject(AccessService);

  readonly store = DynamicStore.createStore({
    name: 'tools-global-search',
    persistent: true,
    initialState: INITIAL_STATE,
  });
  readonly searchbar = signal<SearchBarComponent | undefined>(undefined);
  readonly frame = signal<TemplateDetailComponent | undefined>(undefined);

  readonly filterTerm = this.store.query.signal('filterTerm');
  readonly isTermEmpty = computed(() => !this.filterTerm().trim());
  /** The text in the field. It differs from the term only by typographic quotes, which stay. */
  readonly fieldText = linkedSignal<string, string>({
    source: this.filterTerm,
    computation: (term, previous) =>
      previous && Strings.sanitizeQuotes(previous.value) === term ? previous.value : term,
  });

  readonly segments = computed(() => {
    const canTrade = this.access.can(ACCESS_ACTIONS.trade.USE_TRADE_TOOL);
    return SEGMENTS.filter((segment) => canTrade || segment !== 'trade');
  });
  private readonly storedSegment = this.store.query.signal('segment');
  readonly segment = computed(() =>
    this.segments().includes(this.storedSegment()) ? this.storedSegment() : 'recent',
  );

  constructor() {
    this.updateFilterTerm('');
  }

  /** Answers whether there is such a segment. */
  setSegment(name: string | number | Nil): boolean {
    const segment = this.segments().find((allowed) => allowed === name);
    if (segment) this.store.update({ segment });
    return !!segment;
  }

  /** Typing leads from the recent items to the results, and clearing the field back. */
  updateFilterTerm(text: string): void {
    const isEmpty = !text.trim();
    const current = this.segment();
    const followsTerm = current === 'recent' || current === 'cards';
    const segment = followsTerm ? (isEmpty ? 'recent' : 'cards') : current;
    this.store.update({ filterTerm: Strings.sanitizeQuotes(text), segment });
    this.fieldText.set(text);
    if (segment === 'decks') this.scrollTo(isEmpty ? 0 : Number.MAX_SAFE_INTEGER);
  }

  resetSearch(focus: boolean): void {
    if (focus) void this.searchbar()?.setFocus();
    this.scrollTo(0);
    this.updateFilterTerm('');
  }

  /** Gives the cursor back to the field after a click. A keyboard user keeps their place. */
  restoreFocus(event: MouseEvent): void {
    if (event.detail) void this.searchbar()?.restoreFocus();
  }

  scrollPosition(): number {
    return this.frame()?.scrollElement()?.scrollTop ?? 0;
  }

  scrollTo(position: number): void {
    const scroller = this.frame()?.scrollElement();
    if (scroller) scroller.scrollTop = Math.min(position, scroller.scrollHeight);
  }
}
