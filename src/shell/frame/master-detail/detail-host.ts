import {
  booleanAttribute,
  ChangeDetectorRef,
  Directive,
  effect,
  inject,
  input,
  numberAttribute,
  untracked,
  viewChild,
} from '@angular/core';
import { outputFromObservable, toSignal } from '@angular/core/rxjs-interop';
import { BehaviorSubject, distinctUntilChanged, filter, map, type Observable, skip } from 'rxjs';
import {
  DETAIL_OUTLET_PORTAL,
  PortalContentComponent,
  PortalController,
  type PortalEvent,
  PortalOutletComponent,
  type RouteCommands,
} from '#navigation';
import { signalOf } from '#platform';
import { ScrollingFrame } from '../scrolling-frame';
import { DetailPlacement } from './detail-placement';

function turning(flag$: Observable<boolean>, value: boolean): Observable<void> {
  return flag$.pipe(
    skip(1),
    filter((flag) => flag === value),
    map(() => undefined),
  );
}

/**
 * The half of the page frame that holds the detail page. That page passes two portals: from the
 * root's router outlet into the enabled frame, and from there into the side panel or the modal.
 */
@Directive()
export abstract class DetailHost extends ScrollingFrame {
  static ID = 0;

  readonly enabled = input(false, { transform: booleanAttribute });
  /** Keeps the side panel closed, also while the detail outlet holds a page. */
  readonly disableDetail = input(false, { transform: booleanAttribute });
  /** Shows the detail page in a modal on wide screens too. */
  readonly detailModal = input(false, { transform: booleanAttribute });
  readonly debouncePanel = input(10, { transform: numberAttribute });
  /** Comes back when another detail that took its place is closed. */
  readonly defaultDetailRoute = input<RouteCommands | null>();

  readonly _id = DetailHost.ID++;
  protected readonly detailOutletSlot = DETAIL_OUTLET_PORTAL;
  protected readonly contentSlot = `mdc-content-${this._id}`;

  private readonly view = inject(ChangeDetectorRef);
  private readonly portals = inject(PortalController);
  private readonly detailContent = viewChild.required<PortalContentComponent>('detailContent');
  private readonly detailOutlet = viewChild.required<PortalOutletComponent>('detailOutlet');
  private readonly panelOutlet = viewChild.required<PortalOutletComponent>('panelOutlet');
  private readonly panelAttached = new BehaviorSubject(false);
  private hasView = false;

  private readonly placement = new DetailPlacement({
    slot: this.contentSlot,
    debouncePanel: () => untracked(this.debouncePanel),
    defaultDetailRoute: this.defaultDetailRoute,
  });

  readonly slot$ = this.placement.slot$.asObservable();
  readonly isEnabled$ = this.placement.select('isEnabled');
  readonly isDetailCapable$ = this.placement.select('isDetailCapable');
  readonly isDetailOutletAttached$ = this.placement.select('isDetailOutletAttached');
  readonly isDetailOutletDisabled$ = this.placement.select('isDetailOutletDisabled');
  readonly isDetailModalForced$ = this.placement.select('isDetailModalForced');
  readonly isPanelOutletAttached$ = this.panelAttached.pipe(distinctUntilChanged());
  readonly isPanelVisible$ = this.placement.isPanelVisible$;
  readonly isModalVisible$ = this.placement.isModalVisible$;
  readonly isContentBackgrounded$ = this.placement.isContentBackgrounded$;
  /** True on a phone, and on a tablet while the side panel takes half of it. */
  readonly isNarrow$ = this.placement.isNarrow$;

  readonly isEnabled = signalOf(this.isEnabled$);
  readonly isDetailCapable = signalOf(this.isDetailCapable$);
  readonly isPanelVisible = signalOf(this.isPanelVisible$);
  readonly isNarrow = signalOf(this.isNarrow$);
  protected readonly detailSlot = signalOf(this.slot$);
  protected readonly isBackgrounded = toSignal(this.isContentBackgrounded$);

  readonly detailStateChanged = outputFromObservable(this.isDetailOutletAttached$);
  readonly detailOpened = outputFromObservable(turning(this.isDetailOutletAttached$, true));
  readonly detailClosed = outputFromObservable(turning(this.isDetailOutletAttached$, false));
  readonly modalStateChanged = outputFromObservable(this.placement.sheet.visible$.pipe(skip(1)));
  readonly modalOpened = outputFromObservable(turning(this.placement.sheet.visible$, true));
  readonly modalClosed = outputFromObservable(turning(this.placement.sheet.visible$, false));

  constructor() {
    super();
    effect(() => {
      const isEnabled = this.enabled();
      untracked(() => this.placement.update({ isEnabled }));
    });
    effect(() => {
      const isDetailOutletDisabled = this.disableDetail();
      const isDetailModalForced = this.detailModal();
      untracked(() => this.placement.update({ isDetailOutletDisabled, isDetailModalForced }));
    });
  }

  get modal(): HTMLIonModalElement | null {
    return this.placement.sheet.modal;
  }

  override ngAfterViewInit(): void {
    super.ngAfterViewInit();
    this.hasView = true;
  }

  isInitialized(): boolean {
    return this.hasView;
  }

  /** Claims the detail outlet from all other frames, or lets go of it. */
  setEnabled(isEnabled: boolean): void {
    this.placement.update({ isEnabled });
    // Told directly: the bindings of a page that is leaving are no longer checked.
    if (isEnabled) this.portals.disableOtherOutlets(this.detailOutlet());
    this.detailContent().enable(isEnabled);
    this.detailOutlet().enable(isEnabled);
    // One last change detection, so that the scroll hint stops polling.
    if (!isEnabled) this.view.detectChanges();
  }

  modalDismissed(): Promise<void> {
    return this.placement.sheet.dismissed();
  }

  detailOutletAttached(isDetailOutletAttached: boolean): void {
    this.placement.update({ isDetailOutletAttached });
  }

  contentOutletAttached(isAttached: boolean): void {
    this.panelAttached.next(isAttached);
  }

  /** A modal that lost its content closes itself, which is not the user closing the detail. */
  protected onContentDetached({ outlet }: PortalEvent): void {
    if (outlet !== this.panelOutlet()) this.placement.sheet.withdraw();
  }
}
