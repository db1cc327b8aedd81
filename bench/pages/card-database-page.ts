/*
 * Puts a probe on the page's global object, with which a caller can fill the card store with
 * generated records and time reading them back. `store` writes cards under ids that derive from
 * their index alone, and `read` rebuilds the same ids, so a `store` of at least as many cards must
 * come first. Both share one `CardPopulater`, which is created while the module loads.
 */
import '@angular/compiler';
import { createApplication } from '@angular/platform-browser';
import { lastValueFrom } from 'rxjs';
import { type Card, CardPopulater } from '#cards/core';
import { buildCard } from '#cards/core/testing';

const FORMATS = Array.from({ length: 20 }, (_, index) => `format${index}`);
const SIZES = ['small', 'normal', 'large', 'png', 'art_crop', 'border_crop'];

/**
 * Index 42 gives `00000042-0000-4000-8000-000000000000`, which has the form of a UUID and is the
 * same on each call.
 */
const idOf = (index: number) => `${String(index).padStart(8, '0')}-0000-4000-8000-000000000000`;

/** About 3 kB, like a real record. */
function cardOf(index: number): Card {
  const id = idOf(index);
  const link = (kind: string) => [kind, `https://cards.example/${kind}/front/${id}.jpg?1700000000`];
  const prices = { low: index, market: 1.5, mid: 2.5, high: 3.5 };
  const card = buildCard({
    id,
    name: `Card ${index}`,
    collector_number: String(index),
    oracle_text: 'Whenever this creature attacks, draw a card. '.repeat(5),
    legalities: Object.fromEntries(FORMATS.map((format) => [format, 'legal'])),
    prices: { tcgplayer: { prices, prices_foil: { ...prices } } },
    purchase_uris: Object.fromEntries(['tcgplayer', 'cardmarket', 'cardhoarder'].map(link)),
    rulings: [1, 2].map((day) => ({ date: `2020-01-0${day}`, text: 'It does so. '.repeat(20) })),
  });
  const image_uris = Object.fromEntries(SIZES.map(link));
  return { ...card, card_faces: card.card_faces?.map((face) => ({ ...face, image_uris })) };
}

const populater = (await createApplication()).injector.get(CardPopulater);

const probe = {
  store: (count: number) => populater.put(Array.from({ length: count }, (_, at) => cardOf(at))),

  /** Reads the stored cards while a timer notes how long it is kept waiting. */
  async read(count: number): Promise<{ total: number; longestBlock: number }> {
    const ids = Array.from({ length: count }, (_, index) => idOf(index));
    const start = performance.now();
    let lastBeat = start;
    let longestBlock = 0;
    // The timer fires only when the thread is free, so a long gap between beats is a long task.
    // Beats at 1, 2 and 42 ms make `longestBlock` 40.
    const beat = () => {
      longestBlock = Math.max(longestBlock, performance.now() - lastBeat);
      lastBeat = performance.now();
    };
    const heart = setInterval(beat, 1);
    const cards = await lastValueFrom(populater.populate(ids, { localOnly: true }));
    // Counts the wait since the last tick, which clearing the timer would lose, and moves
    // `lastBeat` to the end of the read for `total`.
    beat();
    clearInterval(heart);
    if (cards.length !== count) throw new Error(`Only ${cards.length} cards were found.`);
    return { total: lastBeat - start, longestBlock };
  },
};

declare global {
  var cardDatabaseProbe: typeof probe | undefined;
}
globalThis.cardDatabaseProbe = probe;
