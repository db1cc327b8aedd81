import { accessSync, constants, existsSync, mkdirSync } from 'node:fs';
import path from 'node:path';
import { MailLinks } from './accounts/mail-links';
import { Sessions } from './accounts/sessions';
import { readSigningKey } from './accounts/signing-key';
import { Users } from './accounts/users';
import { ReplyCache } from './cache/reply-cache';
import { Catalogue } from './catalogue/catalogue';
import { updateCatalogue } from './catalogue/update-catalogue';
import { Database } from './database';
import { Decks } from './decks/decks';
import { SampleMetagame } from './metagame/sample/sample-metagame';
import type { Settings } from './settings';

/**
 * The stores and services that all route folders share. A store that only one folder uses is made
 * there.
 */
export interface Backend {
  settings: Settings;
  database: Database;
  catalogue: Catalogue;
  cache: ReplyCache;
  users: Users;
  sessions: Sessions;
  mailLinks: MailLinks;
  decks: Decks;
  metagame: Pick<SampleMetagame, 'current'>;
}

function openDatabase(dataDir: string): Database {
  const file = path.join(dataDir, 'quivane.sqlite');
  try {
    mkdirSync(dataDir, { recursive: true, mode: 0o700 });
    accessSync(dataDir, constants.W_OK);
    if (existsSync(file)) accessSync(file, constants.W_OK);
  } catch (cause) {
    throw new Error(`Cannot write to ${dataDir}. Choose another folder with DATA_DIR.`, { cause });
  }
  return new Database(file);
}

/** Opens the data folder, making it at the first start, and brings the catalogue up to date. */
export async function openBackend(settings: Settings): Promise<Backend> {
  const database = openDatabase(settings.dataDir);
  await updateCatalogue(database, settings.catalogue, console.log, settings.rulings);
  const users = new Users(database, settings.adminEmails, settings.betaEmails);
  const catalogue = new Catalogue(database, settings.pictures);
  const metagame = new SampleMetagame(catalogue);
  return {
    settings,
    database,
    catalogue,
    cache: new ReplyCache(),
    users,
    sessions: new Sessions(database, users, readSigningKey(settings.dataDir)),
    mailLinks: new MailLinks(database),
    decks: new Decks(database, catalogue, settings.tourDeckId, (id) => metagame.deck(id)),
    metagame,
  };
}
