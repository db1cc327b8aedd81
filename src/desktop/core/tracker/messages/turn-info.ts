/*
 * Compares each turn message with what the game last stored and acts only on the differences. A
 * new turn, phase or step is logged and may pin or collapse the overlay, while a change of
 * priority or decision first charges the time to the seat that held it.
 */
import type { TurnInfo } from '../gre-messages';
import type { GameContext } from './game-context';

/** Follows turn, phase, step and priority. The player's list stays open in the opponent's turn. */
export function processTurnInfo(context: GameContext, info: TurnInfo): void {
  const { game, controls, playerSeat: seat } = context;
  const { activePlayer: active = 0, turnNumber, phase, step } = info;
  const write = (text: string) => context.actionLog(-1, context.time, active, text);
  // The turn number is read when an entry is written, so it has to be stored before the first
  // announcement.
  const announce = (what: string) =>
    write(`${context.nameOf(active)}'s ${what}. (#${game.turnNumber})`);
  const collapse = () => {
    controls.setPinned({ pinned: false });
    controls.requestOverlayAction({ collapse: true });
  };
  const isOppTurn = active === context.oppSeat;
  game.turnActive = active;

  if (isNew(turnNumber, game.turnNumber)) {
    game.turnNumber = turnNumber;
    game.attackers = [];
    announce('turn');
    if (isOppTurn) {
      controls.setPinned({ pinned: true, seat });
      controls.requestOverlayAction({ seat, collapse: false });
    } else {
      collapse();
    }
  }
  if (phase && phase !== game.turnPhase) {
    game.turnPhase = phase;
    // Combat collapses the list even in the opponent's turn. The next new phase of that turn pins
    // it again.
    if (phase === 'Phase_Combat') collapse();
    else if (isOppTurn) controls.setPinned({ pinned: true });
    announce(phase);
  }
  if (step && step !== game.turnStep) {
    game.turnStep = step;
    announce(step);
  }
  if (isNew(info.priorityPlayer, game.turnPriority)) {
    // The old holder must be charged before the new one is stored.
    charge(context, game.turnPriority);
    game.turnPriority = info.priorityPlayer;
    write(`${context.nameOf(game.turnPriority)} has priority.`);
  }
  if (isNew(info.decisionPlayer, game.turnDecision)) {
    charge(context, game.turnDecision);
    // A decision also takes the priority, so a later message that gives priority to the same seat
    // changes nothing.
    game.turnDecision = game.turnPriority = info.decisionPlayer;
    write(`${context.nameOf(game.turnDecision)} has decision.`);
  }
}

function isNew(value: number | undefined, known: number): value is number {
  // A field that the message lacks is no integer, so the stored value stands.
  return Number.isInteger(value) && value !== known;
}

/** Adds the time since the last change to a seat's clock. Seat 0 is nobody. */
function charge({ game, time }: GameContext, seat: number): void {
  const held = seat > 0 ? game.priorityTimers[seat] : undefined;
  // With 5000 held, a last change at 9000 and the time now 12000, the seat's clock goes to 8000.
  // These are milliseconds.
  if (held !== undefined) game.priorityTimers[seat] = held + time - game.lastPriorityChangeTime;
  // The time of the change moves on even if no seat was charged, so that nobody's time is not
  // billed to the next holder.
  game.priorityTimers[0] = game.lastPriorityChangeTime = time;
}
