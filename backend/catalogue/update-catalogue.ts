import { hash } from 'node:crypto';
import { stat } from 'node:fs/promises';
import path from 'node:path';
import type { Database } from '../database';
import { sampleCards } from '../sample';
import { readCatalogueFacts } from './catalogue-tables';
import { type CatalogueSource, loadCatalogue } from './load-catalogue';
import { readBulkFile } from './read-bulk-file';
import { readRulings } from './read-rulings';

/** Raise this when the stored form of the catalogue changes, so that it is loaded anew. */
const STORED_FORM = 8;

type Report = (line: string) => void;

function sampleSource(): CatalogueSource {
  const records = sampleCards();
  const fingerprint = `${STORED_FORM} ${hash('sha256', JSON.stringify(records))}`;
  return { records, fingerprint, isSample: true };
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
    fingerprint: `${STORED_FORM} ${files.join(' ')}`,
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
