import type { GameObjectFields, Zone } from './gre-messages';

export interface ZoneHistoryEntry {
  /** The zone type without "ZoneType_", such as "Hand". */
  zone: string;
  /** Milliseconds since the game started. */
  time?: number;
  turn?: number;
  phase?: string;
  step?: string;
}

export type Moment = Omit<ZoneHistoryEntry, 'zone'>;

/** A card, token or ability of one game. */
export class ArenaGameObject implements GameObjectFields {
  instanceId = 0;
  declare grpId?: number;
  declare type?: string;
  declare zoneId?: number;
  declare ownerSeatId?: number;
  declare controllerSeatId?: number;
  declare cardTypes?: string[];
  declare isCopy?: boolean;
  declare objectSourceGrpId?: number;
  name?: string;
  supertypes: string[] = [];
  types: string[] = [];
  subtypes: string[] = [];
  zoneName?: string;
  deleted = false;
  /** The time in game at which it was first seen. */
  created?: number;
  history: ZoneHistoryEntry[] = [];

  static getInstance(fields: GameObjectFields): ArenaGameObject {
    return Object.assign(new ArenaGameObject(), fields);
  }

  isAbility(): boolean {
    return this.type === 'GameObjectType_Ability';
  }

  isCard(): boolean {
    return this.type === 'GameObjectType_Card';
  }

  setHistory(history: unknown): void {
    if (Array.isArray(history)) this.history = history;
  }

  /** Puts the object into a zone without a history entry. */
  place({ zoneId, type }: Pick<Zone, 'zoneId' | 'type'>): void {
    this.zoneId = zoneId;
    this.zoneName = type;
  }

  ensureNotDeleted(): void {
    this.deleted = false;
    if (this.history.at(-1)?.zone === 'Deleted') this.history.pop();
  }

  updateZoneHistory(moment: Moment): void {
    const zone = this.zoneName?.replace(/^ZoneType_/i, '');
    const last = this.history.at(-1)?.zone;
    if (zone === 'Deleted' && !this.deleted) {
      console.log(this.name, this.instanceId, 'was moved to deleted zone when it still exists');
    }
    if (!zone || zone === 'Limbo') return;
    if (last === 'Deleted') {
      console.log(this.name, this.instanceId, `was moved to [${zone}] after it was deleted`);
    } else if (last !== zone) {
      this.history.push({ zone, ...moment });
    }
  }
}
