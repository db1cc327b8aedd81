import { ErrorHandler, inject, signal } from '@angular/core';
import { Timer } from '#util';
import { DeckMigrationService } from './deck-migration-service';

/** Long enough to read the notice, however quick the run. */
const LINGER_MILLIS = 3000;

/** Runs the migration for the overview, and knows what to tell the user. Needs an injection context. */
export class MigrationNotice {
  private readonly migration = inject(DeckMigrationService);
  private readonly errors = inject(ErrorHandler);
  private attempt?: Promise<boolean>;

  readonly state = signal<'hidden' | 'running' | 'failed'>('hidden');

  /** Resolves to whether there were decks to move, and all of them have moved. Never fails. */
  migrate(): Promise<boolean> {
    return (this.attempt ??= this.run().finally(() => (this.attempt = undefined)));
  }

  private async run(): Promise<boolean> {
    const linger = () => Timer.fn(() => undefined, LINGER_MILLIS);
    try {
      const isRequired = await this.migration.isMigrationRequired();
      if (isRequired) {
        this.state.set('running');
        await this.migration.beginMigration();
        await linger();
      }
      this.state.set('hidden');
      return isRequired;
    } catch (error) {
      await linger();
      this.state.set('failed');
      console.error('DECK MIGRATION: Migration failed due to error.', error);
      this.errors.handleError(error);
      return false;
    }
  }
}
