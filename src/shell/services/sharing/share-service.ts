import { inject, Service } from '@angular/core';
import { AppConstants, PlatformService } from '#core';
import { CLIPBOARD_PLUGIN, type ClipboardEntry, SHARE_PLUGIN, type SharedContent } from '#platform';
import { ActionCancelledError, PromptsService } from '#ui';
import { Uuids } from '#util';
import { developmentLog } from '../development-log';
import { BrowserService } from '../links';
import { asPng } from './as-png';
import { DownloadService } from './download-service';
import { FilesService } from './files-service';
import { TapRenewal } from './tap-renewal';

export type ShareRequest = Omit<SharedContent, 'files'>;

/** Only the share sheet gives one. */
type SharingResult = { activityType?: string } | void;

interface LoadedImage {
  blob: Blob;
  dataUrl: string;
}

/** Stands below what is shared. */
export const SHARED_VIA = `Shared via ${AppConstants.APP_NAME}`;

/** Shares texts, links and images by the device's share sheet or by the clipboard. */
@Service()
export class ShareService {
  private readonly sheet = inject(SHARE_PLUGIN);
  private readonly clipboard = inject(CLIPBOARD_PLUGIN);
  private readonly platform = inject(PlatformService);
  private readonly prompts = inject(PromptsService);
  private readonly browser = inject(BrowserService);
  private readonly downloads = inject(DownloadService);
  private readonly files = inject(FilesService);
  private readonly taps = inject(TapRenewal);
  private readonly log = developmentLog('SHARE:');

  canShare(): Promise<{ value: boolean }> {
    return this.sheet.canShare();
  }

  /** Tries the way that suits the device and then the other; fails when both do, unless the user stopped. */
  async share(request: ShareRequest): Promise<SharingResult> {
    const { APP_NAME, APP_DESC } = AppConstants;
    const { dialogTitle = 'Share', title = APP_NAME, text = APP_DESC, url } = request;
    const bySheet = () => this.shareNative({ dialogTitle, title, text, url });
    const byClipboard = () =>
      this.shareClipboard({ label: dialogTitle, string: clipboardTextOf(request), url });
    const [first, second] = (await this.prefersClipboard())
      ? [byClipboard, bySheet]
      : [bySheet, byClipboard];
    return this.taps.share<SharingResult>(first).catch((reason: unknown) => {
      if (reason instanceof ActionCancelledError) return {};
      // Safari copies nothing once the sheet has been open, and closing that is no failure.
      return isAbort(reason) ? second().catch(() => ({})) : second();
    });
  }

  /** Takes the URL's promise too, so that no wait comes between the tap and the clipboard. */
  async shareImage(href: string | Promise<string>, options: ShareRequest = {}): Promise<null> {
    const loading = this.loadImage(href);
    const asFile = async () => this.shareAsFile(await loading, options);
    if (await this.prefersClipboard()) {
      await this.shareClipboard({ image: loading.then(({ dataUrl }) => asPng(dataUrl)) })
        .catch(async () => {
          if (!(await asFile())) throw new Error('The image was not shared.');
        })
        .catch(async () => this.showImage(await loading));
    } else {
      await asFile();
    }
    return null;
  }

  shareNative(content: SharedContent): Promise<{ activityType?: string }> {
    this.log('Native', content);
    return this.sheet.share(content);
  }

  async shareClipboard({ image, ...text }: ClipboardEntry): Promise<void> {
    const isImage = typeof image === 'string' ? /\w+:/.test(image) : image;
    const entry = isImage ? { image } : text;
    try {
      await this.clipboard.write(entry);
    } catch (error) {
      this.writeToBrowserClipboard(entry).catch(() => undefined);
      throw error;
    }
    await this.prompts.notifyMessage({ message: 'Copied to clipboard.' });
  }

  private async prefersClipboard(): Promise<boolean> {
    return this.platform.isDesktop() || !(await this.canShare()).value;
  }

  private async loadImage(href: string | Promise<string>): Promise<LoadedImage> {
    const blob = await this.downloads.getUrlAsBlob(await href);
    return { blob, dataUrl: await this.downloads.blobToDataUrl(blob) };
  }

  /** Fails if the file can't be written. False if the sheet fails; a phone's also does when closed. */
  private async shareAsFile(
    { blob, dataUrl }: LoadedImage,
    options: ShareRequest,
  ): Promise<boolean> {
    const name = imageFileName(blob);
    // In a browser a written file has no URL that another application could read.
    const files = [new File([blob], name, { type: blob.type })];
    if (!this.platform.isNative() && navigator.canShare?.({ files })) {
      const { title, text } = options;
      return this.taps
        .share(() => navigator.share({ title, text, files }))
        .then(() => true, isUsersAnswer);
    }
    const data = this.downloads.getUrlAsBase64(dataUrl);
    const { uri } = await this.files.writeFile(name, data, {
      binary: true,
      contentType: blob.type,
    });
    try {
      return await succeeds(this.shareNative({ ...options, url: uri }));
    } finally {
      await this.files.deleteFile(name).catch(console.error);
    }
  }

  /** Browsers show no page from a data URL, so there the user gets the image as a file. */
  private showImage({ blob, dataUrl }: LoadedImage): Promise<void> {
    if (this.platform.isNative()) return this.browser.openImageData(dataUrl);
    return this.downloads.download(imageFileName(blob), blob, { contentType: blob.type });
  }

  private async writeToBrowserClipboard(entry: ClipboardEntry): Promise<void> {
    const text = withLink([entry.label, entry.string], entry.url, '\n\n');
    const blob = entry.image
      ? await this.downloads.getUrlAsBlob(await entry.image)
      : new Blob([text], { type: 'text/plain' });
    await navigator.clipboard.write([new ClipboardItem({ [blob.type]: blob })]);
  }
}

function isAbort(error: unknown): boolean {
  return error instanceof DOMException && error.name === 'AbortError';
}

/** A closed sheet, or a "Cancel" when asked for a new tap. */
function isUsersAnswer(error: unknown): boolean {
  return isAbort(error) || error instanceof ActionCancelledError;
}

function imageFileName({ type }: Blob): string {
  return `${Uuids.generateUUID()}.${/\/(\w+)/.exec(type)?.[1] ?? 'bin'}`;
}

function succeeds(attempt: Promise<unknown>): Promise<boolean> {
  return attempt.then(
    () => true,
    () => false,
  );
}

function clipboardTextOf({ title, text, url }: ShareRequest): string {
  return withLink(text ? [title, text] : [], url, '\n');
}

/** Joins the texts that are there, and ends with the link unless one of them holds it. */
function withLink(texts: (string | undefined)[], url: string | undefined, gap: string): string {
  const isNamed = !!url && texts.some((text) => text?.includes(url));
  return [...texts, !isNamed && url].filter(Boolean).join(gap);
}
