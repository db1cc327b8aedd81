/*
 * Shows the buttons that a slid list row uncovers, and renders them only while the row is open.
 * The row gives the open state and the way to close it, and the view gives the deck, from which
 * `moves` derives the two zones and whether a copy may go to each. Moves go straight to the
 * controller, while the menu button only emits `more` and leaves the rest to the parent.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  arrowBack,
  arrowForward,
  chevronForward,
  ellipsisHorizontal,
  ellipsisVertical,
} from 'ionicons/icons';
import { switchMap } from 'rxjs';
import type { CardListItemComponent } from '#cards/components';
import { type DeckZone, getMoveFlags, getZoneVars, type WorkZone } from '#decks/core';
import { equal } from '#util';
import { DecklistViewController } from '../controller/decklist-view-controller';
import type { RowCard } from '../controller/zone-card';
import { DeckView } from '../page/deck-view';

/** The buttons behind a list row: they move one copy between two zones, or open the card's menu. */
@Component({
  selector: 'qv-sliding-options',
  imports: [IonIcon],
  template: `
    @if (isOpen()) {
      @let to = moves();
      <button type="button" class="close" aria-label="Close options" (click)="row().toggleSlider()">
        <ion-icon aria-hidden="true" name="chevron-forward" />
      </button>
      <button
        type="button"
        [attr.aria-label]="'Move one to ' + to.zoneLeftName"
        [disabled]="!to.canMoveLeft"
        (click)="controller.moveCard($event, to.zoneRight, to.zoneLeft, card(), 1)"
      >
        <ion-icon aria-hidden="true" name="arrow-back" />
        {{ to.zoneLeftName }}
      </button>
      <button
        type="button"
        [attr.aria-label]="'Move one to ' + to.zoneRightName"
        [disabled]="!to.canMoveRight"
        (click)="controller.moveCard($event, to.zoneLeft, to.zoneRight, card(), 1)"
      >
        <ion-icon aria-hidden="true" name="arrow-forward" />
        {{ to.zoneRightName }}
      </button>
      <button type="button" aria-label="Card actions" (click)="more.emit()">
        <ion-icon aria-hidden="true" ios="ellipsis-horizontal" md="ellipsis-vertical" />
      </button>
    }
  `,
  styles: `
    /* As wide while it is empty, since Ionic measures how far to slide beforehand. */
    :host {
      display: flex;
      gap: 2px;
      width: 185px;
      padding-block: var(--q-1);
    }
    button {
      display: grid;
      flex: 1;
      place-content: center;
      justify-items: center;
      gap: 2px;
      border-radius: var(--q-round-s);
      background: var(--q-lifted);
      color: var(--q-text);
      font: inherit;
      font-size: var(--q-type-small);
      cursor: pointer;
    }
    button:disabled {
      color: var(--q-text-off);
      cursor: default;
    }
    .close {
      flex: 0.7;
      background: none;
    }
    ion-icon {
      font-size: 18px;
      pointer-events: none;
    }
  `,
})
export class SlidingOptionsComponent {
  /**
   * The row component itself, not its data: the template calls its toggleSlider, and isOpen
   * follows its sliderOpen$.
   */
  readonly row = input.required<CardListItemComponent>();
  readonly card = input.required<RowCard>();
  readonly zone = input.required<DeckZone>();
  readonly more = output();

  private readonly view = inject(DeckView);
  protected readonly controller = inject(DecklistViewController);

  /**
   * If the row is replaced, switchMap leaves the old one's stream for the new one's. Until the
   * first value arrives the signal is undefined, which the template treats as closed. toObservable
   * reads the row in an effect, after this initializer, so the required input isn't asked for
   * before it is set.
   */
  protected readonly isOpen = toSignal(
    toObservable(this.row).pipe(switchMap((row) => row.sliderOpen$)),
  );
  /**
   * Each run builds a new object, which the default identity check would take for a change. With
   * `equal`, an edit that leaves the names and flags the same doesn't redraw the buttons.
   */
  protected readonly moves = computed(
    () => {
      const deck = this.view.deck();
      // The cast sets a precondition: the zone must be one that has a pair here, since the pair's
      // zones are read below without a check. The deck itself may be absent, and the format is
      // then undefined.
      const pair = getZoneVars(deck?.format)[this.zone() as WorkZone];
      return {
        ...pair,
        ...getMoveFlags(deck, this.zone(), this.card(), pair.zoneLeft, pair.zoneRight),
      };
    },
    { equal },
  );

  constructor() {
    // The template names its icons by string, so each has to be registered here first: arrowBack
    // serves "arrow-back". Of the two ellipses, iOS uses the horizontal one and Material Design
    // the vertical one.
    addIcons({ arrowBack, arrowForward, chevronForward, ellipsisHorizontal, ellipsisVertical });
  }
}
