import { inject, Service } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { DesktopBridgeService } from '#core';
import type { ArenaPlayerStats } from '#decks/core';
import { TaskQueue } from '#util';
import type { ArenaCardEntry, ArenaDeck, ArenaMatchRecord } from '../tracker';

/** Each is kept under its own key in a store of its own: "decks" in "user-decks.dat". */
interface CompanionRecords {
  collection: ArenaCardEntry[];
  decks: ArenaDeck[];
  inventory: unknown;
  matches: Record<string, ArenaMatchRecord | null>;
  rank: ArenaPlayerStats;
}

type Kind = keyof CompanionRecords;

const KINDS: Kind[] = ['collection', 'decks', 'inventory', 'matches', 'rank'];

/** A match id becomes part of a file name and of a dotted key. */
export function assertMatchId(id: unknown): asserts id is string {
  if (typeof id !== 'string' || !/^[\w-]+$/.test(id)) throw new Error(`Invalid match id: ${id}`);
}

/** The user's Arena data on the desktop shell's disk. Writes take turns, so none undoes another. */
@Service()
export class CompanionStores {
  private readonly bridge = inject(DesktopBridgeService);
  private readonly queue = new TaskQueue();

  get<K extends Kind>(kind: K): Promise<CompanionRecords[K] | undefined> {
    return this.storeOf(kind).get(kind);
  }

  follow<K extends Kind>(kind: K): Observable<CompanionRecords[K] | undefined> {
    return this.storeOf(kind).getObservable(kind);
  }

  /** Reads, changes and writes a record in one turn. A change that gives nothing writes nothing. */
  update<K extends Kind, R extends CompanionRecords[K] | undefined>(
    kind: K,
    change: (stored: CompanionRecords[K] | undefined) => R,
  ): Promise<R> {
    return this.queue.run(async () => {
      const changed = change((await this.get(kind)) ?? undefined);
      if (changed !== undefined) await this.storeOf(kind).set(kind, changed);
      return changed;
    });
  }

  async setSetting(key: 'user.account' | 'arena.season', value: object): Promise<void> {
    await this.queue.run(() => this.bridge.store()?.set(key, value));
  }

  async getAccount(): Promise<{ arenaUserId: string } | undefined> {
    await this.bridge.ready();
    return this.bridge.store()?.get('user.account');
  }

  async getMatch(id: string): Promise<ArenaMatchRecord | undefined> {
    assertMatchId(id);
    return this.bridge.store(`match-${id}.dat`).getDocument();
  }

  async saveMatch(match: ArenaMatchRecord): Promise<void> {
    const { id } = match;
    assertMatchId(id);
    const summary: unknown = JSON.parse(JSON.stringify({ ...match, replays: undefined }));
    await this.queue.run(async () => {
      await this.bridge.store(`match-${id}.dat`).setDocument(match);
      await this.storeOf('matches').set(`matches.${id}`, summary);
    });
  }

  /** The latest first. */
  getMatchHistory(): Observable<ArenaMatchRecord[]> {
    const timeOf = ({ started }: ArenaMatchRecord) => new Date(started).getTime();
    return this.follow('matches').pipe(
      map((matches) => Object.values(matches ?? {}).filter((match) => !!match)),
      map((matches) => matches.sort((a, b) => timeOf(b) - timeOf(a) || 0)),
    );
  }

  /** Empties all but the single matches' stores, after the writes that are under way. */
  clear(): Promise<void> {
    return this.queue.run(async () => {
      for (const store of KINDS.map((kind) => this.storeOf(kind))) {
        await store.clear().catch(() => console.error('Failed to clear store', store.name));
      }
      await this.bridge.store()?.delete('user');
    });
  }

  private storeOf(kind: Kind) {
    return this.bridge.store(`user-${kind}.dat`);
  }
}
