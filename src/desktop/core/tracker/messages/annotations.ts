/*
 * Turns the annotations of a game state message into changes to the game and lines of text. Each
 * annotation's details are decoded once into a plain lookup, then every affected id runs through
 * the steps whose type the annotation carries. Damage is handled afterwards, once for all ids
 * together. Some steps alter the game, by changing ids, placing objects or recording zone
 * transfers, while others only report through the context's `say`.
 */
import { listOf } from '../deck-lists';
import type { Annotation, AnnotationDetail } from '../gre-messages';
import type { GameContext } from './game-context';

interface Decoded {
  affectorId?: number;
  details: Record<string, unknown>;
}

type Step = (context: GameContext, annotation: Decoded, affectedId: number) => void;

/** The list that holds a detail's value, by the detail's type. */
const VALUE_LISTS = new Map(
  ['None', 'uint32', 'int32', 'uint64', 'int64', 'bool', 'string', 'float', 'double'].map(
    (type) => [
      `KeyValuePairValueType_${type}`,
      `value${type.charAt(0).toUpperCase()}${type.slice(1)}`,
    ],
  ),
);

/** In the order in which they apply to each affected id. */
const STEPS = Object.entries<Step>({
  AnnotationType_ObjectIdChanged: changeId,
  AnnotationType_TappedUntappedPermanent: tap,
  // Here the affector is a zone, not an object. An unknown zone or object changes nothing.
  AnnotationType_EnteredZoneThisTurn({ game }, { affectorId }, affectedId) {
    const zone = game.zones.get(affectorId);
    if (zone) game.getObject(affectedId)?.place(zone);
  },
  AnnotationType_AbilityInstanceCreated(context, { affectorId }) {
    mentionAbility(context, affectorId, 'ability was created.');
  },
  AnnotationType_ResolutionStart(context, { affectorId, details }) {
    if (details['grpid']) mentionAbility(context, affectorId, 'ability');
  },
  AnnotationType_ZoneTransfer({ game, time }, { affectorId, details }, affectedId) {
    // All affected ids of one annotation share the same `details` object, so a change made through
    // one record would show in the others.
    game.zoneTransfers.push({ affectorId, affectedId, details, time });
  },
});

/** An annotation that fails is logged, and the next one still applies. */
export function processAnnotations(context: GameContext, annotations: Annotation[]): void {
  for (const annotation of annotations) {
    // Inside the loop, so one failure doesn't end the rest. Steps already applied are not undone.
    try {
      const { type: types = [], affectorId, affectedIds } = annotation;
      if (!affectedIds) continue;
      const decoded = { affectorId, details: decodeDetails(listOf(annotation.details)) };
      for (const id of affectedIds) {
        // An annotation can carry several types. The order of the table decides which step runs
        // first, not the order of the types.
        for (const [type, step] of STEPS) if (types.includes(type)) step(context, decoded, id);
      }
      if (types.includes('AnnotationType_DamageDealt')) dealDamage(context, decoded, affectedIds);
    } catch (error) {
      console.error('Failed to process annotation', JSON.stringify(annotation), String(error));
    }
  }
}

function decodeDetails(items: AnnotationDetail[]): Record<string, unknown> {
  // Has no prototype, so a key that the message didn't send can't turn up an inherited member.
  const details: Record<string, unknown> = Object.create(null);
  for (const item of items) {
    const values = item['f'] ?? item[VALUE_LISTS.get(item.type ?? '') ?? ''];
    // Only the first value is kept: `valueInt32: [3]` under the key "damage" gives `damage` = 3.
    // Without a list, the key stays absent.
    if (Array.isArray(values)) details[item.key] = values[0];
    if (item['f']) break;
  }
  return details;
}

function changeId(context: GameContext, { details }: Decoded): void {
  const { orig_id: instanceId, new_id: newInstanceId } = details;
  // Logged rather than thrown, so the annotation's other steps still run.
  if (typeof instanceId !== 'number' || typeof newInstanceId !== 'number') {
    return console.error('An id change lacks one of its ids.', instanceId, newInstanceId);
  }
  if (instanceId === newInstanceId) return;
  const { time, turn, phase, step } = context.moment();
  context.game.changeObjectId(instanceId, {
    instanceId,
    newInstanceId,
    changed: time,
    changedTurn: turn,
    changedPhase: phase,
    changedStep: step,
  });
}

function tap(context: GameContext, { affectorId, details }: Decoded, affectedId: number): void {
  // Anything but 1, even a missing detail, reads as untapped.
  const word = details['tapped'] === 1 ? ' tapped ' : ' untapped ';
  const object = context.game.getObject(affectedId);
  if (!object) return console.log('Unknown object', word, affectedId);
  // With no affector, or an affector of 0, the action is credited to the player who holds
  // priority.
  const actor = affectorId ? object.controllerSeatId : context.game.turnPriority;
  const text = context.nameOf(actor) + word + context.getCardLink(object.grpId);
  context.say(object.controllerSeatId, text);
}

function mentionAbility(context: GameContext, id: number | undefined, text: string): void {
  const ability = context.game.getObject(id);
  // Stays silent unless the id belongs to an ability that the card database knows.
  if (!ability?.isAbility() || !context.database.getAbility(ability.grpId)) return;
  context.say(ability.controllerSeatId, context.abilityOf(ability, text));
}

function dealDamage(context: GameContext, { affectorId, details }: Decoded, ids: number[]): void {
  const source = context.game.getObject(affectorId);
  if (!source) return;
  const start = `${context.getCardLink(source.grpId)} dealt ${details['damage'] ?? 0} damage to `;
  for (const id of ids) {
    const object = context.game.getObject(id);
    // An affected id can be a player's seat or an object, and the seat is tried first. An id that
    // is neither is logged, and the remaining targets are still reported.
    const target = context.isSeat(id)
      ? context.nameOf(id)
      : object && context.getCardLink(object.grpId);
    if (target) context.say(source.controllerSeatId, start + target);
    else console.error('Error during damage calculation', id);
  }
}
