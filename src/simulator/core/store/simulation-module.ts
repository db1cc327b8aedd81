/*
 * Defines the back-end area whose address `SimulationClient` sends its requests to.
 */
import { backEndArea } from '#core';

export const SimulationModule = backEndArea('Simulation');
export const SimulationServiceAddress = SimulationModule.address;
