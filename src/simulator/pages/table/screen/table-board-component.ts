/*
 * Supplies the board's template with the piles, the rows and a few yes-or-no answers about what to
 * offer. Cards come from ZoneViews, rules from the simulator and the card in motion from
 * DragObserver. The drop list group on the host connects the drop lists inside it, so that a card
 * can be dragged from one to another.
 */
import { CdkDropListGroup } from '@angular/cdk/drag-drop';
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { SimulatorService, STARTING_HAND_SIZE } from '#simulator/core';
import { mediaSignal, SearchBarComponent } from '#ui';
import { DragObserver } from '../grid/drag-observer';
import { SimulatorZoneGridModule } from '../grid/simulator-zone-grid-component';
import { ZoneViews } from '../play/zone-views';
import { TableStatus } from '../table-status';
import { BattlefieldControlsComponent } from './battlefield-controls-component';
import { PlayGridDirective } from './play-grid-directive';

/** Every place that a card can lie in: the piles, the active zone, the rows and the hand bar. */
@Component({
  selector: 'qv-table-board',
  imports: [
    BattlefieldControlsComponent,
    PlayGridDirective,
    SearchBarComponent,
    SimulatorZoneGridModule,
  ],
  hostDirectives: [CdkDropListGroup],
  templateUrl: './table-board-component.html',
  styleUrl: './table-board-component.css',
})
export class TableBoardComponent {
  protected readonly simulator = inject(SimulatorService);
  protected readonly status = inject(TableStatus);
  protected readonly views = inject(ZoneViews);
  protected readonly drags = inject(DragObserver);

  protected readonly rows = ['interactive', 'reference', 'mana'] as const;
  protected readonly isExtraWide = mediaSignal('>xl');
  protected readonly filterText = toSignal(this.simulator.libraryFilter$);

  /**
   * The entries hold the signals themselves, so the array is built once and its cards still stay
   * current. The stack passes its full merged list, the others just their top card.
   */
  protected readonly piles = [
    { zone: 'command', cards: this.views.topCardCommand },
    { zone: 'stack', cards: this.views.cardsStack },
    { zone: 'graveyard', cards: this.views.topCardGraveyard },
    { zone: 'exile', cards: this.views.topCardExile },
  ] as const;

  /**
   * Before the first mulligan the hand size still equals the starting size, so there is no pile
   * yet.
   */
  protected readonly hasMulliganPile = this.status.read(
    () =>
      this.status.activeZone() === 'hand' &&
      this.status.isResolvingMulligans() &&
      this.simulator.getMulliganHandSize() !== STARTING_HAND_SIZE,
  );
  protected readonly mayPutBack = this.status.read(
    () => this.simulator.getMulliganCardsRemain() > 0,
  );
  /**
   * Without a filter text this is false, even for an empty library.
   */
  protected readonly hasNoMatch = this.status.read(
    () =>
      !!this.filterText() &&
      !this.simulator.zone('library').some((card) => this.simulator.matchesLibraryFilter(card)),
  );
  /**
   * A library of one card has no separate bottom, so nothing is offered. The hover lingers briefly
   * after the pile is left, which gives time to move the card on to the offered place.
   */
  protected readonly offersLibraryBottom = computed(() => {
    const [bottom] = this.views.bottomCardLibrary();
    const dragged = this.drags.dragging();
    // With neither a card dragged nor a bottom card, undefined equals undefined here; the tests
    // for both below keep that from mattering.
    const isBottomDragged = dragged?.simulatorId === bottom?.simulatorId;
    return !!bottom && !!dragged && !isBottomDragged && this.views.handbarHover();
  });
}
