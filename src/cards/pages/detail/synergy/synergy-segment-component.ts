/*
 * Arranges the synergies of the open card into titled groups for the template. Which card they
 * belong to is decided in the shared service, which follows the card detail; the class itself
 * doesn't read its card input.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import { CardSynergyListItemComponent, CardViewerService } from '#cards/components';
import type { Card } from '#cards/core';
import { LoadingSpinnerComponent, RequestFailedComponent } from '#ui';
import { CardSynergies } from './card-synergies';

@Component({
  selector: 'qv-synergy-segment',
  imports: [
    CardSynergyListItemComponent,
    IonButton,
    IonIcon,
    LoadingSpinnerComponent,
    RequestFailedComponent,
  ],
  templateUrl: './synergy-segment-component.html',
  styleUrl: '../section.css',
  styles: `
    :host {
      --qv-late: 1000ms;
      display: block;
    }
    .invitation {
      --qv-late: 2000ms;
    }
    .divider:first-child {
      margin-top: var(--q-4);
    }
    qv-card-synergy-list-item + qv-card-synergy-list-item {
      border-top: 1px solid var(--q-line);
    }
  `,
})
export class SynergySegmentComponent {
  protected readonly source = inject(CardSynergies);
  protected readonly viewer = inject(CardViewerService);

  readonly card = input.required<Card>();

  /**
   * Groups without entries are dropped, so three positive and no negative synergies leave one
   * heading. While loading or after a failure without entries the result is an empty array as
   * well, and only the status of the source tells these cases apart.
   */
  protected readonly groups = computed(() => {
    const { positive, negative } = this.source.synergies();
    return [
      { title: 'Positive Synergy With:', synergies: positive },
      { title: 'Negative Synergy With:', synergies: negative },
    ].filter(({ synergies }) => synergies.length);
  });

  constructor() {
    addIcons({ add });
  }
}
