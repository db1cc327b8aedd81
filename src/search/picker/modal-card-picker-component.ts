/*
 * Lets the user pick one or more cards from a searchable list and closes its dialog with the
 * result. Search text and sort order go into CardPickerSearch, whose state supplies the loaded
 * cards. What is chosen lives in a CardRefSelection, separate from those cards, so a selection
 * need not be in the current list. The keyboard cursor is a third piece of state, moved by the
 * shortcuts and by clicks. Whichever way the dialog closes, dismiss builds the answer from the
 * selection and hands it to the surrounding modal.
 */
import {
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  linkedSignal,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { addIcons } from 'ionicons';
import { arrowForward, checkmarkCircleOutline, swapVertical, trashOutline } from 'ionicons/icons';
import { catchError, EMPTY, take } from 'rxjs';
import {
  CardIndicatorsComponent,
  CardListItemComponent,
  CardViewerService,
  EndOfResultsComponent,
  InfiniteScrollComponent,
  type InfiniteScrollEvent,
  SetImgComponent,
  sortModeText,
} from '#cards/components';
import { type Card, CardPopulater, CardUpdater, getName, hasFinish } from '#cards/core';
import { ShortcutsComponent, signalOf } from '#platform';
import { TemplateDetailComponent } from '#shell/frame';
import {
  ChoiceComponent,
  hostElement,
  LoadingSpinnerComponent,
  mediaSignal,
  NavFiltersComponent,
  NotificationBlockComponent,
  SearchBarComponent,
  VirtualItemDirective,
  VirtualScrollComponent,
} from '#ui';
import { DomEvents, type Nil } from '#util';
import { CardDetailsLineComponent } from './card-details-line-component';
import { CARD_PICKER_PROPS } from './card-picker-props';
import { CardPickerSearch } from './card-picker-search';
import { CardRefOptionsComponent } from './card-ref-options-component';
import { CardRefSelection } from './card-ref-selection';
import { isSetSearch, pickerTitle } from './picker-rules';
import { pickerShortcuts } from './picker-shortcuts';
import { pickerRowHeight, revealRow } from './reveal-row';

/** The search bar sticks to the top of the list, so a row has to stop short of it. */
const SEARCH_BAR_HEIGHT = 56;

/** The dialog of the card picker. Open it through `CardPickerService`. */
@Component({
  selector: 'qv-modal-card-picker',
  imports: [
    CardDetailsLineComponent,
    CardIndicatorsComponent,
    CardListItemComponent,
    CardRefOptionsComponent,
    ChoiceComponent,
    EndOfResultsComponent,
    InfiniteScrollComponent,
    IonButton,
    IonIcon,
    IonSpinner,
    LoadingSpinnerComponent,
    NavFiltersComponent,
    NotificationBlockComponent,
    SearchBarComponent,
    SetImgComponent,
    ShortcutsComponent,
    TemplateDetailComponent,
    VirtualItemDirective,
    VirtualScrollComponent,
  ],
  providers: [CardPickerSearch],
  templateUrl: './modal-card-picker-component.html',
  styleUrl: './modal-card-picker-component.css',
})
export class ModalCardPickerComponent {
  protected readonly props = inject(CARD_PICKER_PROPS);
  protected readonly search = inject(CardPickerSearch);
  protected readonly viewer = inject(CardViewerService);
  private readonly host = hostElement();
  private readonly frame = viewChild.required(TemplateDetailComponent);
  /**
   * The search bar and the list are optional queries, so their users must cope with undefined.
   */
  private readonly bar = viewChild(SearchBarComponent);
  private readonly list = viewChild<ElementRef<HTMLElement>>('list');

  readonly state = new CardRefSelection();
  /** The card under the keyboard cursor. A new term or order takes the cursor away. */
  readonly active = linkedSignal<string, Card | undefined>({
    source: () => `${this.search.sortByMode()}/${this.search.term()}`,
    computation: () => undefined,
  });
  /**
   * While this is true, Enter on a card that is already selected toggles it instead of submitting.
   */
  readonly preventSubmit = signal(false);

  protected readonly title = pickerTitle(this.props);
  protected readonly setSearch = isSetSearch(this.props);
  protected readonly showFinishSelect = this.props.showFinishSelect !== false;
  /**
   * The bar is hidden only if there is a population, it is shown by default, and showSearch is not
   * set.
   */
  protected readonly showSearchBar =
    !this.props.population?.length || !this.props.populationDefault || !!this.props.showSearch;
  protected readonly narrow = mediaSignal('<md');
  protected readonly shortcuts = pickerShortcuts(this);
  protected readonly rowHeight = pickerRowHeight();
  protected readonly sortText = sortModeText;
  protected readonly hasFinish = hasFinish;
  protected readonly trackById = (_index: number, card: Card) => card.id;

  private readonly selected = signalOf(this.state.selected$);
  private readonly finish = signalOf(this.state.finishSelected$);
  /**
   * Empty until the search has a state, so cursor moves before then find no card and do nothing.
   */
  private readonly cards = computed(() => this.search.searchState()?.cards ?? []);
  protected readonly selectedCard = signalOf(this.state.selectedCard$);
  protected readonly selectedIds = computed(() => new Set(this.selected().map(({ id }) => id)));
  protected readonly pricedFinish = computed(() => (this.props.showPrices ? this.finish() : null));
  /**
   * With three cards selected this gives the first name followed by " + 2 more ...".
   */
  protected readonly selectionText = computed(() => {
    const [first, ...further] = this.selected();
    return getName(first) + (further.length ? ` + ${further.length} more ...` : '');
  });
  /**
   * A local list counts as ended only while a term filters it; a failed search counts as ended
   * with or without one.
   */
  protected readonly hasEnded = computed(() => {
    const status = this.search.status();
    return (
      status === 'ended' || status === 'failed' || (status === 'local' && this.hasSearchTerm())
    );
  });

  constructor() {
    addIcons({ arrowForward, checkmarkCircleOutline, swapVertical, trashOutline });
    // Has to run within the constructor, because it calls inject and takeUntilDestroyed, which
    // need the injection context.
    this.selectInitial();
    effect(() => {
      // The first search leaves the scroll position alone. Reading the frame untracked keeps it
      // from becoming a dependency that would run the effect again.
      if (this.search.searches() > 1) untracked(() => void this.frame().scrollToTop());
    });
  }

  filterTermChanged(text: string | Nil): void {
    this.search.term.set(text?.trim() ?? '');
  }

  hasSearchTerm(): boolean {
    return !!this.search.term();
  }

  getVersionName(card: Card | Nil): string {
    return card?.set_name ?? 'Unknown';
  }

  /**
   * Without `multiple` a newly chosen card replaces the selection. With allowDeselect set to
   * false, a selected card stays selected and only the cursor moves to it.
   */
  toggleCard(card: Card, event?: MouseEvent): void {
    DomEvents.stopPropagation(event);
    if (!this.state.isSelected(card)) this.state.select(card, { replace: !this.props.multiple });
    else if (this.props.allowDeselect !== false) this.state.remove(card);
    this.active.set(card);
    // A click made with the pointer has a detail of 1 or more, one made from the keyboard has 0,
    // and chooseActive passes no event. Focus therefore moves to the list only after a pointer
    // click.
    if (event?.detail) this.focusList();
  }

  /** What Enter does: it selects the card under the cursor, or submits if that is selected. */
  chooseActive(): void {
    const card = this.active();
    if (!card) return;
    if (this.state.isSelected(card) && !this.preventSubmit()) void this.dismiss({ submit: true });
    else this.toggleCard(card);
  }

  shiftIndex(step: 1 | -1): void {
    // Without a cursor the index is -1, so down gives 0, and up gives -2, which is raised to 0
    // below. On the last of 10 cards, down gives min(10, 9) = 9 and the cursor stays. An empty
    // list ends at index 0 with no card there, hence the check.
    const position = Math.min(this.indexOf(this.active()) + step, this.cards().length - 1);
    const card = this.cards()[Math.max(position, 0)];
    if (!card) return;
    this.active.set(card);
    this.focusList();
    this.scrollToActive();
  }

  scrollToActive(): void {
    this.reveal(this.active());
  }

  scrollToSelected(): void {
    this.reveal(this.state.getSelected(-1));
  }

  resetSearch(focus: boolean): void {
    void this.bar()?.clear(null, { focus });
    // The term is reset directly as well, so this also works when no search bar is shown.
    this.filterTermChanged('');
  }

  retry(): void {
    void this.search.loadNextPage();
  }

  async dismiss(
    options: { submit?: boolean; delete?: boolean } = {},
    event?: Event,
  ): Promise<void> {
    DomEvents.stopPropagation(event);
    const result = await this.state.getResult({
      includeFinish: this.showFinishSelect,
      includeQuantity: !!this.props.showQuantitySelect,
      extras: options.delete ? { delete: true } : {},
    });
    // The result is passed on only for a submit that deletes or has a selection. Everything else,
    // including a delete without submit, closes with an empty object.
    const isChoice = options.submit && (options.delete || this.state.hasSelection());
    await this.host.closest('ion-modal')?.dismiss(isChoice ? result : {});
  }

  /** The frame's close button closes this dialog, and not the outlet behind it. */
  protected readonly closeInstead = () => this.dismiss().then(() => false);

  protected async loadMore({ target }: InfiniteScrollEvent): Promise<void> {
    await this.search.loadNextPage();
    // Completed after the page has loaded, so the scroll event stays pending while loading is
    // under way.
    target.complete();
  }

  /** The given cards are selected at once. Their full records follow, if they are still wanted. */
  private selectInitial(): void {
    const { initialSelection, initialFinish, initialQuantity } = this.props;
    // Finish and quantity are applied even if no initial selection is given, as the early return
    // comes after them.
    if (initialFinish) this.state.updateSelectedFinish(initialFinish);
    if (initialQuantity) this.state.updateSelectedQuantity(initialQuantity);
    if (!initialSelection) return;
    // The flat call accepts a single card as well as a list of them.
    const cards = CardUpdater.update([initialSelection].flat() as Card[]);
    this.state.select(cards);
    this.active.set(cards.at(-1));

    // Only the first answer is used. If loading fails, the cards given at the start stay selected
    // as they are.
    inject(CardPopulater)
      .populate(cards.map(({ id }) => id))
      .pipe(
        take(1),
        catchError(() => EMPTY),
        takeUntilDestroyed(),
      )
      .subscribe((records) => {
        const fullOf = (card: Card) => records.find(({ id }) => id === card.id) ?? card;
        // Maps the selection as it is now, not the initial one: a card deselected meanwhile does
        // not come back, and one without a record in the answer is kept unchanged.
        this.state.select(this.selected().map(fullOf), { replace: true });
      });
  }

  private indexOf(card: Card | undefined): number {
    return this.cards().findIndex(({ id }) => id === card?.id);
  }

  /** A row that kept the focus would take Enter for itself, wherever the cursor is. */
  private focusList(): void {
    // Focusing must not scroll by itself, since revealRow decides how far the list moves.
    this.list()?.nativeElement.focus({ preventScroll: true });
  }

  private reveal(card: Card | undefined): void {
    const scroller = this.frame().scrollElement();
    const list = this.list()?.nativeElement;
    const index = this.indexOf(card);
    // Nothing scrolls if the card is not among the loaded ones. Index 0 is a valid row, so the
    // test is against zero and not for truthiness. A row whose top is 20 pixels below the
    // scroller's top lies 36 under the bar (20 - 56), so the list scrolls up by 36.
    if (scroller && list && index >= 0) revealRow(scroller, list, index, SEARCH_BAR_HEIGHT);
  }
}
