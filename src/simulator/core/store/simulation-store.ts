import { Service } from '@angular/core';
import { EntityStoreWithUI, type EntityUI } from '#platform';
import type { Simulation } from '../records';
import { isHosted } from '../rules';

export interface SimulationState {
  ui: { showCardTooltips?: boolean };
}

/** The tables played on this device and the hosted ones that it knows. */
@Service()
export class SimulationStore extends EntityStoreWithUI<Simulation, EntityUI, SimulationState> {
  constructor() {
    super(
      { ui: { showCardTooltips: true } },
      { name: 'simulation', uiDefaults: {}, shared: ['ui'] },
    );
  }

  /** The other tabs hear of a hosted table from the server, which may be ahead of this one. */
  override sharesEntity(simulation: Simulation): boolean {
    return !isHosted(simulation);
  }

  updateUI(ui: Partial<SimulationState['ui']>): void {
    this.update({ ui: { ...this.getValue().ui, ...ui } });
  }
}
