/*
 * Runs NativeIdentity on a test plugin handed to its constructor, with mocked answers and events
 * emitted by hand.
 */
import { testPlugin } from '../testing';
import { NativeIdentity, type NativeSignInPlugin } from './native-identity';

describe('NativeIdentity', () => {
  it('asks the plugin for a token only while somebody is signed in', async () => {
    const plugin = testPlugin<NativeSignInPlugin>({ getIdToken: async () => ({ token: 'id' }) });
    // The first question finds nobody, so the token call is skipped and null comes back; later
    // ones find user "a" and yield "id".
    plugin.getCurrentUser
      .mockResolvedValueOnce({ user: null })
      .mockResolvedValue({ user: { uid: 'a' } });
    const identity = new NativeIdentity(plugin);
    expect([await identity.getIdToken(), await identity.getIdToken()]).toEqual([null, 'id']);
  });

  it('reports changes to the latest listener only', async () => {
    const plugin = testPlugin<NativeSignInPlugin>();
    const identity = new NativeIdentity(plugin);
    const [first, second] = [vi.fn(), vi.fn()];
    await identity.watchUser(first);
    await identity.watchUser(second);
    // Emitted once both registrations are done, so a leftover first listener would show up as a
    // call.
    plugin.emit('authStateChange', { user: { uid: 'a' } });
    expect([first.mock.calls, second.mock.calls]).toEqual([[], [[{ uid: 'a' }]]]);
  });
});
