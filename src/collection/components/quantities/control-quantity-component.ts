/*
 * Shows a quantity with buttons for minus and plus, and an optional tooltip on its badge. A tap
 * goes through `fireQuantityChanged` to the gatherer, which keeps the limits, may hold steps back
 * for a pause, and reports through `quantityChanged`. The tooltip is made on the first show and
 * kept together with the badge it belongs to; clicks, presses and the mouse all lead to
 * `showTooltip`. On destruction, steps still waiting are sent before the tooltip is taken down.
 */
import {
  booleanAttribute,
  Component,
  computed,
  type ElementRef,
  ErrorHandler,
  EventEmitter,
  inject,
  input,
  type OnDestroy,
  Output,
  output,
  type TemplateRef,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { addCircleOutline, removeCircleOutline } from 'ionicons/icons';
import { claimEvent, QuantityGatherer, stepLabel } from '#cards/components';
import type { CardLike } from '#cards/core';
import {
  type BoxPosition,
  StopClickDirective,
  type TooltipDirective,
  type TooltipOptions,
} from '#ui';
import { DomEvents, type Nil, Numbers } from '#util';
import { QuantityIndicatorComponent } from './quantity-indicator-component';
import { QuantityTooltipFactory } from './quantity-tooltip-factory';

/**
 * Passes a single argument on. `quantityMax` has a transform of its own because it gives
 * `ensureInteger` a second one, -1.
 */
function toWhole(value: unknown): number {
  return Numbers.ensureInteger(value);
}

/**
 * A quantity between a minus and a plus. It reports signed steps; the parent applies each to its
 * record and passes the new quantity back. Nothing that happens in it reaches the row around it.
 */
@Component({
  selector: 'qv-control-quantity',
  imports: [IonIcon, QuantityIndicatorComponent, StopClickDirective],
  templateUrl: './control-quantity-component.html',
  styleUrl: './control-quantity-component.css',
})
export class ControlQuantityComponent implements OnDestroy {
  private readonly tooltips = inject(QuantityTooltipFactory);
  private readonly errors = inject(ErrorHandler);

  /** What is counted, for the labels of minus and plus. */
  readonly card = input<CardLike | Nil>();
  readonly quantity = input(0, { transform: toWhole });
  readonly quantityMin = input(0, { transform: toWhole });
  /** Negative means no limit; 0 allows no adding. */
  readonly quantityMax = input(-1, { transform: (max: unknown) => Numbers.ensureInteger(max, -1) });
  readonly increment = input(1, { transform: toWhole });
  /** Gathers steps until there is a pause of so many milliseconds, and reports their sum. */
  readonly debounceQuantityChanges = input(0, { transform: toWhole });
  /** Shows a step before the parent has answered. */
  readonly eager = input(true, { transform: booleanAttribute });

  readonly disabled = input(false, { transform: booleanAttribute });
  readonly showAdd = input(true, { transform: booleanAttribute });
  readonly showReduce = input(true, { transform: booleanAttribute });
  readonly showQuantity = input(true, { transform: booleanAttribute });
  readonly showQuantitySign = input(false, { transform: booleanAttribute });
  /** Shown in place of the number. */
  readonly quantityText = input<string | Nil>('');
  readonly quantityColor = input<string | Nil>('');
  readonly isCollected = input(false, { transform: booleanAttribute });
  readonly isCustom = input(false, { transform: booleanAttribute });
  readonly isMissing = input(false, { transform: booleanAttribute });
  readonly isWanted = input(false, { transform: booleanAttribute });

  readonly quantityTooltipEnabled = input(true, { transform: booleanAttribute });
  readonly quantityTooltipText = input<string | Nil>('');
  readonly quantityTooltipTitle = input<string | Nil>('');
  readonly quantityTooltipTemplate = input<TemplateRef<unknown> | Nil>();
  readonly quantityTooltipTemplateContext = input<unknown>();
  readonly quantityTooltipPosition = input<BoxPosition | Nil>();
  readonly quantityTooltipHoverDelay = input(400, { transform: toWhole });

  readonly quantityChanged = output<number>();
  // Plain emitters: the first two tell whether anybody listens, and a tooltip outlives its control.
  @Output() readonly quantityClicked = new EventEmitter<ControlQuantityComponent>();
  @Output() readonly quantityPressed = new EventEmitter<ControlQuantityComponent>();
  /**
   * An `output()` throws when it emits after its component is destroyed. The tooltip is taken down
   * only once its promise has resolved, so it may still report a change by then.
   */
  @Output() readonly quantityTooltipVisibilityChanged = new EventEmitter<boolean>();

  protected readonly stepLabel = stepLabel;
  /**
   * Gets the input signals themselves, not their values, so later changes of the inputs reach it.
   * It has to stand below them, since field initialisers run in order. With a quantity of 2 and a
   * wait of 500, three quick taps on plus show 5 and are reported as one 3 after the pause.
   */
  protected readonly copies = new QuantityGatherer({
    quantity: this.quantity,
    min: this.quantityMin,
    max: this.quantityMax,
    wait: this.debounceQuantityChanges,
    eager: this.eager,
    send: (change) => this.quantityChanged.emit(change),
  });
  protected readonly isAddShown = computed(() => !this.disabled() && this.showAdd());
  protected readonly isReduceShown = computed(() => !this.disabled() && this.showReduce());
  /**
   * A tooltip needs a visible badge to hang on and something to say; empty strings count as
   * nothing.
   */
  protected readonly tooltipEnabled = computed(
    () =>
      this.quantityTooltipEnabled() &&
      this.showQuantity() &&
      !!(
        this.quantityTooltipText() ||
        this.quantityTooltipTitle() ||
        this.quantityTooltipTemplate()
      ),
  );

  private readonly badge = viewChild<ElementRef<HTMLElement>>('badge');
  /**
   * Holds the promise rather than the finished tooltip, so that calls made during its creation
   * share one.
   */
  private tooltip?: { badge: HTMLElement; made: Promise<TooltipDirective | undefined> };

  constructor() {
    addIcons({ addCircleOutline, removeCircleOutline });
  }

  ngOnDestroy(): void {
    // Without this, steps tapped during the wait would be lost with the control: two taps on plus
    // just before it goes still report 2.
    this.copies.flush();
    this.destroyTooltip();
  }

  /**
   * The delta is signed and may overshoot, as the gatherer cuts it to the limits: at 3 with a
   * maximum of 4, a step of 5 is reported as 1.
   */
  fireQuantityChanged(event: Event | Nil, delta: number): void {
    this.swallowEvent(event);
    this.copies.step(delta);
  }

  fireQuantityClicked(event: Event): void {
    claimEvent(event, this.quantityClicked, this);
    void this.showTooltip('click', event);
  }

  fireQuantityPressed(event: Event): void {
    claimEvent(event, this.quantityPressed, this);
    void this.showTooltip('press', event);
  }

  swallowEvent(event: Event | Nil): void {
    DomEvents.stopPropagation(event);
  }

  /**
   * Does nothing, and leaves the event alone, when there is no badge or nothing to say. Without a
   * `kind` it acts as for a click.
   */
  async showTooltip(kind?: 'hover' | 'click' | 'press', event?: Event): Promise<void> {
    const badge = this.badge()?.nativeElement;
    if (!badge || !this.tooltipEnabled()) return;
    this.swallowEvent(event);
    // The badge may have been drawn anew as another element. The old tooltip hangs on the old one,
    // so it is replaced.
    if (this.tooltip?.badge !== badge) {
      this.destroyTooltip();
      // Stored before the await below; a second call in the meantime finds it and makes no other
      // tooltip.
      this.tooltip = { badge, made: this.createTooltip(badge) };
    }
    const tooltip = await this.tooltip.made;
    // Creation failed, and `createTooltip` has reported the error already.
    if (!tooltip) return;

    // A row of a virtual list may have come to show another card since the last time.
    Object.assign(tooltip, this.tooltipOptions(badge));
    if (kind === 'hover') tooltip.onMouseEnter();
    else tooltip.trigger();
    this.tooltips.hideOthers(tooltip);
  }

  async hideTooltip(): Promise<void> {
    // Waits for a tooltip that is still being made. The call that shows it began to wait earlier,
    // so the enter is handled before this leave.
    (await this.tooltip?.made)?.onMouseLeave();
  }

  /** A finger enters and leaves with every tap, which is not hovering. */
  protected onPointer({ type, pointerType }: PointerEvent): void {
    if (pointerType !== 'mouse') return;
    void (type === 'pointerenter' ? this.showTooltip('hover') : this.hideTooltip());
  }

  /**
   * Never rejects: a failure is reported and comes out as undefined, so those who await `made`
   * need no error handling.
   */
  private async createTooltip(badge: HTMLElement): Promise<TooltipDirective | undefined> {
    try {
      const tooltip = await this.tooltips.create(badge, this.tooltipOptions(badge));
      tooltip.tooltipVisibilityChanged.subscribe((isOpen) =>
        this.quantityTooltipVisibilityChanged.emit(isOpen),
      );
      return tooltip;
    } catch (error) {
      // Forgets the failed attempt, so that a later show can try again.
      this.tooltip = undefined;
      this.errors.handleError(error);
      return undefined;
    }
  }

  private destroyTooltip(): void {
    // A tooltip still in the making is destroyed as soon as it is there. The field is cleared at
    // once, so that no later call picks up the old one.
    void this.tooltip?.made.then((tooltip) => this.tooltips.destroy(tooltip));
    this.tooltip = undefined;
  }

  /**
   * Reads the inputs at the time of the call, which is why it runs at creation and again before
   * showing.
   */
  private tooltipOptions(badge: HTMLElement): Partial<TooltipOptions> {
    return {
      tooltip: this.quantityTooltipText(),
      tooltipTitle: this.quantityTooltipTitle(),
      tooltipTemplate: this.quantityTooltipTemplate(),
      tooltipTemplateContext: this.quantityTooltipTemplateContext(),
      tooltipTargetElement: badge,
      tooltipPosition: this.quantityTooltipPosition() ?? 'bottom',
      tooltipEvent: 'all',
      tooltipDuration: 5000,
      tooltipHoverDelay: this.quantityTooltipHoverDelay(),
      tooltipInteractive: true,
      tooltipHideOthers: true,
    };
  }
}
