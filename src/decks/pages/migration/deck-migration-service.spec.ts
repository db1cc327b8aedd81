/*
 * Exercises the deck migration through its public entry point while the convert request is
 * answered by hand. The start helper puts an old record into storage before it injects the
 * service, and returns the tools the tests share. A run that has to convert decks cannot settle
 * until its request is answered, so the tests await the run and the answer together.
 */
import { TestBed } from '@angular/core/testing';
import { AuthService, StorageService } from '#core';
import { mockHttp } from '#core/testing';
import { startDecks } from '#decks/core/testing';
import { DeckMigrationService } from './deck-migration-service';
import { OLD_DECKS_BACKUP_KEY, OLD_DECKS_KEY, type OldDeck } from './old-decks';

async function start(active: OldDeck[]) {
  // Failing runs log through console.error. The mock keeps that out of the output and is undone
  // after each test.
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const { decks } = await startDecks();
  const storage = await TestBed.inject(StorageService).instance();
  await storage.set(OLD_DECKS_KEY, { active });
  const service = TestBed.inject(DeckMigrationService);
  // The run reads storage asynchronously before it posts, so the request has to be polled for.
  const request = () => vi.waitFor(() => mockHttp.expect('POST /decks/convert/v1'));
  // A test can pass change to alter which decks come back. The reply carries only id and name.
  const answer = async (change = (sent: OldDeck[]) => sent) => {
    const open = await request();
    const docs = change((open.request.body as { decks: OldDeck[] }).decks);
    open.flush({ docs: docs.map(({ id, name }) => ({ id, name })) });
  };
  const names = () => decks.query.getAll().map(({ name }) => name);
  return { storage, service, request, answer, names };
}

describe('the migration of old decks', () => {
  afterEach(() => void vi.restoreAllMocks());

  it('makes each unsaved deck once for overlapping triggers, and retires the record', async () => {
    const saved = { id: 'x', state: 'SAVED', name: 'Saved' };
    const { service, answer, names, storage } = await start([{ name: 'Burn' }, saved, {}]);
    // Only one reply is given, so both calls have to share one run.
    await Promise.all([service.beginMigration(), service.beginMigration(), answer()]);
    expect(names()).toEqual(['Burn (Updated)', 'Unnamed Deck (Updated)']);
    expect(await storage.get(OLD_DECKS_KEY)).toBeNull();
    expect(await storage.get(OLD_DECKS_BACKUP_KEY)).toBeTruthy();
  });

  it('fails while a deck is left behind, and moves that deck with a later run', async () => {
    const { service, answer, request, names } = await start([
      { name: 'Left', state: 'SAVED' },
      { name: 'Moved' },
    ]);
    const run = () => service.beginMigration();
    const offline = request().then((open) => open.error(new ProgressEvent('error')));
    await Promise.all([expect(run()).rejects.toBeTruthy(), offline]);
    // The unknown id matches no waiting deck, so that deck is logged and skipped while the other
    // is made. One is left, hence the count in the error.
    const mangled = answer(([left, moved]) => [{ ...left, id: 'unknown' }, moved!]);
    await Promise.all([expect(run()).rejects.toThrow('1 of the old decks'), mangled]);
    await Promise.all([run(), answer()]);
    expect(names()).toEqual(['Moved (Updated)', 'Left (Updated)']);
  });

  it('marks no deck complete before it is on the disk, and does not make it again', async () => {
    const { service, answer, names } = await start([{ name: 'Burn' }]);
    // The deck is created and its new id recorded before this flush fails, so only the "complete"
    // mark is missing.
    vi.spyOn(TestBed.inject(StorageService), 'flush').mockRejectedValueOnce(new Error('full'));
    await Promise.all([expect(service.beginMigration()).rejects.toThrow(), answer()]);
    // No answer is needed: the recorded id is found in the store, so nothing is sent for
    // conversion.
    await service.beginMigration();
    expect(names()).toEqual(['Burn (Updated)']);
  });

  it('makes a deck again that a reload has lost', async () => {
    const { service, answer, names } = await start([{ name: 'Burn', _migrationId: 'lost' }]);
    await Promise.all([service.beginMigration(), answer()]);
    expect(names()).toEqual(['Burn (Updated)']);
  });

  it('makes no deck after its user has signed out', async () => {
    const { service, answer, names } = await start([{ name: 'Burn' }]);
    // The sign-out happens before the reply is delivered, so the run meets a changed user before
    // it creates anything.
    const late = answer((sent) => {
      TestBed.inject(AuthService).removeAuthenticated();
      return sent;
    });
    await Promise.all([expect(service.beginMigration()).rejects.toThrow('signed out'), late]);
    expect(names()).toEqual([]);
  });
});
