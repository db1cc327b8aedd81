/*
 * Derives what a set's header shows from its inputs through computed signals, so the release text,
 * the progress and the statistics follow the family, the counted cards and the owned copies
 * without any calls from outside. Prices and their configuration come from the injected price
 * context. The component changes no state itself: a press on its actions or on sharing leaves
 * through an output for the parent to handle.
 */
import { Component, computed, inject, input, LOCALE_ID, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown, share, shareSocial } from 'ionicons/icons';
import { NavHeaderComponent, NavHeaderIconComponent } from '#shell/frame';
import { CardIndicatorsComponent, DeckSummaryComponent, SetImgComponent } from '#cards/components';
import { type Card, getCardStats, PriceContext } from '#cards/core';
import { AuthService } from '#core';
import { type OwnedCopies } from '#collection/components';
import { releaseOf, type SetFamily } from './set-family';
import { progressOf } from './set-groups';

/** Presents a set: its symbol, its relatives, and the figures of the cards that count. */
@Component({
  selector: 'app-set-header',
  imports: [
    CardIndicatorsComponent,
    DeckSummaryComponent,
    IonButton,
    IonIcon,
    NavHeaderComponent,
    NavHeaderIconComponent,
    RouterLink,
    SetImgComponent,
  ],
  templateUrl: './set-header-component.html',
  styleUrl: './set-header-component.css',
})
export class SetHeaderComponent {
  readonly family = input.required<SetFamily>();
  readonly counted = input.required<readonly Card[]>();
  readonly owned = input.required<OwnedCopies>();
  /** Whether the cards have loaded. Until then, figures would claim that the set is empty. */
  readonly loaded = input(false);
  readonly mobile = input(false);

  readonly actionsClicked = output();
  readonly shareClicked = output();

  private readonly locale = inject(LOCALE_ID);
  private readonly prices = inject(PriceContext);

  /**
   * Without an initial value this is undefined until the service first emits, so an unknown state
   * is falsy like a signed-out one.
   */
  protected readonly isSignedIn = toSignal(inject(AuthService).isAuthenticated$);
  protected readonly release = computed(() => releaseOf(this.family().set, this.locale));
  protected readonly progress = computed(() => progressOf(this.counted(), this.owned()));
  /**
   * Undefined until there are exchange rates and the cards have loaded. Both are signals, so the
   * figures appear by themselves once the later of the two arrives, and are worked out again when
   * cards, rates or configuration change.
   */
  protected readonly stats = computed(() => {
    const rates = this.prices.rates();
    if (!rates || !this.loaded()) return undefined;
    return getCardStats(this.counted(), { config: this.prices.config(), rates });
  });

  constructor() {
    addIcons({ chevronDown, share, shareSocial });
  }
}
