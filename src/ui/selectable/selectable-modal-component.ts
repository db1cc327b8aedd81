/*
 * Shows the dialog of a select box and turns typing, adding and arrow keys into calls on the field
 * behind it. It keeps no selection or search of its own: the field filters the items and holds the
 * ticks, and this class reads the results. What remains here concerns the page elements:
 * scrolling, focus, and telling the infinite scroll that loading has ended.
 */
import { AsyncPipe, NgTemplateOutlet } from '@angular/common';
import { Component, effect, Input, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInfiniteScroll } from '@ionic/angular/ion-infinite-scroll';
import { IonInfiniteScrollContent } from '@ionic/angular/ion-infinite-scroll-content';
import { IonItemDivider } from '@ionic/angular/ion-item-divider';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { arrowBack, close } from 'ionicons/icons';
import { hostElement } from '../events';
import { NavFiltersComponent } from '../filter-bar';
import { DelayPipe } from '../pipes';
import { ScrollHintComponent } from '../scroll-hint';
import { SearchBarComponent } from '../search-bar';
import { ContentElementDirective, ContentScrollPipe } from '../ionic';
import { VirtualItemDirective, VirtualScrollComponent } from '../virtual-list';
import type { SelectableComponent } from './selectable-component';
import { SelectableRowComponent } from './selectable-row-component';

/** The dialog of a select box. All its state lives in the field that opened it. */
@Component({
  selector: 'qv-selectable-modal',
  imports: [
    AsyncPipe,
    ContentElementDirective,
    ContentScrollPipe,
    DelayPipe,
    IonButton,
    IonButtons,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    IonInfiniteScroll,
    IonInfiniteScrollContent,
    IonItemDivider,
    IonSpinner,
    IonTitle,
    IonToolbar,
    NavFiltersComponent,
    NgTemplateOutlet,
    ScrollHintComponent,
    SearchBarComponent,
    SelectableRowComponent,
    VirtualItemDirective,
    VirtualScrollComponent,
  ],
  templateUrl: './selectable-modal-component.html',
  styleUrl: './selectable-modal-component.css',
  host: {
    '(keydown.arrowdown)': 'moveFocus($event, 1)',
    '(keydown.arrowup)': 'moveFocus($event, -1)',
  },
})
export class SelectableModalComponent<T> {
  private readonly host = hostElement();

  // Ionic assigns the properties of a dialog as plain fields.
  @Input({ required: true }) selectComponent!: SelectableComponent<T>;

  private readonly content = viewChild.required(IonContent);
  private readonly infiniteScroll = viewChild(IonInfiniteScroll);
  /**
   * Uses the key that the selection uses, so a row can be kept when the page sends copies of the
   * same items, given a value field.
   */
  protected readonly trackItem = (_index: number, item: T) => this.selectComponent.keyOf(item);

  constructor() {
    addIcons({ arrowBack, close });
    // The field is not assigned yet while the constructor runs, so it is read inside the effect.
    // This runs again when loading ends or the scroll element appears, and releases that element
    // for the next load.
    effect(() => {
      if (!this.selectComponent.isLoadingMore()) void this.infiniteScroll()?.complete();
    });
  }

  protected search(text: string | null | undefined): void {
    // A cleared search bar may give null, which counts as an empty text and brings all items back.
    this.selectComponent.filterItems(text ?? '');
    void this.content().scrollToTop();
  }

  protected add(): void {
    // Drops an item left from editing before the panel is asked for. The event comes last, so a
    // page can still set its own pending item in its handler.
    this.selectComponent.setItemToAdd(null);
    this.selectComponent.showAddItemTemplate();
    this.selectComponent.onAddItem.emit();
  }

  /** The arrow keys lead from the search bar through the items and back. */
  protected moveFocus(event: Event, step: number): void {
    // Collected anew at each key press, in document order, because searching and scrolling change
    // the rows.
    const stops = Array.from(
      this.host.querySelectorAll<HTMLElement>('qv-search-bar input, .option'),
    );
    const at = stops.indexOf(event.target as HTMLElement);
    // The key was pressed elsewhere, such as on a button, and keeps its usual effect.
    if (at < 0) return;
    // Otherwise the arrow would also scroll the list or move the caret in the search field.
    event.preventDefault();
    // Past either end there is no element and the focus stays: with three stops, down on the last
    // asks for index 3.
    stops[at + step]?.focus();
  }
}
