/*
 * Gathers what the floating buttons need from the game into one computed object, and handles two
 * gestures itself: looking at the top of the library and asking for a life total. Looking goes
 * through ZoneViews when the count is known and through the actions service when it is not. The
 * life prompt hangs on listeners of the host element, set up once in the constructor.
 */
import { Component, computed, inject, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ControlQuantityComponent } from '#collection/components';
import { SimulatorInteractionService, SimulatorService, STARTING_HAND_SIZE } from '#simulator/core';
import { hostElement, mediaSignal } from '#ui';
import { DomEvents } from '#util';
import { SimulatorActionsService } from '../../actions/simulator-actions-service';
import { TableMenus } from '../menus/table-menus';
import { ZoneViews } from '../play/zone-views';
import { GameReset } from '../session/game-reset';
import { TableStatus } from '../table-status';
import { TableTurns } from '../turns/table-turns';
import { PhaseBarComponent } from './phase-bar-component';
import { TableButtonComponent } from './table-button-component';

/** The buttons that stand over the board. */
@Component({
  selector: 'qv-floating-controls',
  imports: [ControlQuantityComponent, IonButton, IonIcon, PhaseBarComponent, TableButtonComponent],
  templateUrl: './floating-controls-component.html',
  styleUrl: './floating-controls-component.css',
  host: { '[class.above-hand-bar]': 'status.isHandbarActive()' },
})
export class FloatingControlsComponent {
  protected readonly simulator = inject(SimulatorService);
  protected readonly interaction = inject(SimulatorInteractionService);
  protected readonly actions = inject(SimulatorActionsService);
  protected readonly status = inject(TableStatus);
  protected readonly views = inject(ZoneViews);
  protected readonly turns = inject(TableTurns);
  protected readonly menus = inject(TableMenus);
  protected readonly resets = inject(GameReset);

  private readonly isWideOrTall = mediaSignal('>=md, >=hsm');
  /**
   * Smaller screens leave out 4 and 6 to save room.
   */
  protected readonly lookCounts = computed(() =>
    this.isWideOrTall() ? [1, 2, 3, 4, 5, 6, 7] : [1, 2, 3, 5, 7],
  );
  /** The look-at list closes when the view changes. */
  protected readonly isLookListOpen = linkedSignal({
    source: this.status.activeZone,
    // The computation ignores the zone's value: any change of it resets the list to closed. The
    // signal stays writable in between, which look() uses.
    computation: () => false,
  });

  protected readonly game = this.status.read(() => {
    const { simulator, interaction } = this;
    const handSize = simulator.getMulliganHandSize();
    // Undo and redo are both off on a hosted table and while mulligans are resolved, whatever the
    // interaction service would answer.
    const hasHistory = !this.status.isHosted() && !this.status.isResolvingMulligans();
    return {
      life: simulator.life,
      canUndo: hasHistory && interaction.canUndo(simulator),
      canRedo: hasHistory && interaction.canRedo(simulator),
      hasLibrary: simulator.hasCards('library'),
      hasRotated: simulator.areAnyRotated('battlefield'),
      isLooking: this.status.isLibraryFiltered() || this.status.libraryVisibleCount() > 0,
      handIcon: simulator.getZoneConfig('hand')?.iconSrc,
      handSize,
      isHandSmaller: handSize < STARTING_HAND_SIZE,
      canMulligan: simulator.canMulligan(),
      canKeep: simulator.canKeep(),
    };
  });

  constructor() {
    // Captured, since the quantity control keeps its presses from bubbling.
    const promptLife = (event: Event) => {
      // The listener sees the presses of the whole host, so those outside the life control must
      // pass untouched.
      if (!(event.target as Element).closest('.life')) return;
      // Stopped before the lock is tested, so on a locked table the press opens no prompt and does
      // not reach the quantity control either.
      DomEvents.stopPropagation(event);
      if (!this.status.isLocked())
        void this.actions.promptLifeTotal(this.status.actingParticipant());
    };
    for (const type of ['press', 'contextmenu'])
      hostElement().addEventListener(type, promptLife, true);
  }

  /** Without a count, the player is asked for one. */
  protected look(count?: number): void {
    // Closed here as well, since a look within the current zone does not change the view.
    this.isLookListOpen.set(false);
    // look(3) shows three cards at once; undefined and 0 both lead to the question.
    if (count) this.views.setLibraryVisibleCount(count);
    else void this.actions.setScryAmount();
  }
}
