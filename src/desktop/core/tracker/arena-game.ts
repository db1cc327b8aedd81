import type { ArenaGameObject, Moment } from './arena-game-object';
import { emptyArenaDeck } from './deck-lists';
import type { Zone } from './gre-messages';
import type { ArenaCardEntry, ArenaDeck } from './records';

export interface ObjectIdChange {
  instanceId?: number;
  newInstanceId?: number;
  /** The time in game. */
  changed?: number;
  changedTurn?: number;
  changedPhase?: string;
  changedStep?: string;
}

/** A move that waits until its object is known. */
export interface ZoneTransfer {
  affectorId?: number;
  affectedId: number;
  details: Record<string, unknown>;
  time: number;
  /** What was last written to the action log for it. */
  written?: string;
}

export interface ActionLogEntry extends Moment {
  /** The seat concerned (-1 for none), a tracker time or false, and the text. */
  entry: unknown[];
}

const CARD_TYPES = ['GameObjectType_Card', 'GameObjectType_SplitCard'];
const REVEALED = 'GameObjectType_RevealedCard';

/**
 * One game, as the rules engine's messages have built it. An object gets a new instance id with
 * most moves, so lookups follow the recorded id changes. Times are on the tracker's clock.
 */
export class ArenaGame {
  /** Slot 0: when priority last changed. Slots 1 to 4: the milliseconds that each seat held it. */
  readonly priorityTimers = [0, 0, 0, 0, 0];
  lastPriorityChangeTime = 0;
  readonly actionLog: ActionLogEntry[] = [];
  /** The size of the player's main deck, once Arena has listed it at the start of the game. */
  announcedCards?: number;
  gameStage = '';
  turnNumber = 0;
  turnPhase = '';
  turnStep = '';
  turnActive = 0;
  turnPriority = 0;
  turnDecision = 0;
  playerLife = 20;
  oppLife = 20;
  /** Card ids; the last hand is the one kept. */
  handsDrawn: number[][] = [];
  /** The opening hand followed by the library. */
  initialLibraryInstanceIds: number[] = [];
  /** Their card ids at the game's end, -1 where unknown. */
  initialLibrary: number[] = [];
  attackers: number[] = [];
  readonly objects = new Map<number, ArenaGameObject>();
  readonly objectIdChanges = new Map<number, ObjectIdChange>();
  /** Each zone under its id, and under its type and owner, such as "ZoneType_Library2". */
  readonly zones = new Map<unknown, Zone>();
  zoneTransfers: ZoneTransfer[] = [];
  started?: number;
  startedTime?: Date;
  gameNumber?: number;
  winner?: string;
  sideboardChanges?: ArenaCardEntry[];

  constructor(public deck: ArenaDeck = emptyArenaDeck()) {}

  /** Whoever connects in the middle of a game, as after a crash, never sees its first library. */
  isStarted(): boolean {
    const isUnderWay = this.turnNumber > 0 || this.initialLibraryInstanceIds.length > 0;
    return (this.started ?? -1) >= 0 && isUnderWay;
  }

  momentAt(time: number): Moment {
    return { time, turn: this.turnNumber, phase: this.turnPhase, step: this.turnStep };
  }

  setZone(zone: Zone): void {
    this.zones.set(zone.zoneId, zone).set(`${zone.type}${zone.ownerSeatId ?? ''}`, zone);
  }

  playerZoneObjectIds(type: 'Hand' | 'Library', seat: number): number[] {
    return this.zones.get(`ZoneType_${type}${seat}`)?.objectInstanceIds ?? [];
  }

  getLibraryFor(seat: number): number[] {
    return this.playerZoneObjectIds('Library', seat);
  }

  getAllObjects(): ArenaGameObject[] {
    return [...this.objects.values()];
  }

  getHistory() {
    return this.getAllObjects().map(({ instanceId, deleted, grpId, name, history }) => ({
      instanceId,
      deleted,
      id: grpId,
      name,
      history,
    }));
  }

  getResolvedObjectId(id: number): number {
    let visited: Set<number> | undefined;
    for (let current = id; ;) {
      const next = this.objectIdChanges.get(current)?.newInstanceId;
      if (next === undefined) return current;
      if (this.objects.has(next)) return next;
      // A broken log may change ids in a circle.
      if ((visited ??= new Set()).add(current).has(next)) return current;
      current = next;
    }
  }

  getObject(id: unknown): ArenaGameObject | undefined {
    return typeof id === 'number' ? this.objects.get(this.getResolvedObjectId(id)) : undefined;
  }

  getObjectUnresolved(id: number): ArenaGameObject | undefined {
    return this.objects.get(id);
  }

  setObject(id: unknown, object: ArenaGameObject): void {
    if (typeof id === 'number') this.objects.set(this.getResolvedObjectId(id), object);
  }

  addObject(id: unknown, object: ArenaGameObject): void {
    if (this.getObject(id)) throw new Error(`Object with ID ${id} already exists`);
    this.setObject(id, object);
  }

  changeObjectId(oldId: number, change: ObjectIdChange): void {
    const { instanceId, newInstanceId } = change;
    if (instanceId == null || newInstanceId == null) {
      throw new Error('GameObject instanceId and newInstanceId must be provided');
    }
    if (instanceId === newInstanceId) {
      return console.log('Not updating object instanceId -- it would be unchanged.', oldId);
    }
    if (this.objectIdChanges.has(oldId)) {
      throw new Error(`Attempted to change object ID that has already been changed${oldId}`);
    }
    this.objectIdChanges.set(oldId, change);
    const object = this.getObjectUnresolved(oldId);
    if (object?.instanceId !== instanceId) return;
    object.instanceId = newInstanceId;
    this.objects.delete(oldId);
    this.objects.set(newInstanceId, object);
  }

  /** Marks the object as deleted. It stays in `objects`. */
  deleteObject(id: number, time: number): ArenaGameObject | undefined {
    const object = this.getObjectUnresolved(id);
    if (!object) return undefined;
    object.place({ zoneId: -1, type: 'ZoneType_Deleted' });
    object.deleted = true;
    object.updateZoneHistory(this.momentAt(time));
    return object;
  }

  /** The known objects that pass the test, zone by zone. */
  getGameObjectsFiltered(test: (zone: Zone, object: ArenaGameObject) => boolean) {
    const found: ArenaGameObject[] = [];
    for (const [key, zone] of this.zones) {
      if (typeof key !== 'string' || !key.includes('ZoneType_')) continue;
      for (const id of zone.objectInstanceIds ?? []) {
        const object = this.getObject(id);
        if (object && test(zone, object)) found.push(object);
      }
    }
    return found;
  }

  /** How often each card id of a seat has been seen, in the library too. */
  getSeenCards(seat: number): Map<number, number> {
    return this.countCards(seat, /Limbo/, CARD_TYPES);
  }

  /** Leaves out the zone of revealed cards, which repeats cards that lie in a hand or library. */
  getPlayerNonLibraryCards(seat: number): Map<number, number> {
    return this.countCards(seat, /Library|Limbo|Sideboard|Revealed/, [...CARD_TYPES, REVEALED]);
  }

  private countCards(seat: number, skippedZones: RegExp, types: string[]): Map<number, number> {
    const counts = new Map<number, number>();
    const cards = this.getGameObjectsFiltered(
      (zone, { ownerSeatId, type = '', isCopy }) =>
        ownerSeatId === seat &&
        types.includes(type) &&
        !skippedZones.test(zone.type) &&
        // The copy of a spell is no card. In play, `isCopy` marks a card that has become a copy.
        !(isCopy && zone.type.includes('Stack')),
    );
    for (const { grpId } of cards) if (grpId) counts.set(grpId, (counts.get(grpId) ?? 0) + 1);
    return counts;
  }
}
