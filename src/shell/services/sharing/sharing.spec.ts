/*
 * Runs the sharing services against a fake device and fake overlays. The setup function picks the
 * platform by tags, replaces the image fetch with a fixed PNG blob and returns handles to the
 * fakes; the tests then make single plugins reject, to drive the services into their fallbacks.
 * They check what reached the plugins and what the user was shown. Setup has to come before a test
 * injects a service, since it configures TestBed.
 */
import { TestBed } from '@angular/core/testing';
import type { Platforms } from '@ionic/core/components';
import { AppConstants } from '#core';
import { provideTestCore, provideTestPlatform } from '#core/testing';
import { TestDevice } from '#platform/testing';
import { FakeOverlays } from '#ui/testing';
import { DownloadService } from './download-service';
import { FilesService } from './files-service';
import { ImageActionsService } from './image-actions-service';
import { QrCodeService } from './qr-code-service';
import { ShareService } from './share-service';

const url = 'https://site.test/decks/1';
const PICTURE = 'https://site.test/card.png';
/**
 * The Base64 of the blob that the mocked fetch returns, so that written and copied data can be
 * compared exactly.
 */
const BASE64 = btoa('picture');
const DATA_URL = `data:image/png;base64,${BASE64}`;
const refused = new Error('Refused');

function setUp(...tags: Platforms[]) {
  const device = new TestDevice();
  const overlays = new FakeOverlays();
  TestBed.configureTestingModule({
    providers: [
      provideTestCore(),
      provideTestPlatform(...tags),
      device.providers,
      overlays.provider,
    ],
  });
  const downloads = TestBed.inject(DownloadService);
  // The services share this injected instance, so one spy replaces the fetch for them all.
  vi.spyOn(downloads, 'getUrlAsBlob').mockResolvedValue(
    new Blob(['picture'], { type: 'image/png' }),
  );
  return {
    device,
    downloads,
    overlays,
    written: vi.spyOn(device.filesystem, 'writeFile'),
    // A function, because the toasts appear only after the setup has returned.
    toasts: () => overlays.created.map(({ message }) => message),
    files: TestBed.inject(FilesService),
    sharing: TestBed.inject(ShareService),
    images: TestBed.inject(ImageActionsService),
  };
}

beforeEach(() => {
  vi.spyOn(console, 'log').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
});

afterEach(() => {
  // Restoring mocks covers the spies but not the stubbed navigator, which needs the second call.
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

describe('FilesService', () => {
  it('writes a PDF as its bytes, and a CSV file as text', async () => {
    const { files, written, device } = setUp('capacitor');
    await files.downloadPdf('deck.pdf', btoa('%PDF'));
    await files.downloadCsv('deck.csv', 'a,b');
    // The missing encoding is what has the PDF stored as bytes; the CSV text needs 'utf8'.
    expect(written.mock.calls.map(([{ data, encoding }]) => [data, encoding])).toEqual([
      [btoa('%PDF'), undefined],
      ['a,b', 'utf8'],
    ]);
    expect(device.fileOpener.open.mock.calls.flat()).toEqual([
      { filePath: 'file:///EXTERNAL/deck.pdf', contentType: 'application/pdf' },
      { filePath: 'file:///EXTERNAL/deck.csv', contentType: 'text/csv' },
    ]);
  });

  it('logs and fails when a file cannot be written, or cannot be opened', async () => {
    const { files, written, device } = setUp('capacitor');
    written.mockRejectedValueOnce(refused);
    await expect(files.downloadCsv('a.csv', '')).rejects.toBe(refused);
    device.fileOpener.open.mockRejectedValueOnce(refused);
    await expect(files.downloadCsv('a.csv', '')).rejects.toBe(refused);
    // One entry comes from the failed write, after which the opener isn't reached, and one from
    // the failed opening.
    expect(console.error).toHaveBeenCalledTimes(2);
  });

  it('writes a form page that no value breaks out of, for web URLs only', async () => {
    const { files, written } = setUp('capacitor');
    // The same string ends the URL and serves as a field's name and value, so all three places are
    // tested for escaping. If one let it through, the parsed page would hold more than its own
    // script.
    const attack = '"><script>steal()</script>';
    await files.openHtmlForm('f.html', { url: url + attack, formData: { [attack]: attack } });
    const page = new DOMParser().parseFromString(written.mock.lastCall![0].data, 'text/html');
    expect(page.scripts).toHaveLength(1);
    expect(page.forms[0]!.getAttribute('action')).toBe(url + attack);
    expect(page.querySelector('input')).toMatchObject({ name: attack, value: attack });
    // assertWebUrl rejects this scheme before a page is built.
    const script = files.openHtmlForm('f.html', { url: 'javascript:steal()', formData: {} });
    await expect(script).rejects.toThrow('Refused');
  });
});

describe('ShareService', () => {
  // Without a text the title is dropped and the link stands alone. With one, title, text and link
  // each get a line, and a text that already holds the link gets no second one.
  it.each([
    [{ url, title: 'Elves' }, url],
    [{ url, title: 'Elves', text: 'Look' }, `Elves\nLook\n${url}`],
    [{ url, text: `See ${url}!` }, `See ${url}!`],
  ])('copies %j on a desktop', async (request, string) => {
    const { sharing, device, toasts } = setUp('desktop');
    await sharing.share(request);
    expect(device.clipboard.write).toHaveBeenCalledWith({ label: 'Share', string, url });
    expect(device.share.share).not.toHaveBeenCalled();
    expect(toasts()).toEqual(['Copied to clipboard.']);
  });

  it('tries the sheet first on a phone, and claims no copy that failed', async () => {
    const { sharing, device, toasts } = setUp('mobile');
    // A plain Error is no AbortError, so share goes on to the clipboard and lets its failure
    // through to the caller.
    device.share.share.mockRejectedValue(new Error('Dismissed'));
    device.clipboard.write.mockRejectedValue(refused);
    await expect(sharing.share({ url })).rejects.toBe(refused);
    const { APP_NAME: title, APP_DESC: text } = AppConstants;
    expect(device.share.share).toHaveBeenCalledWith({ dialogTitle: 'Share', title, text, url });
    expect(toasts()).toEqual([]);
  });

  it.each([
    ['Yes', 2],
    ['Cancel', 1],
  ])('asks for a new tap where the first one is used up: %s', async (answer, attempts) => {
    const { sharing, device, overlays } = setUp('desktop');
    // Browsers refuse a clipboard write with this error when it comes too long after a tap. "Yes"
    // runs the same step again, which makes two writes; "Cancel" ends the sharing after one, and
    // the sheet isn't tried as a second way.
    device.clipboard.write.mockRejectedValueOnce(new DOMException('Too late', 'NotAllowedError'));
    // Not awaited yet, because it settles only once the alert has been answered.
    const sharingEnds = sharing.share({ url });
    await (await overlays.top('alert')).press(answer);
    await sharingEnds;
    expect(device.clipboard.write).toHaveBeenCalledTimes(attempts);
    expect(device.share.share).not.toHaveBeenCalled();
  });

  it('takes a closed sheet for an answer, also where the clipboard then refuses', async () => {
    const { sharing, device, overlays } = setUp('mobile');
    device.share.share.mockRejectedValue(new DOMException('Closed', 'AbortError'));
    // After an AbortError the clipboard is still tried, but outside TapRenewal and with its
    // failure swallowed. So neither an alert for a new tap nor a toast appears.
    device.clipboard.write.mockRejectedValue(new DOMException('Too late', 'NotAllowedError'));
    await sharing.share({ url });
    expect(overlays.created).toEqual([]);
  });

  it('fails for a file that cannot be written, but not for a closed sheet', async () => {
    const { sharing, device } = setUp('capacitor', 'mobile');
    // A refusing sheet only makes shareAsFile resolve to false, which shareImage ignores when the
    // sheet is its first choice. The write stands outside that conversion, so its failure below
    // does reach the caller.
    device.share.share.mockRejectedValue(refused);
    await sharing.shareImage(PICTURE);
    vi.spyOn(device.filesystem, 'writeFile').mockRejectedValue(refused);
    await expect(sharing.shareImage(PICTURE)).rejects.toThrow();
  });

  it('hands over an image that can be neither copied nor shared, and leaves no file', async () => {
    for (const shell of [[], ['electron']] as Platforms[][]) {
      // TestBed can't be configured again once something has been injected, so each round of the
      // loop starts from a reset.
      TestBed.resetTestingModule();
      const { sharing, device, downloads } = setUp('desktop', ...shell);
      const saved = vi.spyOn(downloads, 'download').mockResolvedValue();
      device.clipboard.write.mockRejectedValue(refused);
      device.share.share.mockRejectedValue(refused);
      // Goes through the whole chain: the clipboard refuses, shareAsFile writes a file and gets
      // false from the sheet, and showImage comes last. A plain browser then downloads the image,
      // while Electron opens its data URL.
      await sharing.shareImage(PICTURE);
      expect(device.share.share.mock.lastCall![0].url).toMatch(/^file:.*\.png$/);
      // The finally block in shareAsFile deletes the file although the sheet refused it.
      expect(device.filesystem.files.size).toBe(0);
      expect(saved.mock.calls.map(([name]) => name)).toEqual(
        shell.length ? [] : [expect.stringMatching(/\.png$/)],
      );
      expect(device.browser.open.mock.calls).toEqual(shell.length ? [[{ url: DATA_URL }]] : []);
    }
  });

  it('saves no image when the user has closed the share sheet', async () => {
    const { sharing, device, downloads } = setUp('desktop');
    const saved = vi.spyOn(downloads, 'download').mockResolvedValue();
    device.clipboard.write.mockRejectedValue(refused);
    // An AbortError counts as the user's answer, so shareAsFile resolves to true and showImage is
    // not reached. With a plain refusal the image would be downloaded.
    const share = vi.fn().mockRejectedValue(new DOMException('Closed', 'AbortError'));
    vi.stubGlobal('navigator', { canShare: () => true, share });
    await sharing.shareImage(PICTURE);
    expect(share).toHaveBeenCalledOnce();
    expect(saved).not.toHaveBeenCalled();
  });
});

describe('ImageActionsService', () => {
  it('saves the bytes on a phone, and shares the image when it cannot be opened', async () => {
    const { images, device } = setUp('capacitor', 'mobile');
    await images.downloadImage(PICTURE, 'elf.png');
    // The filesystem gets the Base64 without the data URL's prefix.
    expect(device.filesystem.files.get('EXTERNAL/elf.png')).toBe(BASE64);
    expect(device.share.share).not.toHaveBeenCalled();
    // The second save still writes its file; a failed opening alone is enough to make
    // downloadImage share.
    device.fileOpener.open.mockRejectedValue(refused);
    await images.downloadImage(PICTURE, 'elf.png');
    expect(device.share.share.mock.lastCall![0].dialogTitle).toBe('Share image');
  });

  it('hands the image itself to the share sheet of an installed web app', async () => {
    const { images } = setUp('pwa', 'mobile');
    // The unused parameter gives the recorded calls a type, so that their files can be read below.
    const share = vi.fn(async (_: ShareData) => undefined);
    vi.stubGlobal('navigator', { canShare: () => true, share });
    await images.downloadImage(PICTURE, 'elf.png');
    expect(share.mock.lastCall![0].files).toMatchObject([{ type: 'image/png' }]);
  });

  it('says whether an image could be copied', async () => {
    const { images, device, toasts } = setUp('desktop');
    await images.copyImageUrlToClipboard(PICTURE);
    device.clipboard.write.mockRejectedValue(refused);
    await images.copyImageUrlToClipboard(PICTURE);
    // The clipboard was handed a promise, hence the inner await. The blob is a PNG already, so
    // asPng returns its data URL unchanged and the test needs no canvas.
    expect(await device.clipboard.write.mock.lastCall![0].image).toBe(DATA_URL);
    expect(toasts()).toEqual(['Image copied to clipboard.', expect.stringMatching(/^Could not/)]);
  });
});

it('draws a QR code of 192 by 192 pixels', async () => {
  setUp();
  expect(await TestBed.inject(QrCodeService).getAsSVG(url)).toContain('width="192" height="192"');
});
