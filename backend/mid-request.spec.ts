/*
 * Checks what happens when the session or the time runs out while a request is at work. Both tests
 * share one back end on a temporary data folder, which is removed at the end.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { changeAccount } from './accounts/change-account';
import { type Backend, openBackend } from './backend';
import { createServer } from './server';
import { readSettings } from './settings';

// The back end runs in this process, since only so can a test step in while a request is at work.
describe('in the middle of a request', () => {
  const DATA_DIR = mkdtempSync(path.join(tmpdir(), 'quivane-'));
  let backend: Backend;

  beforeAll(async () => {
    backend = await openBackend(readSettings({ DATA_DIR }));
  });
  // Without this, the faked clocks of the last test would outlive it.
  afterEach(() => vi.restoreAllMocks());
  afterAll(() => rmSync(DATA_DIR, { recursive: true, force: true }));

  it('changes no account if the session ends while the password is hashed', async () => {
    const { users, sessions } = backend;
    const { id } = users.create('ada@example.org', 'old hash');
    const changes = { email: 'eve@example.org', password: 'taken over' };
    // Not awaited on purpose: the change has begun with a valid session, which the next line ends
    // before the promise is settled.
    const changing = changeAccount(backend, sessions.start(id), changes, 'http://localhost');
    sessions.endAll(id);

    await expect(changing).rejects.toThrow('Please sign in.');
    // The refusal alone isn't enough: neither the new address nor the new password may have been
    // stored.
    expect(users.get(id).local.email).toBe('ada@example.org');
    expect(users.passwordHashOf(id)).toBe('old hash');
  });

  it('gives up validating and converting decks when the time is used up', async () => {
    const server = await createServer(backend);
    const deck = { id: 'a', format: 'modern', main: [{ id: 'b', quantity: 1 }] };
    const statuses = () =>
      Promise.all(
        Object.entries({ 'v1/decks/validate': deck, 'decks/convert/v1': { decks: [deck] } }).map(
          async ([name, body]) =>
            (await server.inject({ method: 'POST', url: `/api/${name}`, body })).statusCode,
        ),
      );
    // With the real clocks both requests pass, so the later 400s come from the time and not from
    // the deck.
    expect(await statuses()).toEqual([200, 200]);

    let [clock, used] = [0, 0];
    // Every reading is five seconds after the last, on the wall clock in milliseconds and on the
    // processor clock in microseconds.
    vi.spyOn(performance, 'now').mockImplementation(() => (clock += 5000));
    vi.spyOn(process, 'threadCpuUsage').mockImplementation(() => ({
      user: (used += 5_000_000),
      system: 0,
    }));
    expect(await statuses()).toEqual([400, 400]);
    await server.close();
  });
});
