/*
 * Times one rotation of a card in a simulation with four participants against plain copying and
 * hashing of the same state. `probe` first builds the table, moves 40 cards to the battlefield and
 * fills the log, then subscribes to the state, the zones and the roles, so that the taps are
 * measured with those listeners attached. The setup is done once and stays outside both
 * measurements.
 */
import '@angular/compiler';
import { createApplication } from '@angular/platform-browser';
import { provideStoredCards } from '#cards/core/testing';
import {
  ALL_ZONES,
  getReducedDeck,
  ROLES,
  SimulationParticipantsService,
  SimulationService,
  SimulatorService,
} from '#simulator/core';
import { tableDeck } from '#simulator/core/testing';
import { md5 } from '#util';
import { measure } from '../harness';

const LOG_LINES = 500;

async function probe(): Promise<{ ours: number; reference: number }> {
  const { injector } = await createApplication({ providers: [provideStoredCards([])] });
  const simulator = injector.get(SimulatorService);
  const simulations = injector.get(SimulationService);
  const participants = injector.get(SimulationParticipantsService);

  const table = simulations.create({
    deck: tableDeck(100),
    partId: 'own',
    source: 'deck',
    sourceId: '',
  });
  simulations.saveSimulationLocal(table);
  for (const id of ['b', 'c', 'd']) {
    simulations.addSimulationParticipant(table.id, { id, deck: getReducedDeck(tableDeck(100)) });
  }
  participants.initParticipants(table);
  simulator.keep();
  simulator.moveX('library', 'battlefield', 40);
  // Tests the length before each line, so that lines which the steps above may have logged count
  // towards the 500.
  while (simulator.gamelog().length < LOG_LINES) simulator.gamelogAppend('Moved to combat phase.');

  // Whenever the state emits, the deck and the state are written back to the simulation under the
  // id `own`, so this upkeep belongs to the setting in which a tap is timed.
  simulator.state$.subscribe((state) =>
    simulations.updateSimulationParticipant(table.id, {
      id: 'own',
      deck: simulator.getDeck(),
      state,
    }),
  );
  participants.actingParticipant$.subscribe();
  simulator.zoneMulliganedCards$.subscribe();
  for (const role of Object.values(ROLES)) simulator.zoneRole$('battlefield', role).subscribe();
  for (const zone of ALL_ZONES) {
    simulator.zone$(zone).subscribe();
    simulator.zone$(zone, 1).subscribe();
  }

  const tap = () => {
    // Each tap is an undo step of its own, which is the dearer case, on a log of the same length.
    Object.assign(simulator.current, { operation: 'other' }).gamelog.length = LOG_LINES;
    simulator.rotate(simulator.current.battlefield[0]);
  };
  const plain = () => {
    // The state is serialized twice and parsed twice, counting the parse below, and the text is
    // hashed once.
    const text = JSON.stringify(JSON.parse(JSON.stringify(simulator.current)));
    return [JSON.parse(text) as unknown, md5(text)];
  };
  return {
    ours: await measure(tap, { calls: 20 }),
    reference: await measure(plain, { calls: 20 }),
  };
}

declare global {
  var gameEngineProbe: typeof probe | undefined;
}
globalThis.gameEngineProbe = probe;
