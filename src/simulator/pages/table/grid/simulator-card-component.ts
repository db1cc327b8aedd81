import { Component, computed, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { CardBlockComponent } from '#cards/components';
import { isRotatable } from '#cards/core';
import { PlatformService } from '#core';
import { SimulationParticipantsService, SimulatorService } from '#simulator/core';
import { TooltipDirective } from '#ui';
import { DomEvents } from '#util';
import { TableStatus } from '../table-status';
import type { GridCard } from './grid-events';

/** A card as it lies on the table, with its markers, note and counters. It fills its host. */
@Component({
  selector: 'qv-simulator-card',
  imports: [CardBlockComponent, IonIcon, TooltipDirective],
  templateUrl: './simulator-card-component.html',
  styleUrl: './simulator-card-component.css',
})
export class SimulatorCardComponent {
  readonly card = input.required<GridCard>();
  /** Whether it shows its face. */
  readonly revealed = input(true);
  readonly controllable = input(true);
  /** Whether it lies sideways. */
  readonly turned = input(false);
  readonly size = input('small');
  readonly imageFadeIn = input(false);
  readonly previewEnabled = input(false);
  /** A tap, a press or a right click on the counters. */
  readonly counterGesture = output<Event>();

  private readonly simulator = inject(SimulatorService);
  private readonly participants = inject(SimulationParticipantsService);
  protected readonly status = inject(TableStatus);
  protected readonly hasPointer = !inject(PlatformService).isTouch();

  protected readonly isUpsideDown = computed(
    () => !!this.card().flipped && isRotatable(this.card()),
  );
  protected readonly face = computed(() => (this.card().flipped && !this.isUpsideDown() ? 1 : 0));
  protected readonly isOwner = computed(
    () => this.card().ownerId === this.participants.getCurrentUserId(),
  );
  protected readonly mayAct = computed(() => this.controllable() && !this.status.isLocked());

  /** A method, since a handler that evaluates to false cancels the event, and with it the drag. */
  protected closePreview(preview: TooltipDirective): void {
    preview.tooltipActive = false;
  }

  protected turnFaceUp(event: Event): void {
    DomEvents.stopPropagation(event);
    this.simulator.turnFaceDown(this.card(), false);
  }

  protected stopRevealing(event: Event): void {
    DomEvents.stopPropagation(event);
    this.simulator.reveal(this.card(), false);
  }
}
