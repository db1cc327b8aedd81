/*
 * Renders hidden card images so that the browser fetches them ahead of need. The list follows the
 * participants' decks, and the sizes follow the device.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { debounceTime, map } from 'rxjs';
import { CardImgComponent } from '#cards/components';
import { SimulationParticipantsService } from '#simulator/core';
import { Arrays, distinctListBy } from '#util';
import { TableStatus } from '../table-status';

/** The opening hand's own images go first. */
const PRELOAD_DELAY_MS = 2000;

/** Loads the images of all decks at the table unseen, so that a drawn card shows at once. */
@Component({
  selector: 'qv-table-image-preloader',
  imports: [CardImgComponent],
  template: `
    @for (card of cards(); track card.id) {
      @for (size of sizes(); track size) {
        <qv-card-img [card]="card" [size]="size" [cached]="status.cached()" />
      }
    }
  `,
  host: { hidden: '' },
})
export class ImagePreloaderComponent {
  protected readonly status = inject(TableStatus);
  /**
   * Sixty different cards make 60 images on a mobile device and 120 elsewhere.
   */
  protected readonly sizes = computed(() =>
    this.status.isMobile() ? ['small'] : ['small', 'medium'],
  );

  /**
   * Unchanged decks are dropped before the debounce, so they do not restart the two seconds. Until
   * the first list arrives the signal is undefined, which the template's loop treats as empty.
   * Four copies of a card share an id and load once.
   */
  protected readonly cards = toSignal(
    inject(SimulationParticipantsService).currentParticipants$.pipe(
      map((participants) => participants.flatMap(({ deck }) => deck ?? [])),
      distinctListBy(['checksum', 'id']),
      debounceTime(PRELOAD_DELAY_MS),
      map((decks) => decks.flatMap(({ main, sb, command }) => [main, sb, command].flat())),
      map((cards) => Arrays.uniqueValuesByKey(cards, 'id')),
    ),
  );
}
