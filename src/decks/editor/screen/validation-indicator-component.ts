/*
 * Maps the validation status to an icon, a title and a sentence, and explains more in a tooltip.
 * The status and the deck-wide problems come from DeckValidation, the format, the cards and their
 * violations from DeckView, and all that is shown is computed from these. A tap leads either to
 * the panel of problems or to the tooltip, depending on what there is to see.
 */
import { Component, computed, inject, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { alertCircle, checkmarkCircle, refreshCircleOutline } from 'ionicons/icons';
import { ALL_ZONES, getZoneName, hasViolations, zoneOf } from '#decks/core';
import { TooltipDirective } from '#ui';
import { Strings } from '#util';
import { DeckValidation, type ValidationStatus } from '../page/deck-validation';
import { DeckView } from '../page/deck-view';

/**
 * What one status looks like. The sentence is a function because the format is known only when it
 * is shown.
 */
interface Look {
  icon: string;
  title: string;
  text(format: string): string;
}

/**
 * Three statuses share this icon and title, as none of them says anything about legality. They
 * differ only in their sentence, and two of those ignore the format.
 */
const unknown = (text: Look['text']): Look => ({ icon: 'alert-circle', title: 'UNKNOWN', text });

/**
 * Being a Record over ValidationStatus, it must have an entry for each status: a new one won't
 * compile until it has a look here.
 */
const LOOKS: Record<ValidationStatus, Look> = {
  validating: {
    icon: 'refresh-circle-outline',
    title: 'VALIDATING',
    text: (format) => `Validating for ${format}, please wait...`,
  },
  illegal: {
    icon: 'alert-circle',
    title: 'NOT LEGAL',
    text: (format) => `Your deck is NOT legal in ${format}.`,
  },
  legal: {
    icon: 'checkmark-circle',
    title: 'LEGAL',
    text: (format) => `Your deck is LEGAL in ${format}.`,
  },
  unsupported: unknown((format) => `Validation NOT SUPPORTED for ${format}.`),
  'signed-out': unknown(() => 'Sign in to check this deck.'),
  unchecked: unknown(() => 'This deck has not been checked.'),
};

/** An icon that says whether the deck is legal in its format. */
@Component({
  selector: 'qv-validation-indicator',
  imports: [IonIcon, TooltipDirective],
  template: `
    <button
      #hint="tooltip"
      type="button"
      tooltip
      tooltipPosition="top"
      tooltipMobileEvent="click"
      [tooltipClickOutside]="true"
      [tooltipTitle]="look().title"
      [tooltipTemplate]="explanation"
      [class]="status()"
      [attr.aria-label]="look().title + ': ' + text()"
      (click)="handleClicked(hint)"
    >
      <ion-icon
        aria-hidden="true"
        [name]="look().icon"
        [class]="status() === 'validating' ? 'animate-spin-right animate-duration-2000' : ''"
      />
    </button>
    <ng-template #explanation>
      {{ text() }}
      @if (status() === 'illegal') {
        @if (hasProblems()) {
          <small>
            Details can be found at the bottom of<br />your screen, or on individual highlighted<br />cards
            with issues.
          </small>
        }
        @if (zones(); as names) {
          <small>Cards with issues are in: {{ names }}.</small>
        }
      }
    </ng-template>
  `,
  styles: `
    button {
      display: grid;
      place-items: center;
      width: 36px;
      height: var(--q-control-touch);
      padding: 0;
      border-radius: var(--q-round-m);
      background: none;
      color: var(--q-text-3);
      font-size: 22px;
      cursor: pointer;
    }
    .validating {
      color: var(--q-name);
    }
    .illegal {
      color: var(--q-down);
    }
    small {
      display: block;
      margin-top: var(--q-1);
    }
  `,
})
export class ValidationIndicatorComponent {
  readonly tapped = output();

  private readonly validation = inject(DeckValidation);
  private readonly view = inject(DeckView);

  /**
   * The service's own signal, not a copy. The template also uses its value as the button's CSS
   * class, so renaming a status means renaming the style too.
   */
  protected readonly status = this.validation.status;
  protected readonly look = computed(() => LOOKS[this.status()]);
  /**
   * For an illegal deck whose format reads "Modern" this is "Your deck is NOT legal in Modern." It
   * serves both the tooltip and the button's label for screen readers.
   */
  protected readonly text = computed(() =>
    this.look().text(Strings.capitalize(this.view.format())),
  );

  /** Whether there is a panel of problems. It lists none that are a single card's. */
  protected readonly hasProblems = computed(() => this.validation.problems().length > 0);
  /** The names of the zones in which the cards with violations lie. */
  protected readonly zones = computed(() => {
    // A zone is named once however many of its cards have violations, because `some` stops at the
    // first. The names keep the order of ALL_ZONES. With no such zone the result is an empty
    // string, and the template leaves the sentence out.
    const [deck, violations] = [this.view.populatedDeck(), this.view.violations()];
    return ALL_ZONES.filter((zone) =>
      zoneOf(deck, zone).some((card) => hasViolations(violations, zone, card)),
    )
      .map((zone) => getZoneName(zone))
      .join(', ');
  });

  constructor() {
    addIcons({ alertCircle, checkmarkCircle, refreshCircleOutline });
  }

  protected handleClicked(hint: TooltipDirective): void {
    this.tapped.emit();
    // While validating, the panel is opened even if it has no problems yet. An illegal deck whose
    // violations all belong to single cards has nothing to list there, so it gets the tooltip,
    // which names the zones instead.
    const opensPanel = this.status() === 'validating' || this.hasProblems();
    if (opensPanel) this.validation.showProblems();
    else hint.trigger();
  }
}
