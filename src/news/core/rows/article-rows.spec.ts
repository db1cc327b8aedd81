/*
 * Tests what a row shows and what its actions do, using the real `ArticleActionsService` with
 * fakes at the edges of the app. The fake device records opened URLs, the fake overlays let a test
 * press dialog buttons, and HTTP requests wait until a test answers them. Test module, device and
 * overlays are set up anew before each test, so the helpers look the service up on demand.
 */
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { AppConstants, PreferencesService, StorageService, TrackingService } from '#core';
import { mockHttp, provideTestCore } from '#core/testing';
import { TestDevice } from '#platform/testing';
import { FakeOverlays, render } from '#ui/testing';
import type { Article, ContentFeed } from '../content-records';
import { ArticleActionsService } from './article-actions-service';
import { articleImages } from './article-images';
import { ArticleRowComponent } from './article-row-component';
import { articleTexts } from './article-texts';
import { ContentListItemComponent } from './content-list-item-component';
import { shownScore } from './shown-score';

const feed: ContentFeed = { id: 'f', name: 'The Daily', type: 'blog' };
const url = 'https://a.example/read';
/**
 * The title holds characters that are special in regular expressions: used unescaped as a pattern,
 * "C++" would throw. Given fields replace the defaults, and an explicit `feed: undefined` removes
 * the channel.
 */
const article = (fields: Partial<Article> = {}): Article => ({
  id: 'a',
  title: 'C++ (new)',
  url,
  published: '2026-01-01',
  feed,
  ...fields,
});

let device: TestDevice;
let overlays: FakeOverlays;
/**
 * Shared by all tests of the file, so its calls are cleared before each one. The test of "Cancel"
 * compares the complete list of calls.
 */
const track = vi.fn();
const navigateForward = vi.fn();
/**
 * A function and not a constant, because the injector doesn't exist until `beforeEach` has
 * configured it.
 */
const actions = () => TestBed.inject(ArticleActionsService);

beforeEach(() => {
  // Both must exist before the module is configured, since their providers are read there.
  [device, overlays] = [new TestDevice(), new FakeOverlays()];
  track.mockClear();
  // For the same token Angular takes the last provider, so the mocks come after
  // `provideTestCore()`.
  TestBed.configureTestingModule({
    providers: [
      provideTestCore(),
      device.providers,
      overlays.provider,
      { provide: TrackingService, useValue: { track } },
      { provide: NavController, useValue: { navigateForward } },
    ],
  });
});

describe('a row', () => {
  // A title that opens the description is cut, but one further on stays. A bare address takes the
  // rest of its line with it, so "now" disappears in the first case while the second keeps its
  // next line. A link in markup loses only its tags. An author who matches the channel's name,
  // whatever the case, gives no byline.
  it.each<[Partial<Article>, object]>([
    [{ description: 'C++ (new)   Read https://a.example/x now' }, { description: 'Read ' }],
    [{ description: 'ftps://a.example\nOn C++ (new)' }, { description: '\nOn C++ (new)' }],
    [{ description: 'https://a.example' }, { description: '' }],
    [{ description: 'See <a href="https://a.example">it</a> now' }, { description: 'See it now' }],
    [{ feed: { ...feed, description: 'Every day' } }, { description: 'Every day' }],
    [{ feed: undefined }, { description: expect.stringMatching(/^No description/) }],
    [{ author: '<i>Ann</i>' }, { byline: 'Ann: ' }],
    [{ author: 'the daily' }, { byline: '' }],
  ])('has texts for %j', (fields, texts) => {
    expect(articleTexts(article(fields))).toMatchObject(texts);
  });

  // Size and class follow the magnitude: -1500 is 1.5 thousand, rounded away from zero to "-2k".
  // 999,999 still counts in thousands and rounds to "1000k", because "m" starts at exactly one
  // million.
  it.each([
    [99, '99', 'small'],
    [100, '100', 'medium'],
    [-1500, '-2k', 'large'],
    [999_999, '1000k', 'huge'],
    [1_000_000, '1m', 'massive'],
  ])('shows the score %d as %s', (score, text, scoreClass) => {
    expect(shownScore(score)).toEqual({ text, scoreClass });
  });

  it('falls back on the logo of the channel, then on no image', () => {
    const withLogo = { ...feed, logourl: '/logo' };
    const { start, background } = articleImages(article({ feed: withLogo }));
    expect([start, background]).toEqual([expect.stringMatching(/logo.*fit=contain/), undefined]);
    // The logo travels along as the encoded `default` of the article's image.
    expect(articleImages(article({ feed: withLogo, imageurl: '/art' })).start).toMatch(
      /art.*h=98&w=135.*default=%2Flogo/,
    );
    // An empty image URL counts as none. `toEqual` ignores keys that are undefined, so `{}` means
    // that no image has a URL.
    expect(articleImages(article({ imageurl: '' }))).toEqual({});
  });

  it('makes no element of markup, and keeps its article when it is given none', () => {
    // Contains one complete tag, which is stripped, and one that never closes, which has to
    // survive as visible text without becoming an element.
    const markup = '<img src=x onerror=alert(1)>Hi <img src=x';
    const { all, set, texts } = render(ContentListItemComponent, {
      article: article({ title: markup, author: markup, description: `A ${markup}` }),
      score: '-1500',
      votingEnabled: true,
    });
    // The title expected below is that of the earlier article, which shows that null doesn't clear
    // the row.
    set({ article: null });
    expect([all('img'), texts('.title, .score')]).toEqual([[], ['-2k', 'Hi <img src=x']]);
  });

  it.each<[Partial<Article>, string]>([
    [{ video: { url: 'https://a.example/video' } }, 'https://a.example/video'],
    [{ feed: { ...feed, type: 'podcast' } }, url],
  ])('plays %j without also opening it', async (fields, url) => {
    const { all, find, set } = render(ArticleRowComponent, { article: article() });
    // An article with neither a video nor a podcast channel has no Play button.
    expect(all('[aria-label=Play]')).toEqual([]);
    set({ article: article(fields) });
    find('[aria-label=Play]').click();
    // The exact list of calls matters: if the click also reached the row, a second opening would
    // be recorded.
    await vi.waitFor(() =>
      expect(device.browser.open.mock.calls).toEqual([[{ url, windowName: '_blank' }]]),
    );
  });
});

describe('the actions', () => {
  it('open in the system browser if that is preferred, and never a script', async () => {
    await TestBed.inject(StorageService).ready();
    const preferences = TestBed.inject(PreferencesService);
    // The update isn't awaited, so the test waits for the preference to read true before it opens
    // anything.
    void preferences.updatePreference('filters.content.articlesUseSystemBrowser', true);
    await vi.waitFor(() =>
      expect(preferences.preferences().filters.content.articlesUseSystemBrowser).toBe(true),
    );
    await actions().viewContentItem({ url });
    // The leading space and mixed case check that the scheme is recognised in disguise. The single
    // call expected next proves that this URL never got to the browser.
    await expect(actions().viewArticle(article({ url: ' JavaScript:alert(1)' }))).rejects.toThrow();
    expect(device.browser.open.mock.calls).toEqual([[{ url, windowName: '_system' }]]);
  });

  it('offer the linked decks of our own site, in their order', async () => {
    const decks = `https://www.${AppConstants.APP_DOMAIN.toUpperCase()}/decks`;
    // The first path has an extra segment, which the navigation drops. The second is on another
    // host and gets no entry. The third has an encoded name, which the menu shows as "Café".
    const links = [
      `${decks}/boros-burn/1/visual`,
      'https://a.example/decks/x/2',
      `${decks}/caf%C3%A9/3 x`,
    ];
    await actions().showArticleMenu(article({ links }));
    const sheet = await overlays.top('actionSheet');
    // There is no "Visit" entry because the test channel has no site URL.
    expect(sheet.labels).toEqual([
      'Report inappropriate content',
      'View deck: Boros Burn',
      'View deck: Café',
      'Share',
      'Cancel',
    ]);
    await sheet.press('View deck: Boros Burn');
    await vi.waitFor(() => expect(navigateForward).toHaveBeenCalledWith('/decks/boros-burn/1'));
  });

  it.each([
    { status: 200, toast: /^Thank you/, reported: 1 },
    { status: 500, toast: /^Could not report/, reported: 0 },
  ])('tell how a report ended with status $status', async ({ status, toast, reported }) => {
    // The failing case logs an error, which is silenced here. The spy is restored even if an
    // expectation fails.
    const logged = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    onTestFinished(() => logged.mockRestore());
    const flagged = vi.fn();
    // Subscribes before the report is confirmed, as earlier emissions aren't replayed.
    actions().onArticleFlagged().subscribe(flagged);
    const asking = actions().flag(article({ title: 'Hi <img src=x' }));
    const alert = await overlays.top('alert');
    expect(alert.message).toContain('&gt;&gt; &quot;Hi &lt;img src=x&quot;');
    await alert.press('Yes, report it');
    await asking;
    // `flag` has already resolved although the request is still unanswered, so the reply can be
    // given here, after the dialog has closed.
    mockHttp.expect('PUT /v1/content/articles/a/report').flush('', { status, statusText: 'Done' });
    expect((await overlays.top('toast')).message).toMatch(toast);
    expect(flagged).toHaveBeenCalledTimes(reported);
  });

  it('report nothing on "Cancel"', async () => {
    const asking = actions().flag(article());
    await (await overlays.top('alert')).press('Cancel');
    await asking;
    const details = { category: 'content', label: 'The Daily' };
    // Without this check a request sent in spite of "Cancel" would go unnoticed.
    expect(mockHttp.pending()).toEqual([]);
    expect(track.mock.calls).toEqual([
      ['report-prompt', details],
      ['report-cancel', details],
    ]);
  });
});
