/*
 * Draws one card as a tile with its picture, name, stripes and quantity controls. The inputs feed
 * computed signals: card, face and size give a picture URL, and the image's load and error events
 * move a state that decides whether the card counts as nameless. Presses on the controls go to a
 * gatherer, which may hold them back before `quantityChanged` fires. What it holds is discarded
 * when the tile gets another entry and flushed when the tile is destroyed.
 */
import {
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  EventEmitter,
  inject,
  input,
  linkedSignal,
  type OnChanges,
  type OnDestroy,
  output,
  Output,
  signal,
  type SimpleChanges,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRippleEffect } from '@ionic/angular/ion-ripple-effect';
import { addIcons } from 'ionicons';
import { addCircleOutline, removeCircleOutline } from 'ionicons/icons';
import { type CardLike, getName } from '#cards/core';
import { CachedImageDirective, CardImageUrls, PlatformService } from '#core';
import { hostElement } from '#ui';
import { DomEvents, type Nil, Numbers } from '#util';
import { finishNote } from '../name';
import { QuantityGatherer, stepLabel } from '../quantity';
import {
  CARD_ASSETS,
  cardPicture,
  claimEvent,
  entryKey,
  PictureTurns,
  wholeNumber,
} from '../shared';

/**
 * Pixels of each size. The keys are also the names that the `size` input accepts, so an entry
 * added here widens both the type and the check.
 */
const SIZES = {
  small: { width: 146, height: 204 },
  medium: { width: 245, height: 341 },
  normal: { width: 488, height: 680 },
  large: { width: 672, height: 936 },
} as const;

export type CardBlockSize = keyof typeof SIZES;

const SIZE_NAMES = Object.keys(SIZES) as CardBlockSize[];
/**
 * An unknown name becomes 'small': 'tiny' gives a tile of 146 by 204.
 */
const sizeOf = (size: string | Nil) => CardImageUrls.ensureSize(size, SIZE_NAMES, 'small');

/**
 * A card as a tile. Unmarked content lies on its middle, `slot="start"` at its top and `slot="end"`
 * at its foot, which hangs below the image where a grid leaves room (`--card-block-foot`).
 */
@Component({
  selector: 'qv-card-block',
  imports: [CachedImageDirective, IonIcon, IonRippleEffect],
  templateUrl: './card-block-component.html',
  styleUrls: ['./card-block-component.css', '../shared/foil-sheen.css'],
  host: {
    '[class]': '"card-block card-block--size-" + size()',
    '[class.cursor-pointer]': 'button() && cursor()',
    '[style.--card-block-tilt]': '(tiltEffect() ? tilt : 0) + "deg"',
    '(mouseenter)': 'hover(true)',
    '(mouseleave)': 'hover(false)',
    '(focusin)': 'hover(true)',
    '(focusout)': 'hover(host.matches(":hover"))',
  },
})
export class CardBlockComponent<C extends CardLike | Nil = CardLike | Nil>
  implements OnChanges, OnDestroy
{
  private readonly platform = inject(PlatformService);
  protected readonly host = hostElement();

  readonly card = input<C>();
  readonly face = input(0, { transform: CardImageUrls.getFaceIndex });
  readonly size = input('small', { transform: sizeOf });
  readonly cached = input(false, { transform: booleanAttribute });
  /** Whether the card back stands in for an image that fails. */
  readonly fallbackImage = input(true, { transform: booleanAttribute });
  readonly fallbackStripes = input(true, { transform: booleanAttribute });
  readonly foil = input(false, { transform: booleanAttribute });
  readonly imageFadeIn = input(false, { transform: booleanAttribute });
  /** The image alone, or the name where it fails. */
  readonly plain = input(false, { transform: booleanAttribute });
  readonly button = input(false, { transform: booleanAttribute });
  readonly cursor = input(true, { transform: booleanAttribute });
  readonly mode = input<'md' | 'ios'>('md');
  readonly active = input(false, { transform: booleanAttribute });
  readonly hoverEffect = input(false, { transform: booleanAttribute });
  readonly tiltEffect = input(true, { transform: booleanAttribute });
  readonly shadowEffect = input(false, { transform: booleanAttribute });
  readonly shadowEffectOnHover = input(false, { transform: booleanAttribute });

  /** This flag and the next draw stripes; `warning` and `custom` only colour them. */
  readonly discouraged = input(false, { transform: booleanAttribute });
  readonly violation = input(false, { transform: booleanAttribute });
  readonly warning = input(false, { transform: booleanAttribute });
  readonly custom = input(false, { transform: booleanAttribute });

  readonly showContent = input(false, { transform: booleanAttribute });
  readonly showHeader = input(true, { transform: booleanAttribute });
  readonly showFooter = input(true, { transform: booleanAttribute });
  readonly showControls = input(false, { transform: booleanAttribute });
  readonly showControlsOnHover = input(false, { transform: booleanAttribute });
  readonly showControlsSide = input<'top' | 'bottom'>('top');
  readonly showAddControl = input(true, { transform: booleanAttribute });
  readonly showReduceControl = input(true, { transform: booleanAttribute });
  readonly showQuantity = input(true, { transform: booleanAttribute });
  readonly showQuantitySign = input(false, { transform: booleanAttribute });
  readonly showQuantities = input(false, { transform: booleanAttribute });
  readonly showQuantitiesRemainder = input(true, { transform: booleanAttribute });
  /** Whether `showQuantities` draws a ribbon. Turn it off where the copies are not owned ones. */
  readonly showRibbon = input(true, { transform: booleanAttribute });

  readonly quantity = input(0, { transform: wholeNumber });
  readonly quantityText = input<string | Nil>(null);
  readonly quantityMin = input(0, { transform: wholeNumber });
  /** -1 means no limit; 0 allows no adding. */
  readonly quantityMax = input(-1, { transform: (max: unknown) => Numbers.ensureInteger(max, -1) });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly debounceQuantityChanges = input(0, { transform: wholeNumber });

  // Emitters, since they tell whether anybody listens.
  @Output() readonly imageClicked = new EventEmitter<C>();
  @Output() readonly quantitiesClicked = new EventEmitter<C>();
  readonly quantityChanged = output<number>();
  readonly imageLoaded = output();
  readonly imageError = output();

  protected readonly stepLabel = stepLabel;
  /**
   * Gets the signals themselves and not their values, so limits and wait may change later. It has
   * to stand below the inputs it names, as fields are initialized in order.
   */
  protected readonly copies = new QuantityGatherer({
    quantity: this.quantity,
    min: this.quantityMin,
    max: this.quantityMax,
    wait: this.debounceQuantityChanges,
    send: (change) => this.quantityChanged.emit(change),
  });

  private readonly image = viewChild<ElementRef<HTMLImageElement>>('image');
  private readonly url = cardPicture(this.card, this.face, this.size);
  /**
   * Follows the URL but can be overwritten: `failed` puts the card back in here, and that holds
   * until the URL changes.
   */
  protected readonly src = linkedSignal(() => this.url() ?? CARD_ASSETS.cardBack);
  protected readonly isBack = computed(() => this.src() === CARD_ASSETS.cardBack);
  /**
   * Taken in a field, since `inject` needs the injection context. The DestroyRef lets a tile that
   * has left give up its turn to others.
   */
  private readonly hasTurn = inject(PictureTurns).take(inject(DestroyRef));
  /** Only an image that fades in waits for its turn: any other would show its text meanwhile. */
  protected readonly mayLoad = computed(() => !this.imageFadeIn() || this.hasTurn());
  protected readonly state = signal<'loading' | 'loaded' | 'failed'>('loading');
  /**
   * The back counts too: it sets the state to 'loaded' when it loads, and yet it does not tell
   * which card this is.
   */
  protected readonly isNameless = computed(() => this.state() === 'failed' || this.isBack());
  protected readonly hovering = signal(false);
  /**
   * Drawn once per tile, in degrees, so the tilt stays the same across redraws.
   */
  protected readonly tilt = Numbers.getRandomInclusive(-3, 3);
  protected readonly box = computed(() => SIZES[this.size()]);

  protected readonly name = computed(() => getName(this.card(), { default: false }));
  /**
   * A card named Bolt with the set code abc gives 'Bolt [abc]', followed by its finish note.
   */
  protected readonly description = computed(() => {
    const card = this.card();
    const printing = card?.set_code ? ` [${card.set_code}]` : '';
    return (card?.name || 'Card image') + printing + finishNote(card);
  });
  /**
   * Reads the gatherer's count and not `quantity`, so the ribbon also follows presses that have
   * not been sent yet.
   */
  protected readonly hasRibbon = computed(
    () => this.showQuantities() && this.showRibbon() && this.copies.shown() > 0,
  );
  /**
   * The order is the rule: first whether there are stripes at all, then their colour. `warning`
   * alone gives null, `violation` with `custom` gives 'custom', and a failed image without any
   * flag gives 'dark'.
   */
  protected readonly stripes = computed(() => {
    const failed = this.state() === 'failed' && this.fallbackStripes();
    if (!failed && !this.discouraged() && !this.violation()) return null;
    if (this.custom()) return 'custom';
    if (this.warning()) return 'warning';
    return this.violation() ? 'violation' : 'dark';
  });

  constructor() {
    addIcons({ addCircleOutline, removeCircleOutline });
  }

  /**
   * Compares entries by key, so a fresh object for the same entry keeps the presses gathered so
   * far.
   */
  ngOnChanges({ card }: SimpleChanges): void {
    // The listener already stands for the new entry, which the presses were not meant for.
    if (card && entryKey(card.previousValue) !== entryKey(this.card())) this.copies.discard();
  }

  /**
   * Presses that still wait belong to the entry shown until now, so they are flushed here and not
   * discarded.
   */
  ngOnDestroy(): void {
    this.copies.flush();
    // A browser goes on downloading for an image that has only left the page.
    // Without any source, Chromium would have it watch the viewport and so keep the tile for good.
    const image = this.image()?.nativeElement;
    // An image that is already complete has no download to stop and keeps its source.
    if (image && !image.complete) image.src = 'data:,';
  }

  getDimensions(size: string | Nil): { width: number; height: number } {
    return SIZES[sizeOf(size)];
  }

  /**
   * Keeps the press from also counting as a click on the card. The step goes through the gatherer,
   * so `quantityChanged` may fire later than this call.
   */
  fireQuantityChanged(event: Event, delta: number): void {
    DomEvents.stopPropagation(event);
    this.copies.step(delta);
  }

  protected report(event: Event, output: EventEmitter<C>): void {
    claimEvent(event, output, this.card() as C);
  }

  /**
   * Focus events come through here too, so without a mouse or without `hoverEffect` the flag stays
   * false. On focusout the host passes whether the pointer is still over the tile, so losing the
   * focus does not end a hover that goes on.
   */
  protected hover(hovering: boolean): void {
    const hasMouse = this.platform.isHover() && !('ontouchstart' in this.host);
    this.hovering.set(hovering && hasMouse && this.hoverEffect());
  }

  protected loaded(): void {
    this.state.set('loaded');
    this.imageLoaded.emit();
  }

  /**
   * With `fallbackImage` off the broken source stays, and the failed state alone makes the tile
   * nameless.
   */
  protected failed(): void {
    this.state.set('failed');
    if (this.fallbackImage()) this.src.set(CARD_ASSETS.cardBack);
    this.imageError.emit();
  }
}
