/*
 * Changes which face or side of a simulator card is up, and logs each change. The functions report
 * their action, open a step with `game.next()` or `game.asOneStep`, and only then look the cards
 * up, alter them in place and commit a line. Turning a card face down can hide its name, so those
 * functions take care over what the log line may say.
 */
import { cardIsType, getDefaultCounters } from '#cards/core';
import type { Nil } from '#util';
import type { SimulatorCard } from '../records';
import { isManifested, isMorphed } from '../rules';
import type { Game } from './game';
import { type CardHandle, get, getCardZone } from './lookups';
import { move } from './moves';
import { complete } from './population';
import { commitNamed, HIDDEN_NAME, isOpen, withNames } from './telling';
import { isCardVisible, setKnown, shiftVisibleCount } from './visibility';
import { cardCount, plural } from './wording';

/** Shows the card's other face. `down` only chooses the wording. */
export function flip(game: Game, card: CardHandle, down?: boolean): void {
  const word = down ? 'down' : 'up';
  game.report(`flip-face-${word}`);
  game.next();
  const live = get(game, card);
  if (!live) return;
  live.flipped = !live.flipped;
  const record = complete(game, live);
  const face = live.flipped ? 1 : 0;
  const isWalker = (index: number) => cardIsType(record, 'Planeswalker', { face: index });
  const counters = getDefaultCounters(record, { face });
  // Counters follow the new face if it has a default above 0: a face with 5 starts at 5. Turning
  // from a planeswalker face to another kind also resets them to the new default. In other cases
  // the card keeps the counters it has.
  if (counters > 0 || (isWalker(1 - face) && !isWalker(face))) live.counters = counters;
  commitNamed(game, live, (name) => `Turned ${name} face-${word}.`);
}

/** Turns the card over. `down` chooses the wording, and false also ends a reveal. */
export function turnFaceDown(game: Game, card: CardHandle, down?: boolean): void {
  const word = down ? 'down' : 'up';
  game.report(`turn-face-${word}`);
  game.next();
  const live = get(game, card);
  if (!live) return game.publish();
  // Both are read before the card turns, because the log line depends on what could be seen until
  // now.
  const wasOpen = isOpen(game, live);
  const wasVisible = isCardVisible(game, live);
  // The note and the 2/2 set by `manifest` or `morph` belong to the face-down card and must not
  // outlast it.
  if (isManifested(live) || isMorphed(live)) {
    delete live.note;
    delete live.stats;
  }
  live.faceDown = !live.faceDown;
  // Leaving `down` out ends the reveal as well.
  if (!down) live.revealed = false;
  // An unseen card of the library can be put face down onto the table.
  const name = wasVisible || isCardVisible(game, live) ? live.name : HIDDEN_NAME;
  commitNamed(game, live, (what) => `Turned ${what} face-${word}.`, { wasOpen, name });
}

export function manifest(game: Game, count: number): SimulatorCard[] {
  game.report('manifest-library');
  game.next();
  // Takes the cards from the front of the library. Asking for 5 where 3 are left takes 3, and an
  // empty library ends without a log line.
  const cards = game.zone('library').splice(0, count);
  if (!cards.length) return [];
  for (const card of cards) {
    Object.assign(card, { faceDown: true, note: 'manifest', stats: '2/2', role: 'interactive' });
  }
  game.zone('battlefield').push(...cards);
  // The cards left the front of the library, so the count of visible cards there shrinks by as
  // many.
  shiftVisibleCount(game, -cards.length);
  const how = `face down as 2/2 creature${plural(cards.length)}`;
  const line = `Manifested ${cardCount(cards.length)} ${how}`;
  // The first line is built with a test that accepts no card, and `full` without that test.
  game.commit(
    withNames(line, cards, () => false),
    { full: withNames(line, cards) },
  );
  return cards;
}

export function morph(game: Game, card: CardHandle): SimulatorCard | undefined {
  game.report('morph-card');
  return game.asOneStep(() => {
    const zone = getCardZone(game, card);
    const live = get(game, card);
    if (!zone || !live) return undefined;
    // Has to come before `faceDown` is set, which changes the answer.
    const wasOpen = isOpen(game, live);
    // Set before the move, so that the card arrives on the battlefield face down. One that lies
    // there already is only turned.
    Object.assign(live, { faceDown: true, note: 'morph', stats: '2/2' });
    setKnown(game, live);
    const role = 'interactive';
    if (zone !== 'battlefield') move(game, live, null, zone, 'battlefield', { role });
    const name = `'${live.name}'`;
    const line = (what: string) => `Morphed ${what} face down as a 2/2 creature.`;
    commitNamed(game, live, line, { wasOpen, name });
    return live;
  });
}

/** Exiles the parts. The caller has put the melded card onto the battlefield. */
export function meld(
  game: Game,
  cards: readonly SimulatorCard[],
  result: SimulatorCard | Nil,
): void {
  game.report('meld');
  // Only cards with an integer `simulatorId` count as parts. With fewer than two of them, or a
  // result without such an id, nothing is moved or logged.
  const parts = cards.filter((card) => Number.isInteger(card.simulatorId));
  if (parts.length < 2 || !result || !Number.isInteger(result.simulatorId)) return;
  const names = parts.map(({ name }) => name).join(', ');
  const exile = () => {
    for (const part of parts) move(game, part, null, 'battlefield', 'exile');
    game.commit(`Melded ${names} into ${result.name || 'one card'}.`);
  };
  // All the moves and the log line together make one step.
  game.asOneStep(exile, { group: 'meld' });
}
