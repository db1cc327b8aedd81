import { Component, inject } from '@angular/core';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { SynergyQueryService } from '#cards/components';
import { NavFiltersComponent } from '#ui';
import { CardSynergies } from './card-synergies';

const SUB_HEADER = 'Choose how to filter displayed synergies.';

@Component({
  selector: 'qv-synergy-filters',
  imports: [IonSelect, IonSelectOption, NavFiltersComponent],
  template: `
    <qv-nav-filters background="false" lines="false">
      @for (select of selects; track select.dialog.header) {
        @if (select.isOffered()) {
          <ion-select
            [attr.aria-label]="select.dialog.header"
            [class.is-on]="select.mode() !== 'all'"
            [interfaceOptions]="select.dialog"
            [placeholder]="select.placeholder"
            [value]="select.mode()"
            (ionChange)="select.mode.set($event.detail.value)"
          >
            @for (choice of select.choices; track choice.value) {
              <ion-select-option [value]="choice.value">{{ choice.title }}</ion-select-option>
            }
          </ion-select>
        }
      }
    </qv-nav-filters>
  `,
  styleUrls: ['../filter-bar.css', '../widgets/choice.css'],
})
export class SynergyFiltersComponent {
  private readonly synergies = inject(CardSynergies);

  protected readonly selects = [
    {
      dialog: { header: 'Collection Synergy Mode', subHeader: SUB_HEADER },
      placeholder: 'All',
      choices: SynergyQueryService.COLLECTION_MODES,
      mode: this.synergies.collectionMode,
      isOffered: () => true,
    },
    {
      dialog: { header: 'Deck Synergy Mode', subHeader: SUB_HEADER },
      placeholder: 'Any',
      choices: SynergyQueryService.DECK_MODES,
      mode: this.synergies.deckMode,
      isOffered: this.synergies.isDeckOpen,
    },
  ];
}
