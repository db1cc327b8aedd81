/*
 * Sets the players' histories side by side, one list for each player and one row for each
 * snapshot. The damageSource pipe compares a snapshot with its player and yields a seat index, or
 * a negative number when no badge is due. The host can take the focus, so the keyboard can scroll
 * a long history. Type sizes follow the width of a column: at 50 pixels a later row gets 36
 * percent of it, 18 pixels, and the cap of 25 pixels applies in wider ones.
 */
import { Component, input } from '@angular/core';
import { DamageSourcePipe, PlayerColorsPipe } from '../../game/pipes';
import type { LifeCounterPlayer } from '../../game/records';

/** Each player's life totals, oldest first, with a badge where a commander did the damage. */
@Component({
  selector: 'app-life-counter-history',
  imports: [DamageSourcePipe, PlayerColorsPipe],
  template: `
    @for (player of players(); track player.id) {
      <ol [attr.aria-label]="'Player ' + ($index + 1)" [style]="player | playerColors">
        @for (snapshot of player.history; track $index) {
          @let source = snapshot | damageSource: player;
          <li>
            <span class="life">{{ snapshot.life }}</span>
            @if (source >= 0) {
              <span
                class="badge"
                title="Commander damage"
                [style]="players()[source] | playerColors"
              >
                {{ snapshot.commanderDmg[source] }}
              </span>
            }
          </li>
        }
      </ol>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-auto-columns: minmax(0, 1fr);
      grid-auto-flow: column;
      grid-auto-rows: minmax(min-content, 100%);
      overflow-y: auto;
      border-top: 1px solid rgb(255 255 255 / 25%);
    }

    ol {
      margin: 0;
      padding: var(--q-2) 0;
      container-type: inline-size;
      list-style: none;
    }

    ol + ol {
      border-inline-start: 1px solid rgb(255 255 255 / 25%);
    }

    li {
      display: grid;
      grid-template-columns: 1fr auto 1fr;
      align-items: center;
      gap: 2px;
      font-size: min(25px, 36cqw);
      font-weight: 700;
    }

    li:first-child {
      font-size: min(40px, 56cqw);
    }

    .life {
      grid-column: 2;
      color: var(--player-on-black);
      -webkit-text-stroke: 0.5px color-mix(in srgb, var(--player-text) 30%, transparent);
    }

    .badge {
      justify-self: start;
      padding: 0 2px;
      border: 1px solid;
      border-radius: 4px;
      color: var(--player-on-black);
      font-size: 0.5em;
    }
  `,
  host: { role: 'region', 'aria-label': 'History', tabindex: '0' },
})
export class HistoryComponent {
  /**
   * Must hold the whole game in seat order. A source of 2 picks the badge's colours from
   * players()[2] and its figure from commanderDmg[2], so a filtered or sorted list would pair the
   * figure with the wrong player.
   */
  readonly players = input.required<readonly LifeCounterPlayer[]>();
}
