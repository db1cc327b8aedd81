import { copyFileSync, mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import type { BulkCard } from '#backend/testing';
import { updateCatalogue } from '../backend/catalogue/update-catalogue';
import { Database } from '../backend/database';
import { fingerprint, isStamped, runAndStamp } from '../scripts/stamp.mjs';
import { printing, writeBulkFile } from './large-catalogue';

const FOLDER = path.join(import.meta.dirname, '../.cache/bench');
const DATABASE = 'quivane.sqlite';
/** What decides the cards and their stored form. */
const SOURCES = [
  'bench/{large,prepared}-catalogue.ts',
  'backend/{catalogue,random,search}/**',
  'backend/testing/build-bulk-card.ts',
];

interface Catalogue {
  size: number;
  card: (number: number) => BulkCard;
}

export const CATALOGUES = {
  large: { size: 100_000, card: printing },
  /** One printing for each entry of a very large binder. */
  binder: { size: 20_000, card: printing },
  /** For the decks and the binder of a large account. The back end draws the images itself. */
  account: { size: 4000, card: (number) => ({ ...printing(number), image_uris: undefined }) },
} satisfies Record<string, Catalogue>;

/** Gives the bulk card file. It is written and loaded into a database once, and both are kept. */
export async function prepareCatalogue({ size, card }: Catalogue): Promise<string> {
  const folder = path.join(FOLDER, String(size));
  const [file, stamp] = [path.join(folder, 'cards.json'), path.join(folder, 'stamp')];
  const sources = fingerprint(SOURCES, { exclude: ['**/*.spec.*'] });
  if (isStamped(stamp, sources)) return file;

  console.error(`Preparing a catalogue of ${size} printings …`);
  await runAndStamp(stamp, sources, async () => {
    rmSync(folder, { recursive: true, force: true });
    mkdirSync(folder, { recursive: true });
    writeBulkFile(file, size, card);
    const database = new Database(path.join(folder, DATABASE));
    await updateCatalogue(database, file, () => undefined).finally(() => database.close());
    return { ok: true };
  });
  return file;
}

/** Does the work with the settings of a back end whose new data folder holds the catalogue. */
export async function withCatalogue<T>(
  catalogue: Catalogue,
  work: (settings: Record<'CATALOGUE' | 'DATA_DIR', string>) => Promise<T>,
): Promise<T> {
  const CATALOGUE = await prepareCatalogue(catalogue);
  const DATA_DIR = mkdtempSync(path.join(tmpdir(), 'quivane-bench-'));
  try {
    copyFileSync(path.join(path.dirname(CATALOGUE), DATABASE), path.join(DATA_DIR, DATABASE));
    return await work({ CATALOGUE, DATA_DIR });
  } finally {
    rmSync(DATA_DIR, { recursive: true, force: true });
  }
}
