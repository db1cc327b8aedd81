/*
 * Builds the state that the server's routes share. `openBackend` runs once the settings are known,
 * works on a database that the caller may supply, and passes that same database to each store that
 * needs one. The order matters, since later services are built from earlier ones.
 */
import { MailLinks } from './accounts/mail-links';
import { Sessions } from './accounts/sessions';
import { readSigningKey } from './accounts/signing-key';
import { Users } from './accounts/users';
import { ReplyCache } from './cache/reply-cache';
import { Catalogue } from './catalogue/catalogue';
import { updateCatalogue } from './catalogue/update-catalogue';
import type { Database } from './database';
import { Decks } from './decks/decks';
import { SampleMetagame } from './metagame/sample/sample-metagame';
import { openDatabase } from './open-database';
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
  /**
   * Routes see just `current`; the lookup of a single deck reaches `Decks` as a callback below.
   */
  metagame: Pick<SampleMetagame, 'current'>;
}

/** Brings the catalogue up to date, and makes the stores. */
export async function openBackend(
  settings: Settings,
  database = openDatabase(settings.dataDir),
): Promise<Backend> {
  // Awaited before anything is built, so a caller gets no `Backend` while the update is running,
  // and none at all if it fails.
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
