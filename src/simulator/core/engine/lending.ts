import type { Nil } from '#util';
import { isRole, type SimulatorCard, type SimulatorZone } from '../records';
import { canExistIn } from '../rules';
import type { Game } from './game';
import { get, getCardZone } from './lookups';
import { move, type MoveOptions } from './moves';
import { commitNamed, isOpen } from './telling';

/** Lends a card. It waits in the controlled zone, and the borrower plays with a copy. */
export function setController(
  game: Game,
  card: SimulatorCard,
  { controllerId, ownerId }: { controllerId: string | Nil; ownerId: string | Nil },
): SimulatorCard | undefined {
  game.report('control-card');
  return game.asOneStep(() => {
    const zone = getCardZone(game, card);
    const live = get(game, card);
    if (!zone || !live) return undefined;
    const wasOpen = isOpen(game, live);
    Object.assign(live, { known: [], controllerId, ownerId, ownerStateId: game.current.id });
    if (live.exists_in?.length) live.exists_in = [...new Set(live.exists_in).add('controlled')];
    const role = live.role ?? card.role ?? (live.faceDown ? 'interactive' : undefined);
    move(game, live, null, zone, 'controlled', { role });
    const name = `'${live.name}'`;
    const line = (what: string) => `Gave control of ${what} to ${controllerId}`;
    commitNamed(game, live, line, { wasOpen, name });
    return live;
  });
}

/** Takes a lent card back: without a zone, a permanent to the battlefield, else to the stack. */
export function resetController(
  game: Game,
  card: SimulatorCard,
  zone?: SimulatorZone | Nil,
  options: MoveOptions = {},
): SimulatorCard | undefined {
  game.report('control-card-reset');
  return game.asOneStep(() => {
    const lent = get(game, card, 'controlled');
    const live = lent ?? get(game, card);
    if (!live) return undefined;
    live.controllerId = live.ownerId = null;
    delete live.ownerStateId;
    const role = options.role ?? live.role;
    const usual = isRole(role) ? 'battlefield' : 'stack';
    // An emblem would cease to exist outside the command zone.
    const target = zone ?? (canExistIn(live, usual) ? usual : (live.exists_in?.[0] ?? usual));
    if (lent) move(game, lent, null, 'controlled', target, { ...options, role });
    const line = (what: string) => `Returned control of ${what} to ${game.current.id}`;
    commitNamed(game, live, line, { name: `'${live.name}'` });
    return live;
  });
}

/** Takes borrowed copies off the battlefield. No undo brings back what is its owner's again. */
export function returnCopies(game: Game, isReturned: (card: SimulatorCard) => boolean): void {
  const isChanged = game.current.battlefield.some(isReturned);
  for (const state of [...game.states, ...game.future])
    state.battlefield = state.battlefield.filter((card) => !isReturned(card));
  if (isChanged) game.publish();
}
