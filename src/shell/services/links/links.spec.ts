/*
 * Tests how links become routes, how the start page is stored, and how BrowserService opens URLs
 * and posts forms. The device plugins are fakes and the router's navigation is a spy, so the tests
 * compare recorded calls, and no page changes.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import type { Platforms } from '@ionic/core/components';
import { provideTestCore, provideTestPlatform } from '#core/testing';
import { TestDevice } from '#platform/testing';
import { formBridgeCheck } from '#util';
import { AppLinksService } from './app-links-service';
import { BrowserService } from './browser-service';
import { routeOfLink } from './route-of-link';

/**
 * The platform tags decide whether the services take their native or their web path. The spy must
 * be in place before a link is handled, or the real router would navigate.
 */
function setUp(...tags: Platforms[]) {
  const device = new TestDevice();
  TestBed.configureTestingModule({
    providers: [provideTestCore(), provideTestPlatform(...tags), device.providers],
  });
  const navigate = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  const [links, browser] = [TestBed.inject(AppLinksService), TestBed.inject(BrowserService)];
  return { device, navigate, links, browser };
}

afterEach(() => vi.restoreAllMocks());

describe('app links', () => {
  // On the short-link domain a deck gets the v1 segment, and other paths lead nowhere, also on a
  // subdomain. An empty domain switches the rule off. The fragment is dropped in any case.
  it.each([
    ['https://qv.test/decks/42?a=1#top', 'qv.test', '/decks/v1/42?a=1'],
    ['https://www.qv.test/cards', 'qv.test', undefined],
    ['https://other.test/decks/42?a=1#top', 'qv.test', '/decks/42?a=1'],
    ['https://qv.test/cards', '', '/cards'],
  ])('%s with the short-link domain "%s" leads to %s', (href, domain, route) => {
    expect(routeOfLink(href, domain)).toBe(route);
  });

  it('follows later links of a phone, once each, also when the launch URL was bad', async () => {
    const { device, navigate, links } = setUp('capacitor');
    // Not an absolute URL, so parsing it throws.
    device.app.getLaunchUrl.mockResolvedValue({ url: 'no link' });
    const errorHandler = vi.fn();
    await links.initAppLinks({ errorHandler });
    // Gets the same failed start as the first call, and rejects because it brings no handler.
    await expect(links.initAppLinks()).rejects.toThrow();
    // The listener exists despite the failure. A single navigation shows that the second call
    // added no second listener.
    device.app.emit('appUrlOpen', { url: 'https://site.test/cards?q=elf' });
    expect(errorHandler).toHaveBeenCalledOnce();
    expect(navigate.mock.calls).toEqual([['/cards?q=elf']]);
  });

  it('leaves the URL of a web page to the router', async () => {
    const { navigate, links } = setUp('desktop');
    await links.initAppLinks();
    expect(navigate).not.toHaveBeenCalled();
  });

  it.each([
    ['life counter', '(tools:tools/life)'],
    ['constructor', 'home'],
  ])('starts at the route of "%s"', async (name, route) => {
    const { links } = setUp();
    await links.setDefaultLandingPage(name);
    expect(await links.getDefaultLandingPageUrl()).toBe(route);
  });
});

describe('BrowserService', () => {
  // Chosen to be awkward: a field named submit hides the form's own method, the URL has a query of
  // its own, and one value is a number.
  const post = { url: 'https://shop.test/cart?a=1&b', formData: { submit: '4 Fire // Ice', n: 2 } };

  // The second URL shows that a leading blank, a tab and capitals do not hide the scheme. Image
  // data is refused here too, as only openImageData takes it.
  it.each([
    'javascript:alert(1)',
    ' Java\tScript:alert(1)',
    'data:text/html,<script>',
    'data:image/png;base64,AA==',
    'blob:https://site.test/1',
    'file:///etc/passwd',
  ])('refuses to open %j', async (url) => {
    const { device, browser } = setUp();
    await expect(browser.open({ url })).rejects.toThrow('Refused');
    expect(device.browser.open).not.toHaveBeenCalled();
  });

  it('opens other schemes, but posts to the web only', async () => {
    const { browser } = setUp();
    await browser.open({ url: 'mailto:ada@example.test' });
    const posting = browser.openWindowWithPost({ ...post, url: 'mailto:ada@example.test' });
    await expect(posting).rejects.toThrow('Refused');
  });

  // A desktop browser submits the form itself whatever the server option says; a native build does
  // so only when the option is false.
  it.each<[Platforms, boolean]>([
    ['desktop', true],
    ['capacitor', false],
  ])('posts a hidden form on %s with server %s', async (tag, server) => {
    const sent: unknown[] = [];
    // The form is removed right after it is submitted, so its contents must be read during the
    // call.
    vi.spyOn(HTMLFormElement.prototype, 'submit').mockImplementation(() => {
      const form = document.querySelector('form')!;
      sent.push(form.method, form.action, form.target, [...new FormData(form)].flat());
    });
    await setUp(tag).browser.openWindowWithPost({ ...post, server });
    expect(sent).toEqual(['post', post.url, '_blank', ['submit', '4 Fire // Ice', 'n', '2']]);
    expect(document.querySelector('form')).toBeNull();
  });

  it('posts through the form bridge on a phone, as far as a URL can hold the form', async () => {
    const { device, browser } = setUp('capacitor');
    await browser.openWindowWithPost(post);
    // The value alone has 15000 characters, so with the rest of the URL it exceeds the limit. The
    // error comes before the browser is opened, hence the single call below.
    const large = browser.openWindowWithPost({ ...post, formData: { c: 'x'.repeat(15_000) } });
    await expect(large).rejects.toThrow('Maximum request size exceeded.');

    expect(device.browser.open).toHaveBeenCalledOnce();
    const { url, windowName } = device.browser.open.mock.lastCall![0];
    const { a, k, n = '', f = '' } = Object.fromEntries(new URL(url).searchParams);
    expect([a, JSON.parse(f), windowName]).toEqual([post.url, post.formData, '_system']);
    // The check value is computed from the unencoded URL and JSON, so it must match what the query
    // decodes to.
    expect(k).toBe(formBridgeCheck(post.url, f, n));
  });
});
