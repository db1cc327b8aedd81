import { inject, Service } from '@angular/core';
import { AppConstants, PlatformService } from '#core';
import { CLIPBOARD_PLUGIN, type ClipboardEntry, SHARE_PLUGIN, type SharedContent } from '#platform';
import { PromptsService } from '#ui';
import { Uuids } from '#util';
import { developmentLog } from '../development-log';
import { BrowserService } from '../links';
import { asPng } from './as-png';
import { DownloadService } from './download-service';
import { FilesService } from './files-service';

export type ShareRequest = Omit<SharedContent, 'files'>;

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
  private readonly log = developmentLog('SHARE:');

  canShare(): Promise<{ value: boolean }> {
    return this.sheet.canShare();
  }

  /** Tries the way that suits the device and then the other; fails when both do. */
  async share(request: ShareRequest): Promise<{ activityType?: string } | void> {
    const { APP_NAME, APP_DESC } = AppConstants;
    const { dialogTitle = 'Share', title = APP_NAME, text = APP_DESC, url } = request;
    const bySheet = () => this.shareNative({ dialogTitle, title, text, url });
    const byClipboard = () =>
      this.shareClipboard({ label: dialogTitle, string: clipboardTextOf(request), url });
    return (await this.prefersClipboard())
      ? byClipboard().catch(bySheet)
      : bySheet().catch(byClipboard);
  }

  async shareImage(href: string, options: ShareRequest = {}): Promise<null> {
    const prefersClipboard = await this.prefersClipboard();
    const blob = await this.downloads.getUrlAsBlob(href);
    const image = await this.downloads.blobToDataUrl(blob);
    const asFile = () => this.shareAsFile(blob, image, options);
    if (prefersClipboard) {
      await this.shareClipboard({ image: await asPng(image) })
        .catch(async () => {
          if (!(await asFile())) throw new Error('The image was not shared.');
        })
        .catch(() => this.browser.openImageData(image));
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
    const entry = image && /\w+:/.test(image) ? { image } : text;
    try {
      await this.clipboard.write(entry);
    } catch (error) {
      this.writeToBrowserClipboard(entry).catch(() => undefined);
      throw error;
    }
    await this.prompts.notifyMessage({ message: 'Copied to clipboard.' });
  }

  private async prefersClipboard(): Promise<boolean> {
    const { value: canShare } = await this.canShare();
    return this.platform.isDesktop() || !canShare;
  }

  /** Fails if the file can't be written. False if the sheet fails, which it also does when closed. */
  private async shareAsFile(blob: Blob, dataUrl: string, options: ShareRequest): Promise<boolean> {
    const name = `${Uuids.generateUUID()}.${/\/(\w+)/.exec(blob.type)?.[1] ?? 'bin'}`;
    // In a browser a written file has no URL that another application could read.
    const files = [new File([blob], name, { type: blob.type })];
    if (!this.platform.isNative() && navigator.canShare?.({ files })) {
      return succeeds(navigator.share({ title: options.title, text: options.text, files }));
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

  private async writeToBrowserClipboard(entry: ClipboardEntry): Promise<void> {
    const text = withLink([entry.label, entry.string], entry.url, '\n\n');
    const blob = entry.image
      ? await this.downloads.getUrlAsBlob(entry.image)
      : new Blob([text], { type: 'text/plain' });
    await navigator.clipboard.write([new ClipboardItem({ [blob.type]: blob })]);
  }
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
