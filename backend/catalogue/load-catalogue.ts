/*
 * Replaces the stored catalogue within one long transaction. Each record is checked, converted and
 * written at once, while the writer gathers in memory what depends on the whole file: sort and
 * lookup keys, sets, price summaries and picture origins. Once the records run out, `finish` sorts
 * the printings, appends the former ones that the file lacks, and saves summaries, index and
 * facts. The row number ties it all together: it is the index into both key arrays as well as the
 * row in the database and the search index.
 */
import type { Database } from '../database';
import { PriceDayWriter } from '../prices/kept-days';
import { withMadeUpVendors } from '../prices/made-up-vendors';
import { PriceSummaries } from '../prices/price-summaries';
import { IndexBuilder } from '../search/index-builder';
import { type CatalogueFacts, resetCatalogueTables } from './catalogue-tables';
import { defaultOrder, type OrderKey, orderKeyOf } from './default-order';
import { formerCards, keepSample, keysOf } from './former-cards';
import type { FullCard } from './full-card';
import { isBulkCard } from './is-bulk-card';
import { SetCollector, type SetFields } from './set-collector';
import { toCard } from './to-card';

export interface CatalogueSource extends Pick<CatalogueFacts, 'fingerprint' | 'isSample' | 'day'> {
  /** By oracle id. */
  rulings?: ReadonlyMap<string, FullCard['rulings']>;
  records: Iterable<unknown> | AsyncIterable<unknown>;
}

export interface LoadResult {
  loaded: number;
  /** Records that name no printing, are malformed, or repeat an id. */
  skipped: number;
}

/** Writes cards as they come, and keeps of each only what the end of the load needs. */
class CatalogueWriter {
  private readonly index = new IndexBuilder();
  private readonly sets = new SetCollector();
  private readonly summaries = new PriceSummaries();
  private readonly pictureOrigins = new Set<string>();
  private readonly orderKeys: OrderKey[] = [];
  private readonly keys: string[][] = [];
  /**
   * One UTC date for the whole load, in the form that `orderKeyOf` compares as text with release
   * dates.
   */
  private readonly today = new Date().toISOString().slice(0, 10);

  constructor(private readonly database: Database) {}

  /** Adds a card. Returns false if its id is already stored. */
  add(card: FullCard, set: SetFields): boolean {
    // Rows have no gaps, as a repeated id pushes no key: of the ids a, a, b, the first a gets row
    // 0 and b row 1.
    const row = this.orderKeys.length;
    // Has to come first, so that a repeated id counts neither for its set nor for the price
    // summaries.
    if (!this.store(row, card)) return false;
    // At once, so that the file needn't hold two whole catalogues.
    this.database.run('DELETE FROM former_cards WHERE id = ?', card.id);
    this.orderKeys.push(orderKeyOf(card, this.today));
    this.keys.push(keysOf(card));
    this.sets.add(card, set);
    this.summaries.add(row, card);
    return true;
  }

  /**
   * For a former card, `oracleId` may be that of its successor. The column then holds the new id,
   * while the JSON keeps the old one.
   */
  private store(row: number, card: FullCard, oracleId = card.oracle_id): boolean {
    const insert = 'INSERT OR IGNORE INTO cards VALUES (?, ?, ?, ?)';
    if (!this.database.run(insert, row, card.id, oracleId, JSON.stringify(card))) return false;
    this.index.add(row, card);
    for (const url of card.card_faces.flatMap((face) => Object.values(face.image_uris ?? {}))) {
      const origin = /^https?:\/\/[^/?#]+/.exec(url)?.[0];
      if (origin) this.pictureOrigins.add(origin);
    }
    return true;
  }

  finish({ fingerprint, isSample, day }: CatalogueSource): void {
    const order = defaultOrder(this.orderKeys);
    // `formerCards` keeps the first row it meets for each key, so this order makes an oracle id or
    // a name lead to the most ordinary printing.
    const loaded = order.map((row): [string[], number] => [this.keys[row] ?? [], row]);
    const successors: Record<string, string> = {};
    // Former cards take the rows after the loaded ones, and `order` doesn't list them.
    let rows = order.length;
    for (const { card, loadedAs } of formerCards(this.database, loaded)) {
      if (!loadedAs) this.summaries.add(rows, card);
      else if (loadedAs !== card.oracle_id) successors[card.oracle_id] = loadedAs;
      this.store(rows++, card, loadedAs);
    }
    // Not before the loop is through: the generator reads this table as it goes.
    this.database.exec('DROP TABLE former_cards');
    // Within this loop `rows` means the rows of one summary and hides the count that `save` gets
    // below.
    for (const { oracleId, rows, summary } of this.summaries.finish()) {
      this.database.run(
        'INSERT INTO card_summaries VALUES (?, ?)',
        oracleId,
        JSON.stringify(summary),
      );
      for (const row of rows) this.index.add(row, { prices: { summary } });
    }
    this.index.save(this.database, rows);
    const facts: CatalogueFacts = {
      fingerprint,
      isSample,
      day,
      sets: this.sets.finish(),
      pictureOrigins: [...this.pictureOrigins],
      order,
      successors,
    };
    this.database.run('INSERT INTO catalogue VALUES (?)', JSON.stringify(facts));
  }
}

/** Replaces the catalogue by records in the bulk format; on any failure the former one stays. */
export function loadCatalogue(database: Database, source: CatalogueSource): Promise<LoadResult> {
  return database.longTransaction(async () => {
    resetCatalogueTables(database);
    // Before any card is added, because `add` deletes from the former cards those that the file
    // does contain.
    if (!source.isSample) keepSample(database);
    const writer = new CatalogueWriter(database);
    const prices = source.day ? new PriceDayWriter(database) : undefined;
    const result: LoadResult = { loaded: 0, skipped: 0 };
    for await (const record of source.records) {
      const bulk = isBulkCard(record) ? record : undefined;
      const card = bulk && toCard(bulk);
      // Before `add`, which stores the card as JSON; a later change would be lost.
      if (card) card.rulings = source.rulings?.get(card.oracle_id) ?? card.rulings;
      const added = card && writer.add(source.isSample ? withMadeUpVendors(card) : card, bulk);
      // Prices are kept from the plain card, without the made-up vendors, and not for a repeated
      // id.
      if (added) prices?.add(card);
      result[added ? 'loaded' : 'skipped']++;
    }
    // Throwing here undoes the reset above, so a file without a single usable record leaves the
    // old catalogue in place.
    if (!result.loaded) throw new Error('it holds no cards');
    writer.finish(source);
    if (source.day) prices?.save(source.day);
    return result;
  });
}
