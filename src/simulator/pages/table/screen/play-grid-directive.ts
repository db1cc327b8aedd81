import { Directive, inject, input } from '@angular/core';
import { filter } from 'rxjs';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ZoneTarget } from '#simulator/core';
import { SimulatorZoneGridComponent } from '../grid/simulator-zone-grid-component';
import { CardPlay } from '../play/card-play';
import { ZoneEffects } from '../play/zone-effects';

/** Hands the gestures and drops of a zone grid to the rules of play. */
@Directive({ selector: 'qv-simulator-zone-grid[qvPlayGrid]' })
export class PlayGridDirective {
  /** Puts dropped cards at this end of the zone, wherever in the grid they land. */
  readonly dropAt = input<ZoneTarget>();
  /** Whether a long press shows the card at full size. */
  readonly pressEnabled = input(true);

  constructor() {
    const grid = inject(SimulatorZoneGridComponent);
    const play = inject(CardPlay);
    grid.itemTapped.subscribe((gesture) => play.onCardTapped(gesture));
    grid.itemPressed.subscribe((gesture) => this.pressEnabled() && play.onCardPressed(gesture));
    grid.itemContextMenu.subscribe((gesture) => play.onCardContextMenu(gesture));
    grid.itemCounterTapped.subscribe((gesture) => play.onCountersTapped(gesture));
    grid.itemCounterPressed.subscribe((gesture) => play.onCountersPressed(gesture));
    grid.itemIndexTransferred.subscribe((drop) => play.onZoneIndexTransfer(drop, this.dropAt()));
    grid.itemIndexChanged.subscribe((drop) => !this.dropAt() && play.onZoneIndexChange(drop));
    inject(ZoneEffects)
      .appended$.pipe(
        filter((zone) => grid.horizontal() && zone === grid.zone()),
        takeUntilDestroyed(),
      )
      .subscribe(() => grid.scrollToEnd());
  }
}
