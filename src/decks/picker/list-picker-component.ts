/*
 * Draws the picker for any kind of list and turns clicks and keys into calls on the ListPicker it
 * is given. That object owns the lists, the selection and the rules, and its state holds the
 * card's printing, zone, quantity and finish. This component adds what concerns the view, such as
 * scrolling, shortcuts and the dialog for printings. A submit asks the picker for its result and
 * emits it through closed.
 */
import { AsyncPipe } from '@angular/common';
import {
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  output,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { arrowForward, chevronDownOutline, close, swapVertical } from 'ionicons/icons';
import {
  CardImgComponent,
  CardIndicatorsComponent,
  CardListItemComponent,
  SetImgComponent,
  sortModeText,
} from '#cards/components';
import { ListThumbnailComponent } from '#decks/components';
import { type Shortcut, ShortcutsComponent } from '#platform';
import {
  CardPickerService,
  CardRefMergeDescComponent,
  CardRefOptionsComponent,
} from '#search/picker';
import {
  ChoiceComponent,
  DelayPipe,
  LoadingSpinnerComponent,
  mediaSignal,
  NotificationBlockComponent,
  ScrollHintComponent,
  SearchBarComponent,
  TitleCasePipe,
  VirtualItemDirective,
  VirtualScrollComponent,
} from '#ui';
import { Strings } from '#util';
import { type ListPicker, pickerRowHeight } from './list-picker';
import type { ListPickerResult, PickableList } from './list-picker-options';
import { ListPickerRowComponent } from './list-picker-row-component';

const MIN_LISTS_TO_SEARCH = 10;
/**
 * One shared array, so that the zones signal keeps the same value and does not notify its readers
 * when it falls back again.
 */
const MAIN_ONLY = ['main'];

/** The screen of the deck picker and of the binder picker. */
@Component({
  selector: 'qv-list-picker',
  imports: [
    AsyncPipe,
    CardImgComponent,
    CardIndicatorsComponent,
    CardListItemComponent,
    CardRefMergeDescComponent,
    CardRefOptionsComponent,
    ChoiceComponent,
    DelayPipe,
    IonButton,
    IonButtons,
    IonFooter,
    IonHeader,
    IonIcon,
    IonTitle,
    IonToolbar,
    ListPickerRowComponent,
    ListThumbnailComponent,
    LoadingSpinnerComponent,
    NotificationBlockComponent,
    ScrollHintComponent,
    SearchBarComponent,
    SetImgComponent,
    ShortcutsComponent,
    VirtualItemDirective,
    VirtualScrollComponent,
  ],
  templateUrl: './list-picker-component.html',
  styleUrl: './list-picker-component.css',
})
export class ListPickerComponent<List extends PickableList> {
  readonly picker = input.required<ListPicker<List>>();
  /** The result after a submit, and an empty record after the close button. */
  readonly closed = output<Partial<ListPickerResult<List>>>();

  private readonly cardPicker = inject(CardPickerService);
  private readonly scroller = viewChild.required<ElementRef<HTMLElement>>('scroller');

  protected readonly rowHeight = pickerRowHeight();
  protected readonly isWide = mediaSignal('>sm');
  protected readonly sortText = sortModeText;
  protected readonly kindText = (kind: string) => new TitleCasePipe().transform(kind);
  protected readonly trackById = (_index: number, { id }: List) => id;
  /**
   * A plain field is enough for the enter key, as the command reads it when the key is pressed.
   * Only that command checks it; submit itself does not.
   */
  protected preventSubmit = false;

  /**
   * Counts the whole population and not the visible lists, so filtering cannot remove the search
   * bar. With 9 lists there is none, with 10 there is, unless the option is explicitly false.
   */
  protected readonly isSearchable = computed(() => {
    const { options, population } = this.picker();
    return options.showSearchBar !== false && population().length >= MIN_LISTS_TO_SEARCH;
  });
  /**
   * Falls back to main when no list is selected, when the rules know no zones, or when they give
   * none for this list.
   */
  protected readonly zones = computed(() => {
    const { rules, selected } = this.picker();
    const list = selected();
    return (list && rules.zonesOf?.(list)) ?? MAIN_ONLY;
  });

  protected readonly shortcuts = computed((): Shortcut[] => {
    const { state, rules } = this.picker();
    // The label is built from the noun, so "deck" gives "Deck Picker". The default action is
    // prevented because arrow keys would otherwise scroll or move the text cursor.
    const key = (key: string, description: string, command: () => unknown): Shortcut => ({
      key,
      description,
      command,
      label: `${Strings.capitalizeFirst(rules.noun)} Picker`,
      preventDefault: true,
    });
    const zoneKeys = [
      key('cmd + left', 'Previous zone', () => state.adjustPrevZone()),
      key('cmd + right', 'Next zone', () => state.adjustNextZone()),
    ];
    // Zone keys are offered only where the rules define zones. An increase goes through the
    // picker, while a decrease goes straight to the state.
    return [
      key('enter', `Select ${rules.noun} / Continue`, () => this.preventSubmit || this.submit()),
      key('up', `Previous ${rules.noun}`, () => this.shiftIndex(-1)),
      key('down', `Next ${rules.noun}`, () => this.shiftIndex(1)),
      key('left', 'Decrease quantity', () => state.adjustQuantitySelected(-1)),
      key('right', 'Increase quantity', () => this.picker().raiseQuantity()),
      ...(rules.zonesOf ? zoneKeys : []),
      key(']', 'Next finish', () => state.adjustNextFinish()),
      key('[', 'Previous finish', () => state.adjustPrevFinish()),
    ];
  });

  constructor() {
    addIcons({ arrowForward, chevronDownOutline, close, swapVertical });
  }

  /**
   * Without a result nothing is emitted, so the screen stays open.
   */
  protected async submit(): Promise<void> {
    const result = await this.picker().getResult();
    if (result) this.closed.emit(result);
  }

  /**
   * Compares with undefined because 0 is a valid position, the top of the list.
   */
  protected scrollTo(top: number | undefined): void {
    if (top !== undefined) this.scroller().nativeElement.scrollTo({ top });
  }

  /**
   * Lets the user change the printing, finish and quantity of the card to be added. The dialog
   * starts from the current values, and its outcome goes back into the same state.
   */
  protected async updateSelectedVersion(): Promise<void> {
    const { state, options, card } = this.picker();
    if (options.showVersionSelectDisabled) return;
    const result = await this.cardPicker.chooseCardVersion(card()?.oracle_id, {
      showIndicators: true,
      showPrices: true,
      showFinishSelect: true,
      initialSelection: state.selected$.value,
      initialFinish: state.finishSelected$.value,
      initialQuantity: state.quantitySelected$.value,
    });
    state.updateFromResult(result);
  }

  /**
   * Scrolls only if the selection moved. At either end the picker returns false and the view stays
   * put. The position is read after the step, so it belongs to the newly selected list.
   */
  private shiftIndex(step: 1 | -1): void {
    if (this.picker().shiftIndex(step)) this.scrollTo(this.picker().selectedPosition);
  }
}
