/*
 * Searches cards as the inputs change and lets the user pick from the results by pointer or
 * keyboard. The inputs are combined into one query, which runs through a short delay into the
 * paged search, and its results come back as the `cards` signal. Rows and the Enter key both pick
 * through `toggleCard`, which updates the selection and tells the page. The selection can be
 * replaced from outside by the `value` input or by a form through `writeValue`. The keyboard
 * cursor is kept apart from the selection, so moving it picks nothing.
 */
import {
  booleanAttribute,
  Component,
  computed,
  type ElementRef,
  input,
  linkedSignal,
  type OnInit,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmarkCircleOutline } from 'ionicons/icons';
import { debounceTime, Subject } from 'rxjs';
import {
  CardIndicatorsComponent,
  CardListItemComponent,
  CardNameComponent,
  type CardSearch,
  DigitalLogoComponent,
  InfiniteScrollComponent,
  type InfiniteScrollEvent,
  PagedSearch,
} from '#cards/components';
import type { Card, Finish, SearchOptions } from '#cards/core';
import { type Shortcut, ShortcutsComponent, signalOf } from '#platform';
import { pickerRowHeight, revealRow } from '#search/picker';
import {
  FormControlBase,
  LoadingSpinnerComponent,
  provideFormControl,
  RequestFailedComponent,
  VirtualItemDirective,
  VirtualScrollComponent,
} from '#ui';
import { equal, type Nil } from '#util';

/**
 * The query must stay unchanged this long before it is searched, so a burst of changes to term and
 * options costs one search.
 */
const SETTLE_MS = 50;

/**
 * Gaps are allowed, so that a page can pass slots of which some are empty. They are dropped before
 * they reach the selection.
 */
type Cards = readonly (Card | Nil)[];

/** Searched cards inside a page, to be picked and unpicked. The page decides what a pick means. */
@Component({
  selector: 'qv-card-picker-list',
  imports: [
    CardIndicatorsComponent,
    CardListItemComponent,
    CardNameComponent,
    DigitalLogoComponent,
    InfiniteScrollComponent,
    IonIcon,
    LoadingSpinnerComponent,
    RequestFailedComponent,
    ShortcutsComponent,
    VirtualItemDirective,
    VirtualScrollComponent,
  ],
  providers: [provideFormControl(CardPickerListComponent)],
  templateUrl: './card-picker-list-component.html',
  styles: `
    :host {
      display: block;
    }
    .list {
      outline: none;
      box-shadow: none;
    }
    ion-icon {
      color: var(--q-lamp-text);
      font-size: 24px;
    }
    p {
      color: var(--q-text-2);
      text-align: center;
    }
  `,
})
export class CardPickerListComponent extends FormControlBase<Cards> implements OnInit {
  readonly filterTerm = input('');
  /** Narrows the search while there is no term. */
  readonly population = input<readonly { id: string }[] | Nil>();
  /** Narrows the search to the population with a term too. */
  readonly populationOnly = input(false, { transform: booleanAttribute });
  /**
   * Spread over the defaults of the search, so a `unique` in here wins over the input of that
   * name.
   */
  readonly searchOptions = input<SearchOptions>();
  readonly unique = input(true, { transform: booleanAttribute });
  /** The picked cards, for a page without a form. */
  readonly value = input<Cards>([]);
  /** The page's scrolling element. */
  readonly content = input<HTMLElement | Nil>();
  /** What sticks to the top of `content`, and so would hide the row under the cursor. */
  readonly stickyHeader = input<HTMLElement>();
  readonly multiple = input(false, { transform: booleanAttribute });
  /** False empties the selection after every pick. */
  readonly persistentSelection = input(true, { transform: booleanAttribute });
  readonly keyboard = input(true, { transform: booleanAttribute });
  readonly showIndicators = input(false, { transform: booleanAttribute });
  readonly showLoading = input(true, { transform: booleanAttribute });
  /**
   * Also decides which cards count as the same when picking. It is then called with the index -1,
   * so the result must depend on the card alone.
   */
  readonly trackBy = input((_index: number, card: Card): unknown => card.id);
  readonly itemDisabledFn = input<(card: Card) => boolean>(() => false);

  readonly cardImageClicked = output<{ card: Card }>();
  readonly cardSelected = output<{ card: Card }>();
  readonly cardUnselected = output<{ card: Card }>();
  readonly selectionChanged = output<{ selection: Card[] }>();

  private readonly list = viewChild.required<ElementRef<HTMLElement>>('list');
  /**
   * Writable, but derived: picks change it locally, and a new `value` from the page replaces them.
   */
  private readonly selection = linkedSignal(() => this.value().filter((card) => !!card));
  /**
   * Each run builds a new object. Without `equal`, one with the same content would count as a
   * change and be searched again.
   */
  private readonly query = computed(() => this.toSearch(), { equal });

  protected readonly retries = new Subject<void>();
  /**
   * Initialisers run from top to bottom, so `query` and `retries` must stay above this field.
   */
  protected readonly search = new PagedSearch(
    toObservable(this.query).pipe(debounceTime(SETTLE_MS)),
    this.retries,
  );
  protected readonly cards = signalOf(this.search.cards$);
  protected readonly rowHeight = pickerRowHeight();
  /** The card under the keyboard cursor. */
  protected readonly active = signal<Card | undefined>(undefined);
  protected readonly shortcuts = [
    shortcut('enter', 'Select / De-select card', () => this.toggleActive()),
    shortcut('up', 'Previous card', () => this.shiftIndex(-1)),
    shortcut('down', 'Next card', () => this.shiftIndex(1)),
  ];

  constructor() {
    super();
    addIcons({ checkmarkCircleOutline });
  }

  ngOnInit(): void {
    // Inputs have no bound values yet in the constructor, so the check has to wait until here.
    if (this.multiple()) throw new Error('Multi-select not yet implemented.');
  }

  /**
   * Called by the form. It replaces the selection without emitting any output, and null empties
   * it.
   */
  writeValue(cards: Cards | Nil): void {
    this.selection.set(cards?.filter((card) => !!card) ?? []);
  }

  isSelected(card: Card): boolean {
    return this.selection().some((picked) => this.isSame(picked, card));
  }

  /**
   * The cursor moves to the card even if the pick is then refused because the list or the card is
   * disabled. `wasSelected` has to be read before the selection is set, as it chooses the output
   * to emit. Without a persistent selection the list forgets the pick at once, but
   * `selectionChanged` still carries it.
   */
  toggleCard(card: Card, event?: MouseEvent): void {
    this.active.set(card);
    // `detail` counts the clicks of a pointer and is 0 for a click made by the keyboard, which
    // therefore leaves the focus where it is.
    if (event?.detail) this.focusList();
    if (this.isDisabled() || this.itemDisabledFn()(card)) return;
    const wasSelected = this.isSelected(card);
    const others = this.selection().filter((picked) => !this.isSame(picked, card));
    const selection = wasSelected ? others : [...others, card];
    this.selection.set(this.persistentSelection() ? selection : []);
    (wasSelected ? this.cardUnselected : this.cardSelected).emit({ card });
    this.selectionChanged.emit({ selection });
    if (!this.persistentSelection()) this.reportChange([]);
  }

  /**
   * Stops at both ends: with 20 cards, a step down from index 19 stays at 19. Without a cursor the
   * index is -1, so either step lands on the first card. An empty list clears the cursor. Without
   * `content` the cursor still moves, but nothing is focused or scrolled.
   */
  shiftIndex(step: 1 | -1): void {
    const cards = this.cards();
    const index = Math.max(Math.min(this.activeIndex() + step, cards.length - 1), 0);
    const content = this.content();
    this.active.set(cards[index]);
    if (!cards[index] || !content) return;
    this.focusList();
    revealRow(content, this.list().nativeElement, index, this.stickyHeader()?.offsetHeight ?? 0);
  }

  /** Only the finishes in which a printing comes instead of "nonfoil" are worth a badge. */
  protected comesOnlyIn(card: Card, finish: Finish): boolean {
    // A card in "foil" and "etched" gets a badge for both; one in "nonfoil" and "foil" gets none.
    return !!card.finishes?.includes(finish) && !card.finishes.includes('nonfoil');
  }

  /**
   * `complete` is called even when there is no further page to load, since the scroller waits for
   * it before it can fire again.
   */
  protected async loadMore({ target }: InfiniteScrollEvent): Promise<void> {
    if (this.search.state() === 'more') await this.search.loadNextPage();
    target.complete();
  }

  /** A card that a new search has dropped from the list is out of the keyboard's reach. */
  private toggleActive(): void {
    const card = this.cards()[this.activeIndex()];
    if (card) this.toggleCard(card);
  }

  /**
   * Looked up by id on each call instead of being stored, so the cursor stays with its card when
   * new results move it. It is -1 when there is no cursor or the card has gone.
   */
  private activeIndex(): number {
    return this.cards().findIndex(({ id }) => id === this.active()?.id);
  }

  private isSame(a: Card, b: Card): boolean {
    return this.trackBy()(-1, a) === this.trackBy()(-1, b);
  }

  /** A row that kept the focus would take Enter for itself, wherever the cursor is. */
  private focusList(): void {
    // Focusing would otherwise make the browser scroll the list into view, against the scrolling
    // that `revealRow` does.
    this.list().nativeElement.focus({ preventScroll: true });
  }

  /**
   * With a population of the ids 1 and 2, a blank term searches with the id "1,2", while " elf "
   * becomes "elf" and searches without it, unless `populationOnly` is set.
   */
  private toSearch(): CardSearch {
    const term = this.filterTerm().trim();
    const isNarrowed = this.populationOnly() || !term;
    const id =
      isNarrowed &&
      this.population()
        ?.map((card) => card.id)
        .join(',');
    // The order of the spreads matters: the page's options override `unique`, and the ids of the
    // population override an `id` among those options.
    return { term, options: { unique: this.unique(), ...this.searchOptions(), ...(id && { id }) } };
  }
}

export const CardListWidgetsModule = [CardPickerListComponent] as const;

function shortcut(key: string, description: string, command: () => void): Shortcut {
  return { key, label: 'Card Picker', description, preventDefault: true, command };
}
