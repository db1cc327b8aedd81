import '@angular/compiler';
import { createApplication } from '@angular/platform-browser';
import { isObservable } from 'rxjs';
import { buildCard, provideStoredCards } from '#cards/core/testing';
import { AuthService } from '#core';
import { ActiveDeckService, createEmptyDeck, type DeckCard, DecksService } from '#decks/core';
import { measure } from '../harness';

const OWNER = crypto.randomUUID();
const TYPES = ['Creature — Elf', 'Instant', 'Sorcery', 'Artifact', 'Enchantment', 'Land'];

const cards = Array.from({ length: 250 }, (_, index) =>
  buildCard({
    id: crypto.randomUUID(),
    oracle_id: crypto.randomUUID(),
    name: `Card ${(index * 97) % 250}`,
    mana_cost: `{${index % 6}}{${'WUBRG'[index % 5]}}`,
    type_line: TYPES[index % TYPES.length],
    oracle_text: 'Kicker {1}{R}\nWhen this enters, draw a card.\n{2}{G}, {T}: Untap target land.',
    prices: { tcgplayer: { prices: { low: 1, market: index, high: 300 } } },
    queried: new Date(),
  }),
);

function deckOf(size: number) {
  const main = cards.slice(0, size).map(({ id, oracle_id }, index): DeckCard => {
    const details = { added: new Date(), ...(index % 4 === 0 && { tags: [`tag ${index % 5}`] }) };
    return { id, oracle_id, refId: crypto.randomUUID(), quantity: 1, details };
  });
  const saved = { source: 'user', sourceId: OWNER, version: 1 };
  return createEmptyDeck({ ...saved, id: crypto.randomUUID(), format: 'modern', main });
}

/** A tap is a task of its own. Begun from the last edit's timer, ours would be held back by 4 ms. */
function nextTask(): Promise<unknown> {
  const { port1, port2 } = new MessageChannel();
  port2.postMessage(null);
  return new Promise((resolve) => (port1.onmessage = resolve));
}

/** Opens a deck among others with every stream watched, and gives the work of one more copy. */
async function openAmong(count: number): Promise<() => Promise<void>> {
  const { injector } = await createApplication({ providers: [provideStoredCards(cards)] });
  await injector.get(AuthService).ready();
  const decks = injector.get(DecksService);
  const deck = deckOf(cards.length);
  decks.storeDecks([deck, ...Array.from({ length: count - 1 }, () => deckOf(60))]);
  decks.store.setActive(deck.id);

  const active = injector.get(ActiveDeckService);
  for (const stream of Object.values(active).filter(isObservable)) stream.subscribe();
  let onStats = () => {};
  active.stats$.subscribe(() => onStats());
  const nextStats = () => new Promise<void>((resolve) => (onStats = resolve));
  await nextStats();

  let turn = 0;
  return async () => {
    await nextTask();
    const done = nextStats();
    decks.updateDeckCardQuantityDifference(deck.id, 'main', deck.main[turn++ % cards.length]!, 1);
    return done;
  };
}

/** The median milliseconds of one edit among each number of decks, until the statistics are out. */
async function probe(counts: number[]): Promise<number[]> {
  const edits = [];
  for (const count of counts) edits.push(await openAmong(count));
  const times = counts.map((): number[] => []);
  // In turns, so that a busy spell of the machine falls on all alike.
  for (let round = 0; round < 15; round++) {
    for (const [index, edit] of edits.entries()) times[index]?.push(await measure(edit));
  }
  return times.map((medians) => medians.sort((a, b) => a - b)[medians.length >> 1] ?? NaN);
}

declare global {
  var activeDeckProbe: typeof probe | undefined;
}
globalThis.activeDeckProbe = probe;
