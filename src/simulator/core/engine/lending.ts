import type { Nil } from '#util';
import { isRole, type SimulatorCard, type SimulatorZone } from '../records';
import type { Game } from './game';
import { get, getCardZone } from './lookups';
import { move, type MoveOptions } from './moves';

/** Lends a card. It waits in the controlled zone, and the borrower plays with a copy. */
export function setController(
  game: Game,
  card: SimulatorCard,
  { controllerId, ownerId }: { controllerId: string | Nil; ownerId: string | Nil },
): SimulatorCard | undefined {
  game.report('control-card');
  game.next();
  const zone = getCardZone(game, card);
  const live = get(game, card);
  if (!zone || !live) return undefined;
  Object.assign(live, { known: [], controllerId, ownerId });
  if (live.exists_in?.length) live.exists_in = [...new Set(live.exists_in).add('controlled')];
  move(game, live, null, zone, 'controlled', { role: live.role ?? card.role });
  game.commit(`Gave control of '${live.name}' to ${controllerId}`);
  return live;
}

/** Takes a lent card back: without a zone, a permanent to the battlefield, else to the stack. */
export function resetController(
  game: Game,
  card: SimulatorCard,
  zone?: SimulatorZone | Nil,
  options: MoveOptions = {},
): SimulatorCard | undefined {
  game.report('control-card-reset');
  game.next();
  const lent = get(game, card, 'controlled');
  const live = lent ?? get(game, card);
  if (!live) return undefined;
  live.controllerId = live.ownerId = null;
  const role = options.role ?? live.role;
  const target = zone ?? (isRole(role) ? 'battlefield' : 'stack');
  if (lent) move(game, lent, null, 'controlled', target, { ...options, role });
  game.commit(`Returned control of '${live.name}' to ${game.current.id}`);
  return live;
}
