/*
 * Lists card synergies one per row and opens the full image of a card when it is tapped. The
 * parent supplies the rows and decides whether their scores react to a tap.
 */
import { Component, inject, input, output } from '@angular/core';
import { CardSynergyListItemComponent, CardViewerService } from '#cards/components';
import type { CardSynergy } from '#cards/core';

/** Scored cards or combinations. A tap on a card shows its image. */
@Component({
  selector: 'qv-synergy-rows',
  imports: [CardSynergyListItemComponent],
  template: `
    <div class="ruled">
      @for (synergy of synergies(); track synergy.oracle_ids.join()) {
        @if (editable()) {
          <qv-card-synergy-list-item
            [synergy]="synergy"
            (cardClicked)="viewer.viewFullImage($event)"
            (scoreClicked)="scoreClicked.emit($event)"
          />
        } @else {
          <qv-card-synergy-list-item
            [synergy]="synergy"
            (cardClicked)="viewer.viewFullImage($event)"
          />
        }
      }
    </div>
  `,
  styleUrl: './stats.css',
})
export class SynergyRowsComponent {
  /**
   * Rows are tracked by their joined ids, such as "a,b", so a combination should occur once per
   * list.
   */
  readonly synergies = input.required<readonly CardSynergy[]>();
  /** Makes the scores buttons. */
  readonly editable = input(false);
  /**
   * Fires only while `editable` is set, since the other branch of the template does not listen for
   * score taps.
   */
  readonly scoreClicked = output<CardSynergy>();

  protected readonly viewer = inject(CardViewerService);
}
