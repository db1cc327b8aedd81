/*
 * Shows the cards of one zone or row and turns what the CDK and the template report into outputs;
 * it leaves the card list itself to whoever binds `cards`. A drag runs from `onDragStarted`
 * through the drop list's enter and exit events to `drop`, and `hover` follows the card on the
 * way. `DragObserver` tells the grid when a card is held, which freezes the shown list, lights the
 * grid and holds back previews. Taps, presses and right clicks take a separate path through
 * `onGesture`, which filters them before they are emitted.
 */
import { CdkDrag, type CdkDragDrop, CdkDragPreview, CdkDropList } from '@angular/cdk/drag-drop';
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  output,
  type OutputEmitterRef,
  signal,
} from '@angular/core';
import { CardBlockComponent } from '#cards/components';
import {
  isRole,
  SimulationParticipantsService,
  SimulatorService,
  type SimulatorZone,
} from '#simulator/core';
import { hostElement } from '#ui';
import { DomEvents } from '#util';
import { TableStatus } from '../table-status';
import { DragObserver } from './drag-observer';
import { dragStartDelay } from './drag-start-delay';
import { type CardDrop, type CardGesture, cardKey, type GridCard } from './grid-events';
import { PreviewPause } from './preview-pause';
import { SimulatorCardComponent } from './simulator-card-component';
import { slideTiles } from './slide-tiles';

/** Some devices report one long touch as a press and as a context menu. */
const PRESS_GATE_MS = 200;

/**
 * The cards of a zone or of a battlefield row, which can be dragged to any grid below the same
 * `cdkDropListGroup`. `--card-height` sets their size. The host is the drop list and also what
 * scrolls, so that the area that takes drops is the one in view.
 */
@Component({
  selector: 'qv-simulator-zone-grid',
  imports: [CardBlockComponent, CdkDrag, CdkDragPreview, SimulatorCardComponent],
  hostDirectives: [CdkDropList],
  templateUrl: './simulator-zone-grid-component.html',
  styleUrl: './simulator-zone-grid-component.css',
  host: {
    class: 'qv-zone qv-zone--grid',
    role: 'group',
    '[attr.aria-label]': 'label()',
    '[class.singleton]': 'singleton()',
    '[class.horizontal]': 'horizontal()',
    '[class.lit]': 'isLit()',
    '[class.dragging]': 'drags.dragging()',
  },
})
export class SimulatorZoneGridComponent {
  readonly cards = input<readonly GridCard[]>([]);
  readonly zone = input.required<SimulatorZone>();
  /** A battlefield row, which drops report; any other text only labels the grid. */
  readonly zoneRole = input<string>();
  /** A number shows the faces of that many cards from the start. */
  readonly cardsRevealed = input<boolean | number>(true);
  readonly cardSize = input('small');
  /** A pile, of which one card is seen. */
  readonly singleton = input(false, { transform: booleanAttribute });
  readonly horizontal = input(false, { transform: booleanAttribute });
  /**
   * Closes the grid to drops as well, since `accepts` asks for both flags.
   */
  readonly dragDisabled = input(false);
  /**
   * Refuses its own cards too when they are dropped back here.
   */
  readonly dropDisabled = input(false);
  /** When the grid lights up under a card; "others" leaves out its own cards. */
  readonly dropEffect = input<boolean | 'others'>(true);
  readonly imageFadeIn = input(false, { transform: booleanAttribute });
  readonly previewDisabled = input(false);
  readonly zoneLabel = input(true);
  /** Only grids of one type exchange cards. */
  readonly type = input('card');
  /** Labels each tile with its state, and logs the card under the pointer. */
  readonly debug = input(false, { transform: booleanAttribute });

  /**
   * Fires for a drop within this grid, even if the index is the same as before.
   */
  readonly itemIndexChanged = output<CardDrop>();
  /**
   * Fires on the grid that receives the card, not on the one that it left.
   */
  readonly itemIndexTransferred = output<CardDrop>();
  readonly itemDragStarted = output<GridCard>();
  readonly itemDragEnded = output<GridCard>();
  readonly hoverStarted = output();
  readonly hoverEnded = output();
  readonly itemTapped = output<CardGesture>();
  readonly itemPressed = output<CardGesture>();
  readonly itemContextMenu = output<CardGesture>();
  readonly itemCounterTapped = output<CardGesture>();
  /** A press or a right click on the counters. */
  readonly itemCounterPressed = output<CardGesture>();

  private readonly simulator = inject(SimulatorService);
  private readonly participants = inject(SimulationParticipantsService);
  private readonly previews = inject(PreviewPause);
  private readonly list = inject<CdkDropList<SimulatorZoneGridComponent>>(CdkDropList);
  private readonly host = hostElement();
  protected readonly status = inject(TableStatus);
  protected readonly drags = inject(DragObserver);
  protected readonly keyOf = cardKey;
  /**
   * Reads `host` at once, so it must stay below that field. The callback reads the input anew each
   * time.
   */
  protected readonly startDelay = dragStartDelay(this.host, () => !this.dragDisabled());

  /**
   * Whether the card over this grid started here or elsewhere; undefined while none is over it.
   */
  private readonly hover = signal<'own' | 'other' | undefined>(undefined);
  /**
   * Shared by all cards of the grid. Minus infinity keeps the first press from counting as a
   * repeat.
   */
  private lastPressAt = -Infinity;

  protected readonly label = computed(() => this.zoneRole() ?? this.zone());
  /**
   * With "others", a card from this grid leaves it dark and one from elsewhere lights it; with
   * true both do, with false neither.
   */
  protected readonly isLit = computed(() => {
    const [hover, effect] = [this.hover(), this.dropEffect()];
    return this.drags.isHeld() && (effect === 'others' ? hover === 'other' : effect && !!hover);
  });
  protected readonly hasPreviews = computed(
    () =>
      !this.previewDisabled() &&
      !this.previews.isPaused() &&
      !this.drags.dragging() &&
      !!this.status.showsPreviews(),
  );
  /** The CDK moves the tiles' elements during a drag, so changes of the list wait for its end. */
  protected readonly shown = linkedSignal<[readonly GridCard[], boolean], readonly GridCard[]>({
    // Both signals are sources, so letting go of the card recomputes the list and brings in
    // whatever `cards` became meanwhile.
    source: () => [this.cards(), this.drags.isHeld()],
    // A grid created during a drag has no previous value and takes the current cards.
    computation: ([cards, isHeld], previous) => (isHeld && previous ? previous.value : cards),
  });

  constructor() {
    const { list } = this;
    // The other grids find this component through the drop list: `enterPredicate` reads its type,
    // and `drop` its zone.
    list.data = this;
    list.orientation = 'mixed';
    list.autoScrollStep = 8;
    // `dropContainer` is the list that the card was dragged from, so this compares the types of
    // two grids.
    list.enterPredicate = ({ data, dropContainer }: CdkDrag<GridCard>) =>
      (dropContainer.data as SimulatorZoneGridComponent).type() === this.type() &&
      this.accepts(data);
    // `item.dropContainer` stays the starting list throughout the drag, so a card that comes back
    // home counts as "own" again.
    list.entered.subscribe(({ item }) =>
      this.setHover(item.dropContainer === list ? 'own' : 'other'),
    );
    list.exited.subscribe(() => this.setHover(undefined));
    list.dropped.subscribe((drop) => this.drop(drop));
    // Has to be called in the constructor, as it creates effects. The joined keys change with the
    // order but not when a card is merely turned or marked.
    slideTiles(
      this.host,
      () => this.shown().map(cardKey).join(),
      () => !!this.drags.dragging(),
    );
  }

  scrollToEnd(): void {
    this.host.scrollTo({ left: this.host.scrollWidth, behavior: 'smooth' });
  }

  /**
   * A card without a controller is open to whoever acts. A lent card answers to its borrower and
   * also to its owner.
   */
  protected isControllable({ controllerId, ownerId }: GridCard): boolean {
    const actingId = this.status.actingParticipantId();
    return !controllerId || controllerId === actingId || ownerId === actingId;
  }

  /**
   * The order of the checks decides: `revealed` beats `faceDown`, which beats `known` and the
   * grid's setting. With `cardsRevealed` at 2, indexes 0 and 1 show their faces and index 2
   * doesn't.
   */
  protected isRevealed(card: GridCard, index: number): boolean {
    if (card.revealed) return true;
    if (card.faceDown) return false;
    if (card.known?.includes(this.participants.getCurrentUserId())) return true;
    const revealed = this.cardsRevealed();
    return typeof revealed === 'number' ? index < revealed : revealed;
  }

  protected showsFaceInFlight(card: GridCard): boolean {
    return this.simulator.isCardVisible(card) || this.participants.isCardControlPassing(card);
  }

  /**
   * The CDK reports no entering for the list where a drag begins, so the hover is set by hand.
   */
  protected onDragStarted(card: GridCard): void {
    this.drags.started(card);
    this.setHover('own');
    this.itemDragStarted.emit(card);
  }

  protected onDragEnded(card: GridCard): void {
    this.drags.ended();
    this.itemDragEnded.emit(card);
  }

  protected logCard(card: GridCard, index: number): void {
    const face = this.isRevealed(card, index) ? 'REVEALED' : 'HIDDEN';
    console.warn('zone-card', this.zone(), this.zoneRole(), face, card);
  }

  /**
   * A press gets through on any card, while other gestures need control of it. The event is
   * stopped even when it is then ignored.
   */
  protected onGesture(event: Event, card: GridCard, emitter: OutputEmitterRef<CardGesture>): void {
    DomEvents.stopPropagation(event);
    if (this.drags.dragging() || (event.type !== 'press' && !this.isControllable(card))) return;
    if (event.type !== 'click') {
      const isRepeat = event.timeStamp - this.lastPressAt < PRESS_GATE_MS;
      // Stored for repeats too, which prolongs the gate: after a press at 1000 ms, events at 1150
      // and 1300 are both dropped, each being 150 ms after the last.
      this.lastPressAt = event.timeStamp;
      if (isRepeat) return;
    }
    emitter.emit({ card, zone: this.zone() });
  }

  protected onCounterGesture(event: Event, card: GridCard): void {
    const emitter = event.type === 'click' ? this.itemCounterTapped : this.itemCounterPressed;
    this.onGesture(event, card, emitter);
  }

  /**
   * A card without `can_exist_in` may go anywhere, one with an empty list nowhere.
   */
  private accepts({ can_exist_in }: GridCard): boolean {
    const isOpen = !this.dragDisabled() && !this.dropDisabled();
    return isOpen && (can_exist_in?.includes(this.zone()) ?? true);
  }

  private setHover(hover: 'own' | 'other' | undefined): void {
    // Compares with the old value, so it must run before `set`. Going from "own" to "other" emits
    // nothing.
    if (!hover !== !this.hover()) (hover ? this.hoverStarted : this.hoverEnded).emit();
    this.hover.set(hover);
  }

  private drop(
    drop: CdkDragDrop<SimulatorZoneGridComponent, SimulatorZoneGridComponent, GridCard>,
  ) {
    const { item, previousContainer, previousIndex, currentIndex, isPointerOverContainer } = drop;
    const isOwn = previousContainer === this.list;
    // The highest index that the card can take: in a grid of 5 cards it is 4 for one of them, and
    // 5 for a newcomer, who may go behind the last.
    const last = this.cards().length - (isOwn ? 1 : 0);
    const role = this.zoneRole();
    // Cleared before the checks, since a release outside the grid ends here too.
    this.setHover(undefined);
    // `accepts` is asked again because the inputs may have changed since the card entered, and a
    // card that never left its list wasn't checked.
    if (!isPointerOverContainer || !this.accepts(item.data)) return;
    // `currentIndex` counts in the frozen list, and `cards` may have shrunk since. If 5 cards
    // became 3, a move to index 4 within the grid is reported as 2.
    (isOwn ? this.itemIndexChanged : this.itemIndexTransferred).emit({
      data: item.data,
      from: previousContainer.data.zone(),
      to: this.zone(),
      source: previousIndex,
      target: this.singleton() ? 0 : Math.min(currentIndex, last),
      role: isRole(role) ? role : undefined,
    });
  }
}

/**
 * Can be put into a component's `imports` as it is, since Angular flattens nested arrays there.
 */
export const SimulatorZoneGridModule = [SimulatorZoneGridComponent] as const;
