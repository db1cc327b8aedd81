/*
 * Measures dry runs of the admin's notices over 10,000 accounts, once to everyone and once to
 * those near a place. It fills a temporary database, signs in as the first account and sends the
 * requests to the server. Both figures are compared with merely reading and parsing the
 * preferences of all accounts.
 */
import { randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { defaultPreferences } from '#core/pure';
import { type Backend, openBackend } from '../backend/backend';
import { createServer } from '../backend/server';
import { readSettings } from '../backend/settings';
import { type Benchmark, measure, type Row, within } from './harness';

const ACCOUNTS = 10_000;
/**
 * `addAccounts` makes this account as number 0, and the settings name it as admin; both have to
 * agree.
 */
const ADMIN = 'player0@example.org';

/** Accounts with whole preferences, spread over a few hundred miles. */
function addAccounts({ database, users }: Backend): void {
  // One transaction for all accounts spares a commit for each write.
  database.transaction(() => {
    for (let n = 0; n < ACCOUNTS; n++) {
      const preferences = defaultPreferences();
      Object.assign(preferences.location.lastKnown, { latitude: 48 + n / 2000, longitude: 11 });
      const { id } = users.create(`player${n}@example.org`, randomUUID());
      users.setPreferences(id, { ...preferences });
      users.markVerified(id);
    }
  });
}

async function measureDryRuns(backend: Backend): Promise<Row[]> {
  const { database, users, sessions } = backend;
  const server = await createServer(backend);
  const { token } = await sessions.signInReply(sessions.start(users.byIdOrEmail(ADMIN).id));
  const dryRun = async (to: string, audience: object) => {
    const reply = await server.inject({
      method: 'POST',
      url: `/api/v1/admin/notify/${to}`,
      headers: { authorization: `JWT ${token}` },
      body: { title: 'Hello', message: 'There is news.', pretend: true, ...audience },
    });
    // Stops the benchmark if the notice reached nobody or the reply is an error. The negated form
    // also catches text that is no number, since NaN > 0 is false.
    if (!(Number(reply.body) > 0)) throw new Error(`The dry run answered ${reply.body}`);
  };
  const reference = await measure(() =>
    database
      .all<{ preferences: string }>('SELECT preferences FROM users')
      .map(({ preferences }): unknown => JSON.parse(preferences)),
  );

  const rows: Row[] = [];
  // Each key is the last part of the address. Latitudes run from 48 to just under 53, so player
  // 4,000 is at the centre: 48 + 4000 / 2000 = 50.
  const audiences = { all: {}, location: { lat: 50, long: 11, radius: 100 } };
  for (const [to, audience] of Object.entries(audiences)) {
    rows.push(
      within(2, {
        work: `notices: a dry run of "notify/${to}" over 10,000 accounts`,
        ours: await measure(() => dryRun(to, audience)),
        reference,
        against: 'reading and parsing their preferences',
      }),
    );
  }
  await server.close();
  return rows;
}

const benchmark: Benchmark = async () => {
  const DATA_DIR = mkdtempSync(`${tmpdir()}/quivane-`);
  try {
    const backend = await openBackend(readSettings({ DATA_DIR, ADMIN_EMAILS: ADMIN }));
    addAccounts(backend);
    return await measureDryRuns(backend);
  } finally {
    rmSync(DATA_DIR, { recursive: true, force: true });
  }
};

export default benchmark;
