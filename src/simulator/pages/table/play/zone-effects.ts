import { inject, Injectable } from '@angular/core';
import { delay, map, Subject, type Subscription } from 'rxjs';
import { getDefaultCounters, getSuspendAmount } from '#cards/core';
import { SimulatorService, type SimulatorZone, type ZoneTransfer } from '#simulator/core';
import { TableSheets } from '../../actions/table-sheets';
import { upFace } from '../card-facts';

const EFFECT_DELAY_MS = 100;

/** What happens by itself a moment after a card has changed zones. */
@Injectable()
export class ZoneEffects {
  private readonly simulator = inject(SimulatorService);
  private readonly sheets = inject(TableSheets);
  private readonly appended = new Subject<SimulatorZone>();

  /** A zone that a card was put into without a drop position; its panel scrolls to the end. */
  readonly appended$ = this.appended.asObservable();

  follow(): Subscription {
    return this.simulator.zoneTransfer$
      .pipe(
        map((transfer) => {
          const { version } = this.simulator.current;
          return this.sheets.forThisDeal(() => this.apply(transfer, version));
        }),
        delay(EFFECT_DELAY_MS),
      )
      .subscribe((apply) => apply());
  }

  /** @param version The state's when the card moved: undoing the move undoes its effect too. */
  private apply({ card: { simulatorId }, to, type }: ZoneTransfer, version: number): void {
    if (type === 'zone') this.appended.next(to);
    if (to !== 'battlefield' && to !== 'exile') return;
    // It may have moved on already. Counters on a face-down card would give it away.
    const card = this.simulator.zone(to).find((other) => other.simulatorId === simulatorId);
    if (!card || card.faceDown) return;
    const count = to === 'exile' ? getSuspendAmount(card) : getDefaultCounters(card, upFace(card));
    if (!(count > 0)) return;
    const add = () => this.simulator.setCounters(card, count);
    if (this.simulator.current.version === version) this.simulator.inLastStep(add);
    else add();
  }
}
