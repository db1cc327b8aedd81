/*
 * Brings the zones and objects of a game in line with a message. The zone pass stores each usable
 * zone and moves the objects already known. The object pass then builds a fresh object from each
 * record, carries over what must outlast the old one, names it and stores it under its instance
 * id. Both passes note the zone with the current moment in the object's history.
 */
import { ArenaGameObject } from '../arena-game-object';
import { listOf } from '../deck-lists';
import type { GameObjectFields, Zone } from '../gre-messages';
import type { GameContext } from './game-context';

const CARD_TYPES = new Set<unknown>([
  'GameObjectType_Card',
  'GameObjectType_RevealedCard',
  'GameObjectType_SplitCard',
]);

/** Stores the zones, and moves the known objects that they list. */
export function processZones(context: GameContext, zones: Zone[]): void {
  const { game } = context;
  for (const zone of zones) {
    // A zone that can't be walked would break every later count of this game.
    const ids = zone.objectInstanceIds ?? [];
    if (typeof zone.type !== 'string' || !Array.isArray(ids)) continue;
    game.setZone(zone);
    for (const id of ids) {
      const object = game.getObject(id);
      // Ids without an object are left to the object pass. An object already in this zone is
      // skipped, so a zone that is sent again adds nothing to its history.
      if (!object || object.zoneId === zone.zoneId) continue;
      object.place(zone);
      object.ensureNotDeleted();
      object.updateZoneHistory(context.moment());
    }
  }
}

export function processGameObjects(context: GameContext, objects: GameObjectFields[]): void {
  const { game } = context;
  for (const fields of objects) {
    const object = ArenaGameObject.getInstance(fields);
    const previous = game.getObject(object.instanceId);
    giveName(context, object);
    // The instance is new for each message, so the creation time and history must come from the
    // previous one. The history is copied into a new array, which keeps later entries out of the
    // old object's list.
    object.created = previous ? previous.created : context.timeInGame();
    object.setHistory(previous ? [...previous.history] : []);
    object.ensureNotDeleted();
    const seat = object.controllerSeatId;
    // Only a known object can change hands. A first sighting has no earlier controller to compare.
    if (previous && previous.controllerSeatId !== seat) {
      const card = context.getCardLink(object.grpId);
      context.say(seat, `${context.nameOf(seat)} gained control of ${card}`);
    }

    const zone = game.zones.get(object.zoneId ?? null);
    if (!zone) {
      console.log('Object does not belong to any zone!', object.instanceId);
      // Without a known zone the new object is not stored, and a previous one stays in place under
      // that id.
      continue;
    }
    object.place(zone);
    object.updateZoneHistory(context.moment());
    if (previous) game.setObject(object.instanceId, object);
    else game.addObject(object.instanceId, object);
  }
}

function giveName({ database }: GameContext, object: ArenaGameObject): void {
  if (object.type === 'GameObjectType_Token') {
    object.types = withoutPrefix(object.cardTypes, /^CardType_/i);
    object.subtypes = withoutPrefix(object.subtypes, /^SubType_/i);
    // A token is named by its subtypes: SubType_Elf and SubType_Warrior give "Elf Warrior".
    object.name = object.subtypes.join(' ');
  } else if (object.isAbility()) {
    object.name = database.getAbility(object.grpId)?.text;
  } else if (CARD_TYPES.has(object.type) || (object.isCopy && object.cardTypes?.length)) {
    object.name = database.getCard(object.grpId)?.name;
  } else {
    object.name = undefined;
    console.log("Don't know what to do with object", object.instanceId, String(object.type));
  }
}

function withoutPrefix(words: string[] | undefined, prefix: RegExp): string[] {
  // The set drops words that become equal once the prefix is gone, and keeps the order of the
  // rest.
  return [...new Set(listOf(words).map((word) => String(word).replace(prefix, '')))];
}
