import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { debounceTime, firstValueFrom } from 'rxjs';
import { AuthService, StorageService } from '#core';
import { type Deck, DecksClient, DecksService, DeckSync } from '#decks/core';
import { type Nil, Uuids } from '#util';
import {
  OLD_DECKS_BACKUP_KEY,
  OLD_DECKS_KEY,
  type OldDeck,
  type OldDecksRecord,
  unmigratedDecksOf,
} from './old-decks';

const SIGN_IN_QUIET_MILLIS = 500;

/** Moves the unsaved decks of the application's first version into the decks store, each once. */
@Service()
export class DeckMigrationService {
  private readonly auth = inject(AuthService);
  private readonly client = inject(DecksClient);
  private readonly decks = inject(DecksService);
  private readonly storage = inject(StorageService);
  private readonly sync = inject(DeckSync);
  private run?: Promise<void>;

  constructor() {
    this.auth.authenticated$
      .pipe(debounceTime(SIGN_IN_QUIET_MILLIS), takeUntilDestroyed())
      // The run has logged its failure, and the overview tries again and tells the user.
      .subscribe(() => void this.beginMigration().catch(() => undefined));
  }

  async getUnmigratedDecks(record?: OldDecksRecord | Nil): Promise<OldDeck[]> {
    return unmigratedDecksOf(record ?? (await this.read()));
  }

  async isMigrationRequired(record?: OldDecksRecord | Nil): Promise<boolean> {
    return (await this.getUnmigratedDecks(record)).length > 0;
  }

  /** Joins the run that is under way, or starts one. Fails if any deck is left behind. */
  beginMigration(): Promise<void> {
    return (this.run ??= this.migrateAll().finally(() => (this.run = undefined)));
  }

  private async migrateAll(): Promise<void> {
    const record = await this.read();
    if (!record || !unmigratedDecksOf(record).length) return;
    try {
      await this.migrateDecks(record);
      const moved = await this.read();
      const left = unmigratedDecksOf(moved).length;
      if (left) throw new Error(`${left} of the old decks could not be migrated.`);
      if (moved) await this.retire(moved);
    } catch (error) {
      console.error('DECK MIGRATION: Migration failed.', record, error);
      throw error;
    }
  }

  private async migrateDecks(record: OldDecksRecord): Promise<void> {
    const userId = this.auth.getUserId();
    // A sign-out empties the storage. Writing on would hand these decks to the next user.
    const isSameUser = () => this.auth.getUserId() === userId;
    const mark = async (old: OldDeck, marks: OldDeck) => {
      const storage = await this.storage.instance();
      Object.assign(old, marks);
      if (isSameUser()) await storage.set(OLD_DECKS_KEY, structuredClone(record));
    };
    const complete = async (old: OldDeck) => {
      await this.storage.flush();
      await mark(old, { _migrationStatus: 'complete' });
    };

    const waiting = new Map<string, OldDeck>();
    for (const old of unmigratedDecksOf(record)) {
      if (this.decks.query.getEntity(old._migrationId)) await complete(old);
      else waiting.set(Uuids.generateUUID(), old);
    }

    for (const converted of await this.convert(waiting)) {
      if (!isSameUser()) throw new Error('The user signed out during the migration.');
      try {
        const old = waiting.get(converted.id);
        if (!old) throw new Error('Migrated deck ID was not found in original decks.');
        waiting.delete(converted.id);
        await mark(old, { _migrationId: this.create(converted).id });
        await complete(old);
      } catch (error) {
        console.error('DECK MIGRATION: Deck failed to migrate.', converted.id, converted, error);
      }
    }
    void this.sync.requestSync({ catchUp: true });
  }

  /** The ids go only into the copies: in the record, an id would make a "SAVED" deck look safe. */
  private async convert(decks: ReadonlyMap<string, OldDeck>): Promise<Deck[]> {
    if (!decks.size) return [];
    const copies = [...decks].map(([id, old]) => ({ ...old, id }));
    const reply = await firstValueFrom(this.client.getConvertedDecks(copies));
    return (reply?.docs ?? []).filter(Boolean);
  }

  private create({ id: _id, name, ...content }: Deck): Deck {
    return this.decks.createDeck({ ...content, name: `${name || 'Unnamed Deck'} (Updated)` });
  }

  private async retire(record: OldDecksRecord): Promise<void> {
    const storage = await this.storage.instance();
    // Every deck is marked, so a record that stays under its key does no harm.
    await Promise.allSettled([
      storage.set(OLD_DECKS_BACKUP_KEY, record),
      storage.remove(OLD_DECKS_KEY),
    ]);
  }

  private async read(): Promise<OldDecksRecord | null> {
    const storage = await this.storage.instance();
    return structuredClone(await storage.get<OldDecksRecord>(OLD_DECKS_KEY));
  }
}
