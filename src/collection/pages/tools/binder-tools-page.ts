/*
 * Brings together the actions on a binder, the display settings and the selected cards, split over
 * three segments. The segment manager holds the current segment, which also decides whether the
 * selected rows are computed at all. Cards and selection come from the active binder service,
 * which follows the route's binder, and settings are read from the collection's query. Changes go
 * out through the collection service and return by those same streams, so the page stores no
 * settings itself.
 */
import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { addIcons } from 'ionicons';
import { cart, cloudUpload, list, pieChart, trash } from 'ionicons/icons';
import { combineLatest, map, of, switchMap } from 'rxjs';
import { CardListItemComponent, toResultsDisplayMode } from '#cards/components';
import { BinderActionsService } from '#collection/actions';
import { QuantityIndicatorComponent } from '#collection/components';
import {
  ActiveBinderService,
  type Binder,
  CollectionService,
  INVENTORY_MATCH_MODES,
  type PopulatedBinderEntry,
} from '#collection/core';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { CardSizeRowComponent } from '#decks/components';
import { NamedRouterLink } from '#navigation';
import { signalOf } from '#platform';
import { TemplateDetailComponent } from '#shell/frame';
import { CARDS_PREFERENCES } from '#shell/services';
import {
  ChoiceRowComponent,
  EmptyStateComponent,
  NotificationBlockComponent,
  RequestFailedComponent,
  rowHeightOf,
  SegmentBarComponent,
  SegmentManagerService,
  UndoToastService,
  VirtualItemDirective,
  VirtualScrollComponent,
} from '#ui';
import { Timer } from '#util';
import { BINDER_ROUTES } from '../binder-routes';
import { ROUTED_BINDER_PROVIDERS, RoutedBinder } from '../routed-binder';
import { selectedRows } from '../selected-rows';
import { SortRowComponent } from '../sort-row-component';

/** Lets the menu that chose the mode close before a long list is laid out anew. */
const DISPLAY_DELAY_MS = 300;

/** The actions on one binder, the display settings of all, and the cards that are selected. */
@Component({
  selector: 'app-binder-tools',
  imports: [
    CardListItemComponent,
    CardSizeRowComponent,
    ChoiceRowComponent,
    EmptyStateComponent,
    IonButton,
    IonIcon,
    IonItem,
    IonLabel,
    NamedRouterLink,
    NotificationBlockComponent,
    QuantityIndicatorComponent,
    RequestFailedComponent,
    SegmentBarComponent,
    SortRowComponent,
    TemplateDetailComponent,
    VirtualItemDirective,
    VirtualScrollComponent,
  ],
  providers: ROUTED_BINDER_PROVIDERS,
  templateUrl: './binder-tools-page.html',
  styleUrl: '../side-page.css',
  styles: `
    .buy {
      margin-inline-start: auto;
    }
    ion-item ion-icon {
      margin-inline-end: var(--q-4);
      color: var(--q-text-2);
      font-size: 20px;
    }
    qv-notification-block {
      margin: var(--q-3) var(--q-4);
      box-shadow: var(--q-edge);
    }
    qv-notification-block h3 {
      margin: 0;
      color: var(--q-text);
      font-size: var(--q-type-touch);
    }
  `,
})
export class BinderToolsPage {
  private readonly access = inject(AccessService);
  private readonly active = inject(ActiveBinderService);
  private readonly toasts = inject(UndoToastService);
  /**
   * The selection as a signal, so that the click handlers can read it without subscribing. It is
   * undefined until the first emission, which is why they fall back to an empty object.
   */
  private readonly selection = toSignal(this.active.selection$);

  protected readonly actions = inject(BinderActionsService);
  protected readonly collection = inject(CollectionService);
  protected readonly routed = inject(RoutedBinder);
  protected readonly segments = inject(SegmentManagerService);
  protected readonly segment = signalOf(this.segments.current$);
  protected readonly routes = BINDER_ROUTES;
  protected readonly preferences = CARDS_PREFERENCES;

  protected readonly displayModes = ['list', 'visual'];
  protected readonly displayMode = signalOf(
    this.collection.query.selectDisplayMode$.pipe(map(toResultsDisplayMode)),
  );
  protected readonly matchModes = INVENTORY_MATCH_MODES;
  protected readonly matchMode = signalOf(this.collection.query.selectInventoryMatchMode$);
  /**
   * Every mode but 'exact' reads 'Any version', so a further match mode would need a text of its
   * own here.
   */
  protected readonly matchText = (mode: string) =>
    mode === 'exact' ? 'Exact version' : 'Any version';
  protected readonly canAdjustCardSize = computed(() =>
    this.access.can(ACCESS_ACTIONS.cards.GENERAL.ADJUST_SIZE),
  );

  protected readonly selectionTotal = toSignal(this.active.selectionTotal$, { initialValue: 0 });
  /**
   * Both conditions must hold. With 3 cards selected while 'general' is open this is false, and a
   * bulk purchase then concerns the binder and not the selection.
   */
  protected readonly offersSelection = computed(
    () => this.segment() === 'selection' && this.selectionTotal() > 0,
  );
  /** The binder's cards are loaded only while the selection is on screen. */
  protected readonly selectedCards = toSignal(
    this.segments.current$.pipe(
      switchMap((segment) =>
        segment === 'selection'
          ? combineLatest([this.active.populatedCards$, this.active.selection$])
          : of(null),
      ),
      map((both) => (both ? selectedRows(...both) : [])),
    ),
    { initialValue: [] },
  );
  protected readonly rowHeight = rowHeightOf(60);
  /**
   * `refId` may be missing, so the `id` is part of the key: two such rows give 'undefined/a' and
   * 'undefined/b' and stay distinct.
   */
  protected readonly trackRow = (_index: number, { refId, id }: PopulatedBinderEntry) =>
    `${refId}/${id}`;

  constructor() {
    addIcons({ cart, cloudUpload, list, pieChart, trash });
    // The segments are allowed before `manage` is subscribed to, so the list is in place when the
    // first query parameters arrive. 'selection' must match the name that this class compares
    // with.
    this.segments.allow(['general', 'display', 'selection']);
    // The segment manager is provided by the routes and can outlive the page, so the subscription
    // has to end with the page or each visit would leave one behind. `inject` and
    // `takeUntilDestroyed` both need the constructor's injection context.
    this.segments
      .manage(inject(ActivatedRoute).queryParamMap)
      .pipe(takeUntilDestroyed())
      .subscribe();
  }

  protected setDisplayMode(mode: string): void {
    void Timer.fn(() => this.collection.updateDisplayMode(mode), DISPLAY_DELAY_MS);
  }

  protected clearSelectedCards({ id }: Binder): void {
    // Must be read before the clearing, since afterwards the signal may already give the emptied
    // selection and undo would have nothing to bring back.
    const selection = this.selection() ?? {};
    this.collection.clearSelectedCards(id);
    // The callback holds on to the id and the former selection, so undo restores the binder that
    // was cleared even if the page shows another one by then.
    void this.toasts.displayUndo('Selection cleared', () =>
      this.collection.setBinderSelection(id, selection),
    );
  }

  /**
   * Buys just the selected cards if the selection is on screen and not empty; in any other state
   * it opens the purchase menu for the binder.
   */
  protected showBulkPurchaseMenu(binder: Binder): void {
    void (this.offersSelection()
      ? this.actions.buySelected(binder, this.selection() ?? {})
      : this.actions.showBulkPurchaseMenu(binder));
  }
}
