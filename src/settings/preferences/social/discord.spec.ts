/*
 * Checks the linking of a Discord account from three sides: reading the callback's query
 * parameters, building the avatar's address, and the service and page that act on both. The first
 * two suites feed tables of cases to plain functions. The last one signs a test user in, puts
 * fakes in the place of the overlays and answers requests through `mockHttp`, so that each case
 * decides when an alert is pressed and whether a request succeeds.
 */
import { TestBed } from '@angular/core/testing';
import { DefaultUrlSerializer, provideRouter } from '@angular/router';
import { AppConstants } from '#core';
import { mockHttp, provideTestCore, signIn, TEST_USER_ID } from '#core/testing';
import { BrowserService } from '#shell/services';
import { FakeOverlays, render } from '#ui/testing';
import { discordAvatarUrl } from './discord-avatar-url';
import { readDiscordCallback } from './discord-callback';
import { DiscordLinkService } from './discord-link-service';
import { PreferencesSocialPage } from './preferences-social-page';

describe('readDiscordCallback', () => {
  // A callback counts only with a filled `user_id` and a filled `verify`. `link` may be absent,
  // but not empty. The nickname falls back to `user_displayname`: with both D and N given, N wins.
  it.each([
    ['user_id=1&verify=v', { user_id: '1' }],
    ['link=discord&user_id=1&verify=v&user_displayname=D', { user_id: '1', user_nickname: 'D' }],
    [
      'user_id=1&verify=v&user_displayname=D&user_nickname=N&user_avatar=a',
      { user_id: '1', user_nickname: 'N', user_avatar: 'a' },
    ],
    ['link=&user_id=1&verify=v', undefined],
    ['user_id=1', undefined],
    ['user_id=&verify=v', undefined],
  ])('reads "%s"', (query, details) => {
    const { queryParamMap } = new DefaultUrlSerializer().parse(`/?${query}`);
    // `toEqual` passes over keys that hold undefined, so a missing nickname or avatar may be left
    // out of the expected details.
    expect(readDiscordCallback(queryParamMap)?.details).toEqual(details);
  });
});

describe('discordAvatarUrl', () => {
  const HOST = 'https://cdn.example.test';
  // A slash at the end of the host is not doubled, and both parts are percent-encoded. Encoding
  // leaves `..` as it is, and in a path that would climb a level, so such an id yields no address.
  // The text "null" counts as no avatar, just like an empty one.
  it.each([
    [`${HOST}/`, '7', 'abc', `${HOST}/avatars/7/abc.png`],
    [HOST, '../x', 'a?b#', `${HOST}/avatars/..%2Fx/a%3Fb%23.png`],
    [HOST, '..', 'abc', undefined],
    [HOST, '7', 'null', undefined],
    [HOST, '7', '', undefined],
    ['', '7', 'abc', undefined],
  ])('at "%s", for user "%s" with avatar "%s"', (host, user_id, user_avatar, url) => {
    expect(discordAvatarUrl(host, { user_id, user_avatar })).toBe(url);
  });
});

describe('the Discord link', () => {
  const LINK = `/social/discord/${TEST_USER_ID}` as const;
  let overlays: FakeOverlays;

  beforeEach(async () => {
    // The cases provoke failures on purpose; this keeps what is logged about them out of the test
    // output.
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    overlays = new FakeOverlays();
    TestBed.configureTestingModule({
      providers: [provideTestCore(), provideRouter([]), overlays.provider],
    });
    await signIn();
  });
  afterEach(() => void vi.restoreAllMocks());

  it.each([
    ['saveDiscordDetails', `POST ${LINK}?verify=v`, 'Failed to link Discord account'],
    ['unlinkDiscord', `DELETE ${LINK}`, 'Failed to unlink Discord account'],
    ['verifyDiscord', `POST ${LINK}/verify`, 'Failed to refresh Discord roles'],
  ] as const)('%s sends only on "Yes", and tells of a failure', async (action, line, header) => {
    // Starts the action without waiting for it, as it can't end before its alert is pressed. The
    // promise comes back inside an object because an async function that returned it bare would
    // wait for it, and the "Yes" case would hang: its request is failed only after `answer` has
    // returned.
    async function answer(label: string) {
      const callback = { verify: 'v', details: { user_id: '1' } };
      const ended = TestBed.inject(DiscordLinkService)[action](callback);
      await (await overlays.top('alert')).press(label);
      return { ended };
    }
    const cancelled = await answer('Cancel');
    await cancelled.ended;
    // Looked at after the action has ended, so no request can still follow.
    expect(mockHttp.pending()).toEqual([]);

    const agreed = await answer('Yes');
    // The request may go out a little after the press, so the call is repeated until it no longer
    // throws.
    await vi.waitFor(() => mockHttp.fail(line));
    const alert = await overlays.top('alert');
    expect(alert.options.header).toBe(header);
    await alert.press('Done');
    await agreed.ended;
    expect(mockHttp.pending()).toEqual([]);
  });

  it.each([
    ['https://fixed.test', 'https://given.test', 'https://given.test'],
    ['https://fixed.test', '', 'https://fixed.test'],
    ['https://fixed.test', 500, 'https://fixed.test'],
    ['', 500, undefined],
  ])('with "%s" built in and the reply "%s", invites to %s', (DISCORD_URL, reply, url) => {
    // `AppConstants` is shared between tests and `TestBed` doesn't reset it. Registered before the
    // change, this also runs when an expectation fails.
    onTestFinished(() => void Object.assign(AppConstants, { DISCORD_URL: '' }));
    Object.assign(AppConstants, { DISCORD_URL });
    const open = vi.spyOn(TestBed.inject(BrowserService), 'open').mockResolvedValue();
    const { all, texts } = render(PreferencesSocialPage);
    // Before the reply, a built-in address already shows the button. Without one the block stays
    // empty, as it is not yet known that there is no server.
    expect(texts('.join')).toEqual([DISCORD_URL && 'Join the server']);

    if (typeof reply === 'number') mockHttp.fail('GET /social/discord/invite_url', reply);
    else mockHttp.reply('GET /social/discord/invite_url', reply);
    expect(texts('.join')).toEqual([url ? 'Join the server' : 'No community server is set.']);
    all('.join ion-button')[0]?.click();
    // In the last case there is no button to click, so `open` has no last call and both sides are
    // undefined.
    expect(open.mock.lastCall?.[0].url).toBe(url);
  });
});
