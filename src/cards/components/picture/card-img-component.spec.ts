import { TestBed } from '@angular/core/testing';
import { ImageCacheService } from '#core';
import { provideGestures } from '#platform';
import { render } from '#ui/testing';
import { picturedCard } from '../testing/pictured-card';
import { CardImgComponent } from './card-img-component';

describe('CardImgComponent', () => {
  // Every fetch is recorded here in the order of the calls, with the means to settle its promise.
  let downloads: { url: string; signal: AbortSignal; end(url: string): void; fail(): void }[];

  beforeEach(() => {
    vi.useFakeTimers();
    downloads = [];
    const fetch = (url: string, signal: AbortSignal) =>
      new Promise((end, fail) => downloads.push({ url, signal, end, fail }));
    TestBed.configureTestingModule({
      providers: [provideGestures(), { provide: ImageCacheService, useValue: { fetch } }],
    });
  });
  afterEach(() => vi.useRealTimers());

  // Longer than the component's throttle of 100 ms. The async form also lets promises settle
  // between timers.
  const wait = () => vi.advanceTimersByTimeAsync(250);
  // Gives the bare file names. Without decoding the slash, "%2Ffirst.jpg" would be read as
  // "2Ffirst".
  const asked = () =>
    downloads.map(({ url }) => /(\w+)\.(jpg|png)/.exec(url.replaceAll('%2F', '/'))?.[1]);

  it('waits for the full record, and keeps its image for later ones', async () => {
    const { set } = render(CardImgComponent, { card: { id: 'a' } });
    // The bare record has no picture and requests nothing, the first full one does, and the second
    // has the same id and so changes nothing.
    for (const card of [picturedCard('a', 'first'), picturedCard('a', 'second')]) {
      await wait();
      set({ card });
    }
    await wait();
    expect(asked()).toEqual(['first']);
  });

  it('shows the whole card for a half that has no image of its own', async () => {
    const [front] = picturedCard('a').card_faces ?? [];
    render(CardImgComponent, {
      card: { id: 'a', card_faces: [front!, { name: 'Half' }] },
      face: 1,
    });
    await wait();
    expect(asked()).toEqual(['a']);
  });

  it('skips cards that fly by, and aborts what it no longer needs', async () => {
    const { set, all, fixture } = render(CardImgComponent, { card: picturedCard('a') });
    // These follow without a pause, so they fall into one throttle window and only "d" comes out
    // of it.
    for (const id of 'bcd') set({ card: picturedCard(id) });
    await wait();
    set({ card: picturedCard('e') });
    await wait();
    // The promise still resolves after its abort, but the stream has moved on to "e" and must
    // ignore the result.
    downloads[0]!.end('data:late');
    await wait();
    expect(all('img')).toEqual([]);
    fixture.destroy();
    expect(asked()).toEqual(['d', 'e']);
    expect(downloads.map(({ signal }) => signal.aborted)).toEqual([true, true]);
  });

  it('counts a failed download as an error, and goes on with the next card', async () => {
    const { set, all, host } = render(CardImgComponent, { card: picturedCard('a') });
    const failed = vi.fn();
    host.imageError.subscribe(failed);
    await wait();
    downloads[0]!.fail();
    // The error output is asynchronous, so it is heard only after time has passed.
    await wait();
    expect(failed).toHaveBeenCalledOnce();

    set({ card: picturedCard('b') });
    await wait();
    downloads[1]!.end('data:b');
    await wait();
    all('img')[0]!.dispatchEvent(new Event('load'));
    expect([host.isLoaded(), host.hasFailed()]).toEqual([true, false]);
  });

  it('keeps a tap to itself only while it is enabled and somebody listens', async () => {
    // Without a card the component fetches the logo, which is the picture being tapped here.
    const { set, all, host, root } = render(CardImgComponent);
    await wait();
    downloads[0]!.end('data:logo');
    await wait();
    const heard: string[] = [];
    root.addEventListener('click', () => heard.push('around'));
    all('img')[0]!.click();
    host.imageClicked.subscribe(() => heard.push('picture'));
    all('img')[0]!.click();
    // The click is delivered in a later task, so it has to arrive before the next tap for the
    // order to hold.
    await wait();
    set({ disabled: true });
    all('img')[0]!.click();
    await wait();
    expect(heard).toEqual(['around', 'picture', 'around']);
  });
});
