/*
 * Draws the heading of a round with links that move between rounds. It holds no state of its own:
 * the links write the `round` query parameter, TournamentViewPage reads that from the URL, and the
 * new round comes back in through the inputs. Links stop at the current round. On round 1 of 3
 * there are links to 2 and 3; on round 2 the jump to the current round is left out, as the
 * following one is the same.
 */
import { Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { caretForwardSharp, chevronBackOutline, chevronForwardOutline } from 'ionicons/icons';
import { getCurrentRoundNumber, type Tournament, type TournamentRound } from '#tournaments/core';
import { getRoundBanner } from './view-rules';

/** Names the round that is shown, and links to its neighbours and to the current one. */
@Component({
  selector: 'app-round-bar',
  imports: [IonIcon, RouterLink],
  template: `
    @let number = round()?.roundNum ?? 0;
    <div>
      @if (number > 1) {
        <a aria-label="Previous round" [routerLink]="[]" [queryParams]="{ round: number - 1 }">
          <ion-icon name="chevron-back-outline" aria-hidden="true" />
        </a>
      }
    </div>
    <h2 aria-live="polite">
      {{ banner().prefix }} {{ banner().text }}
      @if (banner().suffix; as suffix) {
        <span>—{{ suffix }}</span>
      }
    </h2>
    <div class="end">
      @if (number <= current() - 2) {
        <a aria-label="Current round" [routerLink]="[]" [queryParams]="{ round: current() }">
          <ion-icon name="caret-forward-sharp" aria-hidden="true" />
        </a>
      }
      @if (number < current()) {
        <a aria-label="Following round" [routerLink]="[]" [queryParams]="{ round: number + 1 }">
          <ion-icon name="chevron-forward-outline" aria-hidden="true" />
        </a>
      }
    </div>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: 1fr auto 1fr;
      align-items: center;
      min-height: 52px;
      padding-inline: var(--q-1);
    }
    h2 {
      margin: 0;
      font-size: var(--q-type-touch);
      font-weight: var(--q-weight-strong);
    }
    span {
      color: var(--q-text-2);
      font-weight: var(--q-weight-text);
    }
    .end {
      display: flex;
      justify-content: end;
    }
    a {
      display: grid;
      place-items: center;
      width: var(--q-control-touch);
      height: var(--q-control-touch);
      border-radius: var(--q-round-m);
      color: var(--q-text);
      font-size: 20px;
    }
  `,
})
export class RoundBarComponent {
  readonly tourney = input.required<Tournament>();
  /**
   * May be absent. The template then counts from 0, which hides the link to a previous round.
   */
  readonly round = input<TournamentRound>();
  /**
   * Bears on the banner's suffix: a finished round reads 'Complete' among the pairings, but has no
   * suffix among the standings.
   */
  readonly segment = input<string | null>();

  /**
   * The upper limit for the links, taken from the tournament and not from the round on screen.
   */
  protected readonly current = computed(() => getCurrentRoundNumber(this.tourney()));
  protected readonly banner = computed(() =>
    getRoundBanner(this.tourney(), this.round(), this.segment()),
  );

  constructor() {
    // Registers the icons under the names that the template uses, so that chevronBackOutline is
    // found as 'chevron-back-outline'.
    addIcons({ caretForwardSharp, chevronBackOutline, chevronForwardOutline });
  }
}
