import { hash } from 'node:crypto';
import { stat } from 'node:fs/promises';
import path from 'node:path';
import { Database } from '../database';
import { sampleCards } from '../sample';
import { readCatalogueFacts } from './catalogue-tables';
import { type CatalogueSource, loadCatalogue } from './load-catalogue';
import { readBulkFile } from './read-bulk-file';
import { readRulings } from './read-rulings';
import { toCard } from './to-card';

const TABLES = ['cards', 'card_summaries', 'card_columns', 'catalogue'];

type Report = (line: string) => void;

const digest = (value: unknown) =>
  // As null, or a field that has no value here would not count.
  hash(
    'sha256',
    JSON.stringify(value, (_, member: unknown) => member ?? null),
  );

/**
 * A digest of all that the catalogue holds of one full card. It changes with the stored form, so
 * that the catalogue is then loaded anew.
 */
async function storedForm(): Promise<string> {
  const records = sampleCards().filter(({ name }) => name === 'Doomed Traveler');
  const database = new Database(':memory:');
  await loadCatalogue(database, { records, fingerprint: '', isSample: true });
  const stored = TABLES.map((table) => database.all(`SELECT * FROM ${table}`));
  database.close();
  return digest([records.map(toCard), stored]);
}

function sampleSource(): CatalogueSource {
  const records = sampleCards();
  return { records, fingerprint: digest(records), isSample: true };
}

async function fingerprintOf(file: string): Promise<string> {
  const { size, mtimeMs } = await stat(file);
  return `${size} ${mtimeMs} ${file}`;
}

/** The day in the file's name ("default-cards-20260301100412.json"), else of its last change. */
async function dayOf(file: string): Promise<string> {
  const named = /(?<!\d)(20\d\d)-?(\d\d)-?(\d\d)/.exec(path.basename(file));
  const time = Date.parse(named?.slice(1).join('-') ?? '') || (await stat(file)).mtimeMs;
  return new Date(time).toISOString().slice(0, 10);
}

async function fileSource(
  file: string,
  report: Report,
  rulings?: string,
): Promise<CatalogueSource> {
  const files = await Promise.all((rulings ? [file, rulings] : [file]).map(fingerprintOf));
  let reported = -1;
  const records = readBulkFile(file, (share) => {
    const tenths = Math.floor(share * 10);
    if (tenths > reported) report(`Loading the catalogue … ${tenths * 10} %`);
    reported = tenths;
  });
  return {
    records,
    fingerprint: files.join(' '),
    isSample: false,
    day: await dayOf(file),
  };
}

/**
 * Loads the file, or the sample without one, unless it is loaded already. A broken file throws
 * only when there is no former catalogue to go on with.
 */
export async function updateCatalogue(
  database: Database,
  file: string | undefined,
  report: Report,
  rulingsFile?: string,
): Promise<void> {
  const former = readCatalogueFacts(database);
  try {
    const source = file ? await fileSource(file, report, rulingsFile) : sampleSource();
    source.fingerprint = `${await storedForm()} ${source.fingerprint}`;
    if (source.fingerprint === former?.fingerprint) return;
    if (file && rulingsFile) source.rulings = await readRulings(rulingsFile);
    const { loaded, skipped } = await loadCatalogue(database, source);
    report(`Loaded ${loaded} printings from ${file ?? 'the sample'}; skipped ${skipped}.`);
  } catch (error) {
    const problem = `Could not load ${file ?? 'the sample'}: ${(error as Error).message}.`;
    if (!former) throw new Error(problem, { cause: error });
    report(`${problem} The former catalogue stays in use.`);
  }
}
