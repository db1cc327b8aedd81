/*
 * Reads the tables and the tooltip setting from `SimulationStore` as streams.
 */
import { inject, Service } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { EntityQuery } from '#platform';
import { shareDistinct } from '#util';
import type { Simulation } from '../records';
import { type SimulationState, SimulationStore } from './simulation-store';

@Service()
export class SimulationQuery extends EntityQuery<Simulation, SimulationState> {
  /**
   * A missing setting counts as on.
   */
  readonly selectShowCardToolTips$ = this.select(({ ui }) => ui?.showCardTooltips ?? true).pipe(
    shareDistinct(),
  );

  constructor() {
    super(inject(SimulationStore));
  }

  /**
   * Emits undefined while no stored table has the code, and the first match if several do.
   */
  selectByCode(code: string): Observable<Simulation | undefined> {
    return this.selectAll({ filterBy: (simulation) => simulation.code === code }).pipe(
      map(([first]) => first),
    );
  }
}
