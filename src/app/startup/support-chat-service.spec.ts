/*
 * Drives the chat service with a fake messenger, script loader and client id, so nothing is
 * fetched. Fake timers step through the wait for the boot, and the tests play the messenger's part
 * by calling the listeners that the service handed to it. What the user would notice is read as a
 * pair: whether the chat counts as open, and whether the progress bar runs.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { RequestProgress } from '#navigation';
import { AuthService, ClientIdService, Environment, ScriptLoaderService } from '#core';
import { provideTestCore, signIn, TEST_USER_ID } from '#core/testing';
import { FeedbackService } from '#shell/services';
import type { ChatMessenger } from '#platform';
import { testPlugin } from '#platform/testing';
import { CHAT_MESSENGER } from './chat-messenger';
import { SupportChatService } from './support-chat-service';

const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);

function setUp(workspace = 'team') {
  // Has to be set before the service is injected, which reads it once, as it is created. It is
  // shared by all tests, hence the reset after each.
  Environment.SUPPORT_CHAT_ID = workspace;
  const messenger = testPlugin<ChatMessenger>();
  const loadScripts = vi.fn(async () => true);
  TestBed.configureTestingModule({
    providers: [
      provideTestCore(),
      { provide: CHAT_MESSENGER, useValue: messenger },
      { provide: ScriptLoaderService, useValue: { loadScripts } },
      { provide: ClientIdService, useValue: { getClientId: async () => 'client' } },
    ],
  });
  const [chat, feedback] = [TestBed.inject(SupportChatService), TestBed.inject(FeedbackService)];
  const state = () => ({
    open: feedback.visible(),
    busy: TestBed.inject(RequestProgress).isBusy(),
  });
  return { messenger, loadScripts, chat, feedback, state };
}

describe('SupportChatService', () => {
  beforeEach(() => void vi.useFakeTimers());

  afterEach(() => {
    Environment.SUPPORT_CHAT_ID = '';
    vi.useRealTimers();
  });

  it('is off without its setting', async () => {
    const { chat, feedback, loadScripts, state } = setUp('');
    await chat.show();
    expect(loadScripts).not.toHaveBeenCalled();
    expect(await firstValueFrom(feedback.enabled$)).toBe(false);
    expect(state()).toEqual({ open: false, busy: false });
  });

  it('opens for "Feedback" once it has booted, and follows what the messenger reports', async () => {
    const { chat, feedback, messenger, state } = setUp();
    void feedback.show({ message: 'Hello' });
    // The boot takes 3500 ms: one millisecond earlier the message must still be held back.
    await wait(3499);
    expect(messenger.showNewMessage).not.toHaveBeenCalled();
    await wait(1);
    expect(messenger.showNewMessage).toHaveBeenCalledWith('Hello');
    // The chat counts as open from the request on, but the bar runs until the messenger reports
    // "shown".
    expect(state()).toEqual({ open: true, busy: true });
    const [listeners] = messenger.listen.mock.lastCall!;
    listeners.shown();
    listeners.unreadCountChanged(2);
    expect(state()).toEqual({ open: true, busy: false });
    listeners.hidden();
    expect([state().open, await firstValueFrom(chat.unreadCount$)]).toEqual([false, 2]);
  });

  it('starts anew with every sign-in and sign-out', async () => {
    const { chat, messenger } = setUp();
    void chat.ready();
    // Enough for the first boot, which comes before the wait of 3500 ms.
    await wait(0);
    await signIn({ created: '1970-01-01T00:01:00Z', hash: 'proof' });
    await TestBed.inject(AuthService).logout();
    // Each start has one argument, so the flattened calls are the three sets of parameters in
    // their order.
    const [visitor, member, after] = messenger.start.mock.calls.flat();
    expect(visitor).toMatchObject({ app_id: 'team', app_client_uuid: 'client' });
    // One minute after the epoch is 60,000 ms, which the messenger gets as 60 seconds.
    expect(member).toMatchObject({ user_id: TEST_USER_ID, user_hash: 'proof', created_at: 60 });
    // Nothing of the member may be left in the parameters after the sign-out.
    expect(after).toEqual(visitor);
    expect(messenger.shutDown).toHaveBeenCalledTimes(2);
  });

  it('gives the back button free when it is hidden before it has come', async () => {
    const { chat, messenger, state } = setUp();
    // Not awaited: it would wait for a timer that stands still until `wait` moves it.
    void chat.show();
    chat.hide();
    expect(state()).toEqual({ open: false, busy: false });
    await wait(5000);
    expect(messenger.show).not.toHaveBeenCalled();
  });

  it('gives up when its script cannot be loaded, and tries again next time', async () => {
    const { chat, messenger, loadScripts, state } = setUp();
    // Only the first load fails. The second `show` reaches the messenger only if the failed start
    // was forgotten.
    loadScripts.mockResolvedValueOnce(false);
    await chat.show();
    expect(state()).toEqual({ open: false, busy: false });
    void chat.show();
    await wait(3500);
    expect(messenger.show).toHaveBeenCalledOnce();
  });
});
