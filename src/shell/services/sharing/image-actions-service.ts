/*
 * Puts an image on the clipboard, or gets it to the user as a file. Both ways fetch the URL
 * through DownloadService: copying makes a PNG data URL of the result, while saving keeps the
 * fetched blob for a browser download or the device's filesystem. Sharing takes over when saving
 * fails, and replaces it in an installed web app off the desktop.
 */
import { inject, Service } from '@angular/core';
import { PlatformService } from '#core';
import { CLIPBOARD_PLUGIN } from '#platform';
import { PromptsService } from '#ui';
import { asPng } from './as-png';
import { DownloadService } from './download-service';
import { FilesService } from './files-service';
import { ShareService } from './share-service';

export interface DownloadImageOptions {
  /** The type that the image came with, unless given. */
  contentType?: string;
  /** The title of the share sheet, where the image goes that way. */
  dialogTitle?: string;
}

/** Copies or saves an image in the way that the platform allows. */
@Service()
export class ImageActionsService {
  private readonly clipboard = inject(CLIPBOARD_PLUGIN);
  private readonly platform = inject(PlatformService);
  private readonly prompts = inject(PromptsService);
  private readonly downloads = inject(DownloadService);
  private readonly files = inject(FilesService);
  private readonly sharing = inject(ShareService);

  async copyImageUrlToClipboard(url: string): Promise<void> {
    // Not awaited here, so that the clipboard is called within the user's tap and not after the
    // fetch.
    const image = this.loadPng(url);
    const message = await this.clipboard.write({ image }).then(
      () => 'Image copied to clipboard.',
      async () => {
        // Tells the causes apart: a failed load throws again here and reaches the caller, so the
        // message below is shown only if the clipboard refused a loaded image.
        await image;
        return 'Could not copy image to clipboard. Device is not compatible.';
      },
    );
    await this.prompts.notifyMessage({ message });
  }

  async downloadImage(
    url: string,
    fileName: string,
    { contentType, dialogTitle }: DownloadImageOptions = {},
  ): Promise<void> {
    const share = () => this.sharing.shareImage(url, { dialogTitle: dialogTitle || 'Share image' });
    if (this.platform.isPwa() && !this.platform.isDesktop()) {
      await share();
      return;
    }
    // A failed fetch rejects at this point and isn't followed by sharing, which would need the
    // same URL.
    const blob = await this.downloads.getUrlAsBlob(url);
    await this.save(fileName, blob, contentType || blob.type).catch(share);
  }

  private async loadPng(url: string): Promise<string> {
    return asPng(await this.downloads.blobToDataUrl(await this.downloads.getUrlAsBlob(url)));
  }

  private async save(name: string, blob: Blob, contentType: string): Promise<void> {
    if (!this.platform.isNative()) return this.downloads.download(name, blob, { contentType });
    const data = this.downloads.getUrlAsBase64(await this.downloads.blobToDataUrl(blob));
    await this.files.saveAndOpenFile(name, data, { contentType, binary: true });
  }
}
