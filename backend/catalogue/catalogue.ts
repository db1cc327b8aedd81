import type { CardPrices } from '#cards/core/pure';
import type { Database } from '../database';
import { withPictures } from '../pictures/picture-urls';
import { keptDays } from '../prices/kept-days';
import { madeUpDays } from '../prices/made-up-days';
import type { PriceDays } from '../prices/price-history';
import { CardIndex } from '../search/card-index';
import type { Settings } from '../settings';
import { type CatalogueFacts, readCatalogueFacts } from './catalogue-tables';
import type { FullCard } from './full-card';

/** Reads the loaded catalogue. Searches work on row numbers; only what is shown gets parsed. */
export class Catalogue {
  readonly facts: CatalogueFacts;
  readonly index: CardIndex;
  /** Absent while there is no price history. */
  readonly priceDays?: PriceDays;
  /** The cards that had another oracle id before: by the present one, all of them. */
  private readonly oracleIds = new Map<string, string[]>();

  constructor(
    private readonly database: Database,
    private readonly pictures: Settings['pictures'],
  ) {
    const facts = readCatalogueFacts(database);
    if (!facts) throw new Error('No catalogue has been loaded.');
    this.facts = facts;
    // A page of cards lies all over the file; mapped, it is read without a system call per card.
    database.exec(`PRAGMA mmap_size = ${2 ** 30}`);
    this.index = new CardIndex(database, facts.order, facts.successors);
    for (const [former, present] of Object.entries(facts.successors ?? {})) {
      this.oracleIds.set(present, [...(this.oracleIds.get(present) ?? [present]), former]);
    }
    if (facts.isSample) this.priceDays = madeUpDays();
    else if (facts.day) this.priceDays = keptDays(database, facts.day);
  }

  cardAt(row: number): FullCard {
    const [card] = this.cardsAt([row]);
    if (!card) throw new Error(`The catalogue has no row ${row}.`);
    return card;
  }

  /** Reads the cards of these rows in the given order, with one SQL statement for speed. */
  cardsAt(rows: readonly number[]): FullCard[] {
    const stored = this.database.all<{ record: string; summary: string | null }>(
      `SELECT record, summary FROM json_each(?) AS wanted
       CROSS JOIN cards ON row = wanted.value LEFT JOIN card_summaries USING (oracle_id)`,
      JSON.stringify(rows),
    );
    // The sample's prices are those of the current day, like its price history.
    const updated = this.facts.day ?? new Date().toISOString().slice(0, 10);
    return stored.map(({ record, summary }) => {
      const card = JSON.parse(record) as FullCard;
      if (summary) {
        card.prices.summary = { ...(JSON.parse(summary) as CardPrices['summary']), updated };
      }
      card.all_oracle_ids = this.oracleIds.get(this.index.currentOracleId(card.oracle_id));
      return withPictures(card, this.pictures);
    });
  }

  byId(id: string): FullCard | undefined {
    const found = this.database.get<{ row: number }>('SELECT row FROM cards WHERE id = ?', id);
    return found && this.cardAt(found.row);
  }

  /** The printing that stands for a card. */
  byOracleId(oracleId: string): FullCard | undefined {
    return this.firstWith('oracle_id', oracleId);
  }

  byName(name: string): FullCard | undefined {
    return this.firstWith('name', name);
  }

  /** Finds a printing by set and collector number. Of several languages, English wins. */
  byNumber(setCode: string, collectorNumber: string): FullCard | undefined {
    const inSet = new Set(this.index.rowsWith('set_code', setCode));
    const cards = this.index
      .rowsWith('collector_number', collectorNumber)
      .filter((row) => inSet.has(row))
      .map((row) => this.cardAt(row));
    return cards.find(({ lang }) => lang === 'en') ?? cards[0];
  }

  private firstWith(path: 'oracle_id' | 'name', value: string): FullCard | undefined {
    const [row] = this.index.rowsWith(path, value);
    return row === undefined ? undefined : this.cardAt(row);
  }
}
