import { Component, inject, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { CardsQuery, CardsService, GAMES_MODES, type GamesMode } from '#cards/core';
import { TitleCasePipe } from '#ui';

/** Chooses whether the printings on paper, the digital ones or all are listed. */
@Component({
  selector: 'qv-select-games-mode',
  imports: [IonSelect, IonSelectOption, TitleCasePipe],
  template: `
    <ion-select
      aria-label="Show versions for"
      placeholder="Select versions"
      [class.is-on]="mode() !== 'all'"
      [interfaceOptions]="{ header: 'Show versions for' }"
      [value]="mode()"
      (ionChange)="choose($event.detail.value)"
    >
      @for (choice of modes; track choice) {
        <ion-select-option [value]="choice">{{ choice | titlecase }}</ion-select-option>
      }
    </ion-select>
  `,
  styleUrl: './choice.css',
})
export class SelectGamesModeComponent {
  private readonly cards = inject(CardsService);

  readonly gamesModeChanged = output<SelectGamesModeComponent>();

  protected readonly modes = GAMES_MODES;
  protected readonly mode = toSignal(inject(CardsQuery).selectGamesMode$, { requireSync: true });

  protected choose(mode: GamesMode): void {
    this.cards.updateGamesMode(mode);
    this.gamesModeChanged.emit(this);
  }
}
