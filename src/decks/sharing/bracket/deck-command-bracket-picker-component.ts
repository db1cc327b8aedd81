/*
 * Shows a deck's bracket on a button and lets the user read the details or set a tier. Two signals
 * follow the deck id: `tier`, which the user chose, and `bracket`, which was stored for the deck.
 * `label` and `title` combine them. A chosen tier goes to `DecksService` and comes back through
 * the deck query, so nothing is set locally.
 */
import { AsyncPipe, NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonModal } from '@ionic/angular/ion-modal';
import { addIcons } from 'ionicons';
import { alertCircle, alertCircleOutline, close } from 'ionicons/icons';
import { map, of, switchMap } from 'rxjs';
import { AuthService } from '#core';
import { BRACKET_OPTIONS, type DeckBracketTag, DecksService, DEFAULT_BRACKET } from '#decks/core';
import {
  ChoiceComponent,
  ContentScrollPipe,
  LoadingSpinnerComponent,
  mediaSignal,
  NotificationBlockComponent,
  ScrollHintComponent,
  TitleCasePipe,
  TooltipDirective,
  TourStepDirective,
} from '#ui';
import { type Nil, Numbers } from '#util';
import { BracketCriteriaComponent } from './bracket-criteria-component';

/**
 * A button with a deck's commander bracket, which opens the details and the choice of a tier. It
 * shows the bracket that `validateDeckBracket` last stored, and never asks for one itself.
 */
@Component({
  selector: 'qv-deck-command-bracket-picker',
  imports: [
    AsyncPipe,
    BracketCriteriaComponent,
    ChoiceComponent,
    ContentScrollPipe,
    IonButton,
    IonContent,
    IonIcon,
    IonModal,
    LoadingSpinnerComponent,
    NgTemplateOutlet,
    NotificationBlockComponent,
    ScrollHintComponent,
    TitleCasePipe,
    TooltipDirective,
    TourStepDirective,
  ],
  templateUrl: './deck-command-bracket-picker-component.html',
  styleUrl: './deck-command-bracket-picker-component.css',
})
export class DeckCommandBracketPickerComponent {
  readonly deckId = input<string | Nil>();
  /** Whether an assessment is under way. */
  readonly loading = input(false, { transform: booleanAttribute });
  readonly showChangeBracket = input(false, { transform: booleanAttribute });
  readonly showSearchTags = input(true, { transform: booleanAttribute });
  /**
   * In tooltip mode `open` does nothing, and the modal stays closed.
   */
  readonly displayMode = input<'modal' | 'tooltip'>('modal');
  readonly tagClicked = output<DeckBracketTag>();

  private readonly decks = inject(DecksService);
  /**
   * Required queries throw when read before the view exists, so `dismiss` and `chooseTier` cannot
   * be called from the constructor.
   */
  private readonly tooltip = viewChild.required(TooltipDirective);
  private readonly choice = viewChild.required(ChoiceComponent);
  /**
   * `toObservable` emits from an effect and not at once. Until then `tier` is 0 and `bracket` is
   * undefined.
   */
  private readonly deckId$ = toObservable(this.deckId);

  protected readonly auth = inject(AuthService);
  protected readonly isNarrow = mediaSignal('<=xs');
  protected readonly isWide = mediaSignal('>sm');
  protected readonly isOpen = signal(false);
  protected readonly expanded = signal<Record<string, boolean>>({});
  protected readonly bracketTags = toSignal(this.decks.loadBracketTags$());
  protected readonly tiers = BRACKET_OPTIONS.map(({ value }) => value);
  /**
   * A tier that is not among the options is shown as it is.
   */
  protected readonly nameOfTier = (tier: string) =>
    BRACKET_OPTIONS.find(({ value }) => value === tier)?.name ?? tier;

  /** The tier that the user chose; 0 leaves it to be detected. */
  protected readonly tier = toSignal(
    this.deckId$.pipe(
      switchMap((id) => (id ? this.decks.query.selectEntity(id) : of(undefined))),
      map((deck) => Numbers.ensureInteger(deck?.details?.tier)),
    ),
    { initialValue: 0 },
  );
  /**
   * `switchMap` leaves the former deck when the id changes. A deck with no stored bracket gets the
   * default, so undefined means that nothing has arrived yet.
   */
  protected readonly bracket = toSignal(
    this.deckId$.pipe(
      switchMap((id) => this.decks.query.getDeckUI$(id)),
      map((ui) => ui?.bracket ?? DEFAULT_BRACKET),
    ),
  );

  /**
   * A chosen tier of 3 gives "Bracket 3". Without one, a stored tier of 2 gives "Est. Bracket 2",
   * or "E. Bracket 2" on a narrow screen, and a missing tier shows as X.
   */
  protected readonly label = computed(() => {
    if (this.tier()) return `Bracket ${this.tier()}`;
    return `${this.isNarrow() ? 'E.' : 'Est.'} Bracket ${this.bracket()?.tier || 'X'}`;
  });
  /**
   * A bracket without a tier falls back to the chosen tier, or else to the bracket's name. "Est."
   * marks a tier that the user did not choose.
   */
  protected readonly title = computed(() => {
    const bracket = this.bracket();
    if (!bracket) return 'Loading...';
    if (!bracket.tier) return `Bracket: ${this.tier() || bracket.name}`;
    return `${this.tier() ? '' : 'Est. '}Bracket: ${bracket.tier} - ${bracket.name}`;
  });

  constructor() {
    addIcons({ alertCircle, alertCircleOutline, close });
  }

  open(): void {
    if (this.displayMode() === 'modal') this.isOpen.set(true);
  }

  /**
   * Closes both the tooltip and the modal, so callers need not know which of them is showing.
   */
  dismiss(): void {
    this.tooltip().dismiss();
    this.isOpen.set(false);
  }

  updateTier(value: string | number): void {
    // The service takes undefined but not null for a missing id, hence the conversion.
    this.decks.updateTier({ id: this.deckId() ?? undefined }, value);
  }

  protected chooseTier(): void {
    // The tooltip goes first, so that it does not stay up beside the choice.
    this.tooltip().dismiss();
    void this.choice().open();
  }

  protected searchBy(tag: DeckBracketTag): void {
    // Closes before it emits, so that a listener can show search results without the details on
    // top.
    this.dismiss();
    this.tagClicked.emit(tag);
  }
}

/**
 * Component `imports` accept nested arrays, so this can be listed there like a module.
 */
export const DeckCommandBracketPickerModule = [DeckCommandBracketPickerComponent] as const;
