import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  effect,
  EventEmitter,
  inject,
  Injector,
  input,
  linkedSignal,
  Output,
  signal,
  type Signal,
  viewChild,
} from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { IonItem } from '@ionic/angular/ion-item';
import { IonItemOptions } from '@ionic/angular/ion-item-options';
import { IonItemSliding } from '@ionic/angular/ion-item-sliding';
import {
  asyncScheduler,
  BehaviorSubject,
  defer,
  distinctUntilChanged,
  map,
  type Observable,
  of,
  shareReplay,
  switchMap,
  throttleTime,
  timer,
} from 'rxjs';
import { type CardLike, isArenaOnly } from '#cards/core';
import { CardImageUrls } from '#core';
import { ContentChangedDirective, hostElement, ScopedTimer, StopClickDirective } from '#ui';
import type { Nil } from '#util';
import { CardNameComponent, type CardNameMode } from '../name';
import { CardImgComponent } from '../picture';
import { SetImgComponent } from '../set-img';
import { CARD_ASSETS, claimEvent } from '../shared';
import { CardSymbolComponent } from '../symbol';
import { ignoreClickAfterDrag } from './ignore-click-after-drag';

/** Rows that only fly by load no image. */
const PICTURE_DELAY_MS = 150;
const SLIDE_REPORT_MS = 500;

/**
 * The standard row of a list of cards. Content goes into the slots "options-start", "options-end",
 * "image", "start", "text", "details" and "end"; unmarked content replaces the second line.
 */
@Component({
  selector: 'qv-card-list-item',
  imports: [
    CardImgComponent,
    CardNameComponent,
    CardSymbolComponent,
    ContentChangedDirective,
    IonItem,
    IonItemOptions,
    IonItemSliding,
    NgTemplateOutlet,
    SetImgComponent,
    StopClickDirective,
  ],
  templateUrl: './card-list-item-component.html',
  styleUrls: ['./card-list-item-component.css', '../shared/foil-sheen.css'],
  host: {
    '[class.active]': 'active()',
    '[class.pressable]': 'nameButton()',
    '[class.own-line]': 'lines() !== "native" && lines() !== "none"',
  },
})
export class CardListItemComponent {
  private readonly injector = inject(Injector);
  readonly el = hostElement();

  readonly card = input<CardLike | Nil>();
  readonly face = input(0, { transform: CardImageUrls.getFaceIndex });
  readonly name = input<CardNameMode | Nil>();
  /** Shown instead of the name. */
  readonly text = input<string | Nil>();
  readonly active = input(false, { transform: booleanAttribute });
  readonly button = input(false, { transform: booleanAttribute });
  /**
   * Makes a button of the name alone, for a row with controls of its own: inside a row that is one
   * button, screen readers may not reach them.
   */
  readonly nameButton = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly disableSliding = input(false, { transform: booleanAttribute });
  /** `false` lets the row slide sideways to show its options. */
  readonly static = input(true, { transform: booleanAttribute });
  /** "native" is Ionic's separator and "none" none; anything else is the row's own. */
  readonly lines = input<string | Nil>();
  readonly showImage = input(true, { transform: booleanAttribute });
  readonly showImageEnd = input(false, { transform: booleanAttribute });
  readonly imageSize = input<string | Nil>();
  readonly imageFadeIn = input(false, { transform: booleanAttribute });
  readonly imageFallback = input<string | boolean | Nil>(true);
  readonly cached = input<boolean | Nil>(false);
  readonly foil = input(false, { transform: booleanAttribute });
  readonly showName = input(true, { transform: booleanAttribute });
  readonly showSymbols = input(true, { transform: booleanAttribute });
  readonly showSymbolsEnd = input(false, { transform: booleanAttribute });

  // Emitters, since they tell whether anybody listens. If nobody does, the row gets the event.
  @Output() readonly imageClicked = new EventEmitter<CardListItemComponent>(true);
  @Output() readonly imagePressed = new EventEmitter<CardListItemComponent>(true);

  readonly slider = viewChild(IonItemSliding);

  protected readonly arenaLogo = CARD_ASSETS.arenaLogo;
  protected readonly isDigital = computed(() => isArenaOnly(this.card() ?? {}));
  protected readonly cost = computed(() => (this.showSymbols() ? this.card()?.mana_cost : null));
  protected readonly isPictureDue = signal(false);
  private readonly cardId = computed(() => this.card()?.id);
  protected readonly isPictureLoaded = linkedSignal({
    source: this.cardId,
    computation: () => false,
  });

  private readonly hasStartOptions = signal(false);
  private readonly hasEndOptions = signal(false);
  protected readonly startOff = computed(() => this.disableSliding() || !this.hasStartOptions());
  protected readonly endOff = computed(() => this.disableSliding() || !this.hasEndOptions());
  protected readonly slidingOff = computed(() => this.startOff() && this.endOff());

  readonly slidingDisabledStart$ = this.streamOf(this.startOff);
  readonly slidingDisabledEnd$ = this.streamOf(this.endOff);
  readonly slidingDisabled$ = this.streamOf(this.slidingOff);

  private readonly ratio = new BehaviorSubject(0);
  readonly sliderMoved$ = this.ratio.pipe(
    distinctUntilChanged(),
    throttleTime(SLIDE_REPORT_MS, asyncScheduler, { leading: true, trailing: true }),
  );
  readonly sliderOpen$ = this.sliderMoved$.pipe(
    switchMap(async () => (await this.slider()?.getSlidingRatio()) ?? 0),
    switchMap((ratio) =>
      ratio > 0 ? of(true) : timer(SLIDE_REPORT_MS).pipe(map(() => ratio < 0)),
    ),
    shareReplay({ bufferSize: 1, refCount: true }),
  );

  constructor() {
    const delay = new ScopedTimer();
    effect(() => {
      if (this.showImage()) delay.start(PICTURE_DELAY_MS, () => this.isPictureDue.set(true));
    });
    afterRenderEffect((onCleanup) => {
      if (!this.slider()) return;
      this.findOptions();
      onCleanup(ignoreClickAfterDrag(this.el));
    });
    // An open row must not go on showing the place of options that have gone.
    effect(() => {
      const isOff = [this.startOff(), this.endOff(), this.disabled()];
      if (isOff.includes(true)) void this.closeIfOpen();
    });
  }

  async toggleSlider(side: 'start' | 'end' = 'end'): Promise<void> {
    if (await this.closeIfOpen()) return;
    if (!this.disableSliding() && !this.disabled()) await this.slider()?.open(side);
  }

  async closeSlider(): Promise<void> {
    await this.slider()?.close();
    this.ratio.next(0);
  }

  handleSliderMoved(event: Event): void {
    // Ionic leaves this class, which blocks all clicks, on a row that is opened while it closes.
    (event.target as Element).classList.remove('item-sliding-closing');
    this.ratio.next((event as CustomEvent<{ ratio: number }>).detail.ratio);
  }

  protected findOptions(): void {
    this.hasStartOptions.set(!!this.el.querySelector('.options-start > *'));
    this.hasEndOptions.set(!!this.el.querySelector('.options-end > *'));
  }

  protected report(event: Event, output: EventEmitter<CardListItemComponent>): void {
    claimEvent(event, output, this);
  }

  private async closeIfOpen(): Promise<boolean> {
    const isOpen = !!(await this.slider()?.getOpenAmount());
    if (isOpen) await this.closeSlider();
    return isOpen;
  }

  private streamOf(flag: Signal<boolean>): Observable<boolean> {
    return defer(() => toObservable(flag, { injector: this.injector }));
  }
}

export const CardListItemModule = [CardListItemComponent] as const;
