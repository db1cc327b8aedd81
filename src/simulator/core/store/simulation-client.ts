/*
 * Maps each request onto a path below the address of the simulation area. It keeps no replies;
 * `SimulationService` puts fetched tables into the store.
 */
import { Service } from '@angular/core';
import type { Observable } from 'rxjs';
import { type DocResult, type PagedResult, RestApi } from '#core';
import type { Simulation, StartingHandRecord } from '../records';
import { SimulationServiceAddress } from './simulation-module';

/** The simulation area of the back end. Every path needs sign-in, and failures reach the caller. */
@Service()
export class SimulationClient {
  private readonly api = new RestApi(SimulationServiceAddress);

  /**
   * Fetches a single page, page 0 unless told otherwise, so a longer list takes further calls.
   */
  getUserSimulations(userId: string, page = 0): Observable<PagedResult<Simulation>> {
    return this.api.get(['users', userId, 'simulation'], { query: { page } });
  }

  getSimulationByCode(code: string): Observable<DocResult<Simulation>> {
    return this.api.get(['simulation', code]);
  }

  saveStartingHand(record: StartingHandRecord): Observable<DocResult<unknown>> {
    return this.api.post(['stats', 'starting-hands', 'simulator'], record);
  }
}
