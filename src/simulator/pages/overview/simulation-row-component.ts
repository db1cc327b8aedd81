/*
 * Presents one simulation: its title, format and card images are computed from the required input
 * and follow it when it changes. The row alters nothing itself and passes requests to its parent
 * through outputs.
 */
import { Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { copyOutline, ellipsisVertical } from 'ionicons/icons';
import { CardImgComponent, DeckSummaryComponent } from '#cards/components';
import type { Simulation } from '#simulator/core';
import { ElapsedPipe } from '#ui';
import { titleOf } from './listed-simulations';

/** One table of the overview. */
@Component({
  selector: 'app-simulation-row',
  imports: [CardImgComponent, DeckSummaryComponent, ElapsedPipe, IonButton, IonIcon],
  templateUrl: './simulation-row-component.html',
  styleUrl: './simulation-row-component.css',
})
export class SimulationRowComponent {
  readonly simulation = input.required<Simulation>();
  readonly cached = input(false);
  readonly narrow = input(false);

  readonly resumed = output();
  readonly codeRequested = output<string>();
  readonly menuRequested = output();

  protected readonly title = computed(() => titleOf(this.simulation()));
  /**
   * The first participant's deck stands for the whole table; without participants or a deck this
   * is undefined.
   */
  protected readonly format = computed(() => this.simulation().participants[0]?.deck?.format);
  /**
   * Considers the first two participants only. A missing second card is left out, but the first
   * place is kept even when empty, so a table without participants gives `[undefined]`, not an
   * empty list.
   */
  protected readonly thumbnails = computed(() => {
    const [first, second] = this.simulation().participants.map(({ deck }) => deck?.featuredCard);
    return second ? [first, second] : [first];
  });

  constructor() {
    addIcons({ copyOutline, ellipsisVertical });
  }
}
