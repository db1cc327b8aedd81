import { type Deck, getCombinedZones } from '#decks/core/pure';
import type { Database } from '../database';
import { isPrecon } from '../decks/precon-decks';
import type { OwnedDocuments } from '../documents/owned-documents';
import { PlayCounts } from './play-counts';

/**
 * What the public decks play, kept in memory. Triggers note every deck that is saved or deleted
 * (with its account, too), and only those decks are read again.
 */
export class PublicDecks {
  private readonly all = new PlayCounts();
  private readonly byFormat = new Map<string, PlayCounts>();

  constructor(
    private readonly database: Database,
    private readonly documents: Pick<OwnedDocuments<Deck>, 'read'>,
  ) {
    const note = (event: string, row: string) =>
      `CREATE TEMP TRIGGER deck_${event} AFTER ${event} ON main.decks
       BEGIN INSERT INTO changed_decks VALUES (${row}.id); END;`;
    database.exec(`CREATE TEMP TABLE changed_decks AS SELECT id FROM decks WHERE NOT private;
      ${note('insert', 'new')} ${note('update', 'new')} ${note('delete', 'old')}`);
  }

  /** The pools of those formats that have a public deck. No format stands for all decks. */
  poolsOf(formats: readonly string[]): PlayCounts[] {
    this.renew();
    if (!formats.length) return [this.all];
    return [...new Set(formats.map(keyOf))]
      .flatMap((format) => this.byFormat.get(format) ?? [])
      .filter(({ size }) => size > 0);
  }

  /** The pool to measure a deck against: that of its format, or all decks if that has none. */
  peersOf(formats: readonly string[]): PlayCounts {
    return this.poolsOf(formats)[0] ?? this.all;
  }

  private renew(): void {
    const changed = this.database.all<{ id: string }>('DELETE FROM changed_decks RETURNING id');
    for (const id of new Set(changed.map((row) => row.id))) {
      for (const pool of [this.all, ...this.byFormat.values()]) pool.remove(id);
      const deck = this.documents.read(id, undefined);
      const played = getCombinedZones(deck, { zones: ['main', 'command'] });
      // An empty deck would only thin out every share, and a precon's cards are drawn by chance.
      if (!deck || !played.length || isPrecon(deck)) continue;
      const format = keyOf(deck.format ?? '');
      const own = this.byFormat.get(format) ?? new PlayCounts();
      this.byFormat.set(format, own);
      const oracleIds = new Set(played.flatMap(({ oracle_id }) => oracle_id || []));
      for (const pool of [this.all, own]) pool.add(id, oracleIds);
    }
  }
}

function keyOf(format: string): string {
  return format.trim().toLowerCase();
}
