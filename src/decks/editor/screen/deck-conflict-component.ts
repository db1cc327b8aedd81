import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { combineLatest, debounceTime, map } from 'rxjs';
import { SyncState } from '#core';
import { ActiveDeckService, countZone, DecksService, ZonenamePipe } from '#decks/core';
import { SyncResolutionCenterComponent } from '#shell/services';
import { DeckCommands } from '../page/deck-commands';
import { describeConflict } from '../page/describe-conflict';

const SETTLING_MS = 100;

/** The conflict panel of the active deck, with what differs in each zone. */
@Component({
  selector: 'qv-deck-conflict',
  imports: [IonButton, SyncResolutionCenterComponent, ZonenamePipe],
  templateUrl: './deck-conflict-component.html',
  styleUrl: './deck-conflict-component.css',
})
export class DeckConflictComponent {
  private readonly active = inject(ActiveDeckService);
  private readonly commands = inject(DeckCommands);

  protected readonly decks = inject(DecksService);
  protected readonly countZone = countZone;
  protected readonly kinds = ['added', 'removed', 'changed'] as const;

  protected readonly context = toSignal(
    combineLatest([
      this.active.deck$,
      this.active.head$,
      this.active.dirty$,
      this.active.modified$,
    ]).pipe(
      debounceTime(SETTLING_MS),
      map(([current, head, dirty, modified]) => ({
        ...describeConflict(current, head),
        current,
        head,
        modified,
        equivalent: !dirty,
        state: SyncState.Obsolete,
        type: 'deck',
      })),
    ),
  );

  protected openDiff(): void {
    this.commands.openEditPane('changes');
  }
}
