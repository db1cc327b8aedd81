import { hash } from 'node:crypto';
import { stat } from 'node:fs/promises';
import type { Database } from '../database';
import { sampleCards } from '../sample';
import { readCatalogueFacts } from './catalogue-tables';
import { type CatalogueSource, loadCatalogue } from './load-catalogue';
import { readBulkFile } from './read-bulk-file';

/** Raise this when the stored form of the catalogue changes, so that it is loaded anew. */
const STORED_FORM = 4;

type Report = (line: string) => void;

function sampleSource(): CatalogueSource {
  const records = sampleCards();
  const fingerprint = `${STORED_FORM} ${hash('sha256', JSON.stringify(records))}`;
  return { records, fingerprint, isSample: true };
}

async function fileSource(file: string, report: Report): Promise<CatalogueSource> {
  const { size, mtimeMs } = await stat(file);
  let reported = -1;
  const records = readBulkFile(file, (share) => {
    const tenths = Math.floor(share * 10);
    if (tenths > reported) report(`Loading the catalogue … ${tenths * 10} %`);
    reported = tenths;
  });
  return { records, fingerprint: `${STORED_FORM} ${size} ${mtimeMs} ${file}`, isSample: false };
}

/**
 * Loads the file, or the sample without one, unless it is loaded already. A broken file throws
 * only when there is no former catalogue to go on with.
 */
export async function updateCatalogue(
  database: Database,
  file: string | undefined,
  report: Report,
): Promise<void> {
  const former = readCatalogueFacts(database);
  try {
    const source = file ? await fileSource(file, report) : sampleSource();
    if (source.fingerprint === former?.fingerprint) return;
    const { loaded, skipped } = await loadCatalogue(database, source);
    report(`Loaded ${loaded} printings from ${file ?? 'the sample'}; skipped ${skipped}.`);
  } catch (error) {
    const problem = `Could not load ${file ?? 'the sample'}: ${(error as Error).message}.`;
    if (!former) throw new Error(problem, { cause: error });
    report(`${problem} The former catalogue stays in use.`);
  }
}
