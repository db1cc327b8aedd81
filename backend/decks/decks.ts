import { hash, randomUUID } from 'node:crypto';
import type { CardDetails } from '#cards/core/pure';
import {
  ALL_ZONES,
  type Deck,
  type DeckCard,
  type DeckChange,
  type DeckDiff,
  DeckPatch,
  getDeckColors,
  zoneOf,
} from '#decks/core/pure';
import type { PagedResult } from '#util';
import type { Catalogue } from '../catalogue/catalogue';
import type { Database } from '../database';
import { OwnedDocuments, type Stored } from '../documents/owned-documents';
import { withinTime } from '../documents/within-time';
import { type PageQuery, pageWithin } from '../http/paging';
import { preconDecks } from './precon-decks';
import { SAMPLE_DECKS_DATE, sampleDecks } from './sample-decks';
import { tourDeck } from './tour-deck';

const DIFF_VERSION = 1;
const DIFF_MS = 300;

/** The stored decks, each with the history of its saves. */
export class Decks {
  readonly documents: OwnedDocuments<Deck>;

  constructor(
    private readonly database: Database,
    private readonly catalogue: Catalogue,
    tourDeckId: string,
    eventDeck?: (id: string) => Stored<Deck> | undefined,
  ) {
    this.documents = new OwnedDocuments<Deck>(database, 'decks', {
      builtIn: eventDeck,
      complete: (deck) => this.complete(deck),
      forOthers: withoutPrivateDetails,
      saved: (deck, previous) => this.recordChange(deck, previous),
    });
    database.exec(`CREATE TABLE IF NOT EXISTS deck_changes (
      deck_id TEXT NOT NULL REFERENCES decks ON DELETE CASCADE,
      version INTEGER NOT NULL,
      record TEXT NOT NULL,
      PRIMARY KEY (deck_id, version)
    )`);
    this.documents.publish(
      [...sampleDecks(catalogue), ...tourDeck(catalogue, tourDeckId), ...preconDecks(catalogue)],
      SAMPLE_DECKS_DATE,
    );
  }

  /** Newest first, and for the owner alone: earlier versions may hold what was never public. */
  changes(id: string, readerId: string | undefined, query: PageQuery): PagedResult<DeckChange> {
    const listed = `SELECT version, octet_length(record) AS size FROM deck_changes
      WHERE deck_id = ? ORDER BY version DESC`;
    const isOwner = !!readerId && this.documents.read(id, readerId)?.sourceId === readerId;
    const rows = isOwner ? this.database.all<{ version: number; size: number }>(listed, id) : [];
    const page = pageWithin(rows, query, ({ size }) => size);
    const sql = 'SELECT record FROM deck_changes WHERE deck_id = ? AND version = ?';
    const docs = page.docs.flatMap(({ version }) =>
      this.database.all<{ record: string }>(sql, id, version),
    );
    return { ...page, docs: docs.map(({ record }) => JSON.parse(record) as DeckChange) };
  }

  /** Lists of decks show their colours without fetching any card. */
  private complete(deck: Stored<Deck>): Stored<Deck> {
    const withCard = (entry: DeckCard) => ({ ...this.catalogue.byId(entry.id ?? ''), ...entry });
    const [main, sb, command] = (['main', 'sb', 'command'] as const).map((zone) =>
      zoneOf(deck, zone).map(withCard),
    );
    const colors = getDeckColors({ format: deck.format, main, sb, command }).map(
      ({ code }) => code,
    );
    // The diff against nothing holds all of the content and none of the bookkeeping.
    const checksum = hash('sha1', JSON.stringify(DeckPatch.diff(deck, undefined)));
    return { ...deck, checksum, details: { ...deck.details, stats: { colors } } };
  }

  private recordChange(deck: Stored<Deck>, previous: Stored<Deck> | undefined): void {
    const diff = diffQuickly(deck, previous);
    // A repeated save, or one of tokens or privacy alone, would be a blank line in the history.
    if (!Object.keys(diff).length) return;
    const change: DeckChange = {
      id: randomUUID(),
      created: deck.updated,
      diff,
      diffVersion: DIFF_VERSION,
      version: deck.version,
      source: 'deck',
      sourceId: deck.id,
      checksum: deck.checksum,
    };
    this.database.run(
      'INSERT INTO deck_changes VALUES (?, ?, ?)',
      deck.id,
      deck.version,
      JSON.stringify(change),
    );
  }
}

/** Cards from a private binder bring the price paid and the notes along, and a deck is public. */
function withoutPrivateDetails(deck: Stored<Deck>): Stored<Deck> {
  const strip = <Entry extends { details?: CardDetails }>(entry: Entry): Entry =>
    entry.details
      ? { ...entry, details: { ...entry.details, notes: undefined, priceAcquired: undefined } }
      : entry;
  const zones = ([...ALL_ZONES, 'tokens'] as const).flatMap((zone) =>
    deck[zone] ? [[zone, deck[zone].map(strip)]] : [],
  );
  const icon = deck.featuredCard && { featuredCard: strip(deck.featuredCard) };
  return { ...deck, ...icon, ...Object.fromEntries(zones) };
}

/** Some texts take the search for what they share minutes. They count as replaced whole. */
function diffQuickly(deck: Deck, previous: Deck | undefined): DeckDiff {
  try {
    return withinTime(DIFF_MS, () => DeckPatch.diff(deck, previous));
  } catch {
    return DeckPatch.diff(deck, previous, { mode: 'whole' });
  }
}
