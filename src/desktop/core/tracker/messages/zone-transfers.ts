/*
 * Turns queued zone transfers into action log entries and overlay highlights. Each transfer is
 * matched with its objects and zones, its category picks the texts, and the result says whether it
 * is done. Unfinished ones stay in the game's queue and are tried again at the next call. The text
 * last written is kept on the transfer, so that a retry logs only what has changed.
 */
import type { ZoneTransfer } from '../arena-game';
import type { ArenaGameObject } from '../arena-game-object';
import type { GameContext } from './game-context';

interface Move {
  seat: number;
  affector?: ArenaGameObject;
  object?: ArenaGameObject;
  source: string;
  destination: string;
}

interface Outcome {
  /** For the action log. */
  texts?: string[];
  /** Whether the entry goes without a time. */
  untimed?: boolean;
  /**
   * Asks the overlay to highlight the card, which happens only if its grpId is known.
   */
  highlights?: boolean;
  /** Overrides the rule that a transfer is done once its object is known. */
  isDone?: boolean;
}

/** Handles the queued moves. Those whose object is not known yet wait for the next message. */
export function processZoneTransfers(context: GameContext): void {
  const { game } = context;
  if (!game.zoneTransfers.length) return;
  game.zoneTransfers = game.zoneTransfers.filter((transfer) => {
    try {
      // The filter keeps what returns true, hence the negation: a finished transfer leaves the
      // queue. One that throws is kept for another try, and the others are still handled.
      return !handle(context, transfer);
    } catch (error) {
      console.error('Failed to process zone transfer object', transfer.affectedId, String(error));
      return true;
    }
  });
}

function handle(context: GameContext, transfer: ZoneTransfer): boolean {
  const { game } = context;
  const { affectorId, details } = transfer;
  const [affector, object] = [game.getObject(affectorId), game.getObject(transfer.affectedId)];
  const [from, to] = [game.zones.get(details['zone_src']), game.zones.get(details['zone_dest'])];
  // The affector can be a player's seat itself. Otherwise the seat is the controller of the
  // affector, then that of the object, and the opponent's if neither is known.
  const seat = context.isSeat(affectorId)
    ? affectorId
    : (affector?.controllerSeatId ?? object?.controllerSeatId ?? context.oppSeat);
  if (to) object?.place(to);

  const [source, destination] = [from?.type ?? 'Unknown Zone', to?.type ?? 'Unknown Zone'];
  const move = { seat, affector, object, source, destination };
  const { texts = [], untimed, highlights, isDone } = outcomeOf(context, details['category'], move);
  const written = texts.join();
  // A cast spell whose object is unknown is logged as "Unknown Card (0)" and stays queued. While
  // the text is the same nothing more is logged, and once the object is found the text differs and
  // a second entry has the link.
  if (written !== transfer.written) {
    // The entry bears the time stored with the transfer, which can be earlier than the current
    // message if it had to wait.
    if (written) context.actionLog(seat, untimed ? false : transfer.time, ...texts);
    else console.log(`Unhandled ZoneTransfer type: ${details['category']}`);
  }
  transfer.written = written;
  if (highlights && object?.grpId) {
    context.controls.requestOverlayAction({ seat, highlightIds: [object.grpId] });
  }
  // An explicit false holds a transfer back though its object is known, and an explicit true ends
  // it without one.
  return isDone ?? !!object;
}

function outcomeOf(context: GameContext, category: unknown, move: Move): Outcome {
  const { seat, object, affector, source, destination } = move;
  const actor = context.nameOf(seat);
  const card = () => (object?.grpId ? context.getCardLink(object.grpId) : 'Unknown Card (0)');
  const byOpponent = seat === context.oppSeat;
  // Names the cause as exactly as it is known: an ability with its source, then a card, then the
  // player.
  const who = () => {
    if (affector?.isAbility()) return context.abilityOf(affector);
    return affector?.isCard() ? context.getCardLink(affector.grpId) : actor;
  };
  switch (category) {
    case 'CastSpell':
      return { texts: [`${actor} cast ${card()}`], highlights: byOpponent };
    case 'PlayLand':
      return { texts: [`${actor} played ${card()}`], highlights: byOpponent };
    case 'Countered':
      return removal(context, affector, `countered ${card()}`);
    case 'Destroy':
      return removal(context, affector, `destroyed ${card()}`);
    case 'Discard':
      return { texts: [`${actor} discarded ${card()}`], untimed: true };
    case 'Sacrifice':
      return { texts: [`${actor} sacrificed ${card()}`], untimed: true };
    case 'Resolve':
      return { texts: [`${actor} resolved ${card()}`] };
    case 'Return':
      return { texts: [`${who()} returned ${card()} to ${destination}`], untimed: true };
    case 'Draw': {
      const texts = [`${actor} drew a card`, object?.name ? `[${object.name}]` : ''];
      // A draw is finished at once, even if the card is unknown, so its entry is never repeated
      // with a name.
      return { texts, highlights: true, isDone: true };
    }
    case 'Put': {
      // A known card is linked. An unknown one is described by its two zones and not waited for.
      if (object?.grpId)
        return { texts: [`${who()} put ${card()} in ${destination}`], untimed: true };
      const text = `${who()} put an object from ${source} into ${destination}`;
      console.error(text);
      return { texts: [text], untimed: true, isDone: true };
    }
    default:
      // A nameless object yields no text. Its transfer ends if the object is known and waits if it
      // is not.
      return object?.name?.trim() ? { texts: [`${card()} moved to ${destination}`] } : {};
  }
}

function removal(context: GameContext, affector: Move['affector'], deed: string): Outcome {
  // Without a known cause nothing is logged, and the transfer waits even if the removed object is
  // known.
  if (!affector?.grpId) return { isDone: false };
  const { objectSourceGrpId, grpId } = affector;
  // A source that differs from the affector's own grpId marks an ability: source 100 with grpId
  // 200 is worded as the ability of 100, while 100 with 100 is linked as a card.
  const isAbility = objectSourceGrpId && objectSourceGrpId !== grpId;
  return {
    texts: [`${isAbility ? context.abilityOf(affector) : context.getCardLink(grpId)} ${deed}`],
  };
}
