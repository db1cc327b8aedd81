/*
 * Shows the deck's name and its record, as a button that opens the edit pane if the viewer may
 * edit, and as plain text otherwise. Name and record are written once, in a shared template that
 * both branches place, so a change there reaches both. The record is reduced to one string, whose
 * emptiness decides whether it is drawn.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { create, listCircleOutline } from 'ionicons/icons';
import { ActiveDeckService } from '#decks/core';
import { DeckCommands } from '../page/deck-commands';
import { DeckView } from '../page/deck-view';

/** The deck's name with its Arena record. For its owner it opens the deck's details. */
@Component({
  selector: 'qv-deck-title',
  imports: [IonIcon, NgTemplateOutlet],
  template: `
    <h1>
      @if (view.canEdit()) {
        <button type="button" title="Edit details" (click)="commands.openEditPane()">
          <ion-icon name="create" aria-hidden="true" />
          <ng-container [ngTemplateOutlet]="deckName" />
          @if (view.isInventory()) {
            <ion-icon name="list-circle-outline" role="img" aria-label="Counts as inventory" />
          }
        </button>
      } @else {
        <ng-container [ngTemplateOutlet]="deckName" />
      }
    </h1>
    <ng-template #deckName>
      <span class="q-name q-cut" dir="auto">{{ view.name() }}</span>
      @if (deckRecord()) {
        <small>{{ deckRecord() }}</small>
      }
    </ng-template>
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
    h1,
    button {
      display: flex;
      align-items: center;
      gap: var(--q-2);
      min-width: 0;
      margin: 0;
      font-size: inherit;
      line-height: 1.3;
    }
    button {
      padding: 0;
      border-radius: var(--q-round-s);
      background: none;
      cursor: pointer;
    }
    ion-icon,
    small {
      flex: none;
      color: var(--q-text-2);
      font-size: var(--q-type-touch);
      font-weight: var(--q-weight-text);
    }
  `,
})
export class DeckTitleComponent {
  protected readonly commands = inject(DeckCommands);
  protected readonly view = inject(DeckView);

  /**
   * The service is needed for this stream alone, so it is injected in place. That works because
   * field initialisers run in an injection context.
   */
  private readonly record = toSignal(inject(ActiveDeckService).record$);
  /**
   * Before the first emission there is no record, and the empty object lets all three counts
   * default to 0. Zeros throughout give an empty string, which hides the element. Three wins and
   * one loss give "(3-1-0)": the draws are written even at 0.
   */
  protected readonly deckRecord = computed(() => {
    const { wins = 0, losses = 0, draws = 0 } = this.record() ?? {};
    return wins || losses || draws ? `(${wins}-${losses}-${draws})` : '';
  });

  constructor() {
    addIcons({ create, listCircleOutline });
  }
}
