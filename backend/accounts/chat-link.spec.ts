/*
 * Checks that the chat link lives apart from the preferences although clients read it there. The
 * first test works over HTTP, and the second opens `Users` repeatedly on one in-memory database to
 * run the move from the older layout.
 */
import { buildBulkCard, TestBackend } from '#backend/testing';
import { Database } from '../database';
import type { SignInReply } from './sessions';
import { Users } from './users';

describe('the chat link', () => {
  it('can be neither forged nor dropped by saving the preferences', async () => {
    const backend = await TestBackend.start({ cards: [buildBulkCard({ name: 'Bear' })] });
    onTestFinished(() => backend.stop());
    const { user, token } = await backend.signUp();
    const send = <Body>(line: string, body?: object) =>
      backend.request<Body>(line, { token, body });
    const [link, preferences] = [
      `/api/social/discord/${user.id}`,
      `/api/v1/users/${user.id}/preferences`,
    ];
    // Looks in three places, since the link shows on the user, in the preferences inside the user,
    // and in the preferences route.
    async function expectLink(discord: object | null): Promise<void> {
      const social = { discord };
      const renewed = await send<SignInReply>('GET /api/v1/auth/refresh');
      expect(renewed.body.user).toMatchObject({ social, preferences: { social } });
      expect((await send(`GET ${preferences}`)).body).toMatchObject({ social });
    }

    await send(`PUT ${preferences}`, { social: { discord: { user_id: 'forged' } } });
    await expectLink(null);
    await send(`POST ${link}?verify=1`, { user_id: '7' });
    // Saves without `social`, with a malformed one, with the link removed and with another link;
    // none may alter the stored `7`.
    for (const social of [undefined, 'text', { discord: null }, { discord: { user_id: '8' } }]) {
      await send(`PUT ${preferences}`, { social });
      await expectLink({ user_id: '7' });
    }
    await send(`DELETE ${link}`);
    await expectLink(null);
  });

  it('is taken out of the preferences of an older file, once', () => {
    const database = new Database(':memory:');
    onTestFinished(() => database.close());
    const older = new Users(database, []);
    const discord = { user_id: '7', user_nickname: 'Zoë' };
    // A valid link, one that is a mere string, and no preferences at all: only the first has a
    // textual `user_id` to move.
    const ids = [{ version: 32, social: { discord } }, { social: { discord: 'x' } }, null].map(
      (preferences, index) => {
        const { id } = older.create(`player${index}@example.org`, 'hash');
        const text = preferences && JSON.stringify(preferences);
        database.run('UPDATE users SET preferences = ? WHERE id = ?', text, id);
        return id;
      },
    );
    // Without the column the table looks like an older one, so the next `Users` adds it and moves
    // the links.
    database.exec('ALTER TABLE users DROP COLUMN chat_link');

    const users = new Users(database, []);
    expect(ids.map((id) => users.get(id).social.discord)).toEqual([discord, null, null]);
    expect(users.get(ids[0]!).preferences).toEqual({ version: 32, social: { discord } });
    users.setChatLink(ids[0]!, null);
    // The column exists by now, so opening again moves nothing and the dropped link stays dropped.
    expect(new Users(database, []).get(ids[0]!).social.discord).toBeNull();
  });
});
