/*
 * Shows one card in a modal and decides when its header and footer fade and when it closes. The
 * card starts as the caller's record and is replaced once the populater delivers another. Input
 * events meet in `setIdle`, which holds the fading state and restarts the countdown, while every
 * way of closing goes through `dismiss`, which fades out before it dismisses the modal. Taps
 * beside the card count only after the modal has presented and the front image has loaded or
 * failed. The template, the host listeners and the caller's callbacks all work on the same
 * signals.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { addIcons } from 'ionicons';
import {
  cartOutline,
  closeCircleOutline,
  ellipsisHorizontalOutline,
  share,
  shareSocial,
  swapHorizontal,
} from 'ionicons/icons';
import { delay, filter, fromEvent } from 'rxjs';
import { NamedOutletService, RequestProgress } from '#navigation';
import {
  CardPopulater,
  getName,
  isAlpha,
  isDoubleSided,
  isFlippable,
  isRotatable,
} from '#cards/core';
import {
  CachedImageDirective,
  CardImgUrlPipe,
  PlatformService,
  TrackingService,
  UserService,
} from '#core';
import { FlipperComponent, MediaService, mediaSignal, ScopedTimer } from '#ui';
import { DomEvents } from '#util';
import { CardActionsService } from '../card-actions';
import { CARD_ASSETS } from '../shared';
import { CARD_VIEWER_INPUTS } from './card-viewer-options';
import { detailsRoute, RECENT_RECORDS, VIEWER_CATEGORY } from './viewed-card';
import { ViewerPricesComponent } from './viewer-prices-component';

/**
 * Applies when the caller leaves `timeout` undefined; a `timeout` of 0 turns the countdown off.
 */
const DEFAULT_IDLE_MS = 5000;
/** Lets the tap that opened the viewer die down before one can close it. */
const ENTRY_MS = 300;
/**
 * How long `dismissing` is set before the modal is really dismissed.
 */
const FADE_OUT_MS = 250;
const PROGRESS_TAIL_MS = 200;

/** One card, as large as the window allows, between its prices and its buttons. */
@Component({
  selector: 'qv-modal-card-image-viewer',
  imports: [
    CachedImageDirective,
    CardImgUrlPipe,
    FlipperComponent,
    IonButton,
    IonIcon,
    NgTemplateOutlet,
    ViewerPricesComponent,
  ],
  templateUrl: './modal-card-image-viewer-component.html',
  styleUrl: './modal-card-image-viewer-component.css',
  host: {
    '(click)': 'onClick($event)',
    // A finger moves a little in every tap, which would undo what the tap is meant to do.
    '(pointermove)': '$event.pointerType !== "touch" && handleMousemove()',
    '(document:keydown)': 'setIdle(false, { force: false })',
  },
})
export class ModalCardImageViewerComponent {
  private readonly modalElement = inject(IonModalToken);
  private readonly tracking = inject(TrackingService);
  private readonly outlets = inject(NamedOutletService);
  private readonly actions = inject(CardActionsService);
  /**
   * Starting returns the function that ends it. It is handed to both the progress timer and the
   * destroy hook, so closing before the image has loaded still ends the progress.
   */
  private readonly endProgress = inject(RequestProgress).start();
  /**
   * One timer for each purpose, as a countdown to fade, a progress tail and a closing can be
   * pending together.
   */
  private readonly idleTimer = new ScopedTimer();
  private readonly progressTimer = new ScopedTimer();
  private readonly dismissTimer = new ScopedTimer();
  private readonly isRoomy = mediaSignal('>sm and >hsm');
  /** The user has tapped the buttons away, so moving the pointer doesn't bring them back. */
  private forcedIdle = false;
  private hasEntered = false;

  protected readonly settings = inject(CARD_VIEWER_INPUTS);
  readonly card = signal(this.settings.card);
  /**
   * Counts from zero: 0 is the front, and `flip` switches between 0 and 1.
   */
  readonly face = signal(this.settings.face ?? 0);
  /**
   * A signal, so that whoever holds the viewer can allow or forbid closing while it is open.
   */
  readonly backdropDismiss = signal(this.settings.backdropDismiss ?? true);

  protected readonly loading = signal(true);
  protected readonly hasFailed = signal(false);
  protected readonly dismissing = signal(false);
  /**
   * Header and footer start faded and appear once the modal has entered.
   */
  protected readonly idle = signal(true);
  protected readonly cached = toSignal(inject(UserService).query.selectImageCacheEnabled('cards'));
  protected readonly size = computed(() => (this.isRoomy() ? 'large' : 'normal'));
  protected readonly looks = computed(() => {
    const card = this.card();
    return {
      name: getName(card),
      alpha: isAlpha(card),
      doubleSided: isDoubleSided(card),
      flippable: isFlippable(card),
      rotatable: isRotatable(card),
      placed: !!detailsRoute(card),
    };
  });
  protected readonly shareIcon = inject(PlatformService).is('ios') ? 'share' : 'share-social';
  protected readonly cardBack = `url(${CARD_ASSETS.cardBack})`;
  /**
   * `viewer` is spread in last, so it wins over an entry of that name in the caller's context.
   */
  protected readonly headerContext = this.getTemplateContext(this.settings.headerTemplateContext);
  protected readonly overlayContext = this.getTemplateContext(this.settings.overlayTemplateContext);

  constructor() {
    addIcons({
      cartOutline,
      closeCircleOutline,
      ellipsisHorizontalOutline,
      share,
      shareSocial,
      swapHorizontal,
    });
    inject(DestroyRef).onDestroy(this.endProgress);
    // An empty answer is dropped, which leaves the caller's record on show.
    inject(CardPopulater)
      .get(this.card().id, RECENT_RECORDS)
      .pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe((card) => this.card.set(card));
    inject(MediaService)
      .whenResized()
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        // Closing is silent here, so a resize is recorded as "resized" and not as the user's
        // "dismiss".
        this.track('resized');
        this.dismiss(null, { silent: true });
      });
    fromEvent(this.modalElement, 'ionModalDidPresent')
      .pipe(delay(ENTRY_MS), takeUntilDestroyed())
      .subscribe(() => {
        this.hasEntered = true;
        this.setIdle(false);
      });
  }

  /** A tap on the card hides header and footer, and the next one brings them back. */
  handleIdle(event?: Event): void {
    DomEvents.stopPropagation(event);
    // Hides only what is visible. If the countdown has already faded the buttons, `idle` is true
    // and `hide` false, so the tap shows them again.
    const hide = !this.forcedIdle && !this.idle();
    this.setIdle(hide, { force: hide });
  }

  handleMousemove(): void {
    if (!this.forcedIdle) this.setIdle(false);
  }

  /**
   * Without `force` the present choice is kept. The keydown listener passes false, so a key brings
   * the buttons back even after they were tapped away.
   */
  setIdle(idle: boolean, { force = this.forcedIdle } = {}): void {
    this.forcedIdle = force;
    this.idle.set(idle);
    const { timeout = DEFAULT_IDLE_MS } = this.settings;
    // The countdown sets `idle` but not `forcedIdle`, so a pointer move can undo it.
    if (timeout) this.idleTimer.start(timeout, () => this.idle.set(true));
  }

  loaded(side: 'front' | 'back'): void {
    // The back may load later or not at all, so the front alone ends the loading.
    if (side !== 'front') return;
    this.endLoading();
    this.settings.onDidShow?.(this);
  }

  failed(): void {
    this.hasFailed.set(true);
    this.endLoading();
  }

  flip(event?: Event): void {
    DomEvents.stopPropagation(event);
    this.handleMousemove();
    this.face.update((face) => (face ? 0 : 1));
    this.track('flip-card');
  }

  dismiss(event?: Event | null, { silent = false } = {}): void {
    DomEvents.stopPropagation(event);
    // Ignores calls during the fade-out, so the modal is dismissed and the event tracked once.
    if (this.dismissing()) return;
    this.dismissing.set(true);
    this.dismissTimer.start(FADE_OUT_MS, () => void this.modalElement.dismiss());
    if (!silent) this.track('dismiss');
  }

  buy(event?: Event): Promise<void> {
    this.handleMousemove();
    this.track('buy');
    return this.actions.showPurchaseMenu(this.card(), event);
  }

  share(event?: Event): Promise<void> {
    this.handleMousemove();
    this.track('share');
    return this.actions.showCardMenu(this.card(), event);
  }

  async viewDetails(event?: Event): Promise<void> {
    // Taken before the wait, so a record that arrives meanwhile can't change the target.
    const route = detailsRoute(this.card());
    // If the caller's promise rejects, the viewer stays open and nothing is navigated.
    await this.settings.onViewDetails?.(this);
    this.dismiss(event, { silent: true });
    this.track('view-details');
    // Navigation doesn't wait for the fade-out. A card without a route just closes the viewer.
    if (route) await this.outlets.navigate(route);
  }

  getTemplateContext<Context extends object>(context?: Context) {
    return { ...context, viewer: this };
  }

  /** The viewer fills the window, so the taps beside the card are those that land on itself. */
  protected onClick(event: Event): void {
    const enabled = this.backdropDismiss() && this.hasEntered && !this.loading();
    if (enabled && event.target === event.currentTarget) this.dismiss(event);
  }

  private endLoading(): void {
    this.loading.set(false);
    this.progressTimer.start(PROGRESS_TAIL_MS, this.endProgress);
  }

  private track(event: string): void {
    void this.tracking.track(event, { category: VIEWER_CATEGORY, label: this.card().name });
  }
}
