/*
 * Binds a choice control to the games mode: the current mode comes in from CardsQuery, and a
 * chosen one goes out through CardsService. The component keeps no copy of the mode in between.
 */
import { Component, inject, output } from '@angular/core';
import { CardsQuery, CardsService, GAMES_MODES, type GamesMode } from '#cards/core';
import { signalOf } from '#platform';
import { ChoiceComponent } from '#ui';

/** Chooses whether the printings on paper, the digital ones or all are listed. */
@Component({
  selector: 'qv-select-games-mode',
  imports: [ChoiceComponent],
  template: `
    <qv-choice
      label="Show versions for"
      placeholder="Select versions"
      [class.is-on]="mode() !== 'all'"
      [options]="modes"
      [value]="mode()"
      (chosen)="choose($event)"
    />
  `,
  styleUrl: './choice.css',
})
export class SelectGamesModeComponent {
  private readonly cards = inject(CardsService);

  readonly gamesModeChanged = output<SelectGamesModeComponent>();

  protected readonly modes = GAMES_MODES;
  protected readonly mode = signalOf(inject(CardsQuery).selectGamesMode$);

  protected choose(mode: GamesMode): void {
    this.cards.updateGamesMode(mode);
    // Emitted after the update call, and carries the component itself instead of the new mode.
    this.gamesModeChanged.emit(this);
  }
}
