import { Service } from '@angular/core';
import { EntityStoreWithUI, type EntityUI } from '#platform';
import type { Simulation } from '../records';

export interface SimulationState {
  ui: { showCardTooltips?: boolean };
}

/** The tables played on this device and the hosted ones that it knows. */
@Service()
export class SimulationStore extends EntityStoreWithUI<Simulation, EntityUI, SimulationState> {
  constructor() {
    super({ ui: { showCardTooltips: true } }, { name: 'simulation', uiDefaults: {} });
  }

  updateUI(ui: Partial<SimulationState['ui']>): void {
    this.update({ ui: { ...this.getValue().ui, ...ui } });
  }
}
