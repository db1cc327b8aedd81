/** The prefix of every resource of the simulator on the live channel. */
export const SIMULATOR_PREFIX = 'simulator.state';

export const participantsId = (simulationId: string) => `${simulationId}.participants`;

export const participantId = (simulationId: string, id: string) =>
  `${participantsId(simulationId)}.${id}`;
