import { inject, Service } from '@angular/core';
import { blobToDataUrl, PlatformService } from '#core';
import { PromptsService } from '#ui';
import { DownloadService } from './download-service';
import { FilesService } from './files-service';
import { QrCodeService } from './qr-code-service';
import { type ShareRequest, ShareService } from './share-service';

export interface FileExportOptions {
  contentType: string;
  /** The title of the share sheet, where the content goes that way. */
  dialogTitle?: string;
}

const NO_QR_CODE = 'The QR code could not be made.';

/** Hands exports of decks and binders to the user. A failure is shown as a toast, and not thrown. */
@Service()
export class FileExportService {
  private readonly platform = inject(PlatformService);
  private readonly prompts = inject(PromptsService);
  private readonly downloads = inject(DownloadService);
  private readonly files = inject(FilesService);
  private readonly qrCodes = inject(QrCodeService);
  private readonly sharing = inject(ShareService);

  /** Saves a text as a file. Where that fails, or in an installed web app on a phone, shares it. */
  saveOrShare(name: string, text: string, options: FileExportOptions): Promise<void> {
    const { contentType, dialogTitle } = options;
    const share = () => this.sharing.share({ dialogTitle, text });
    const save = () =>
      this.platform.isNative()
        ? this.files.saveAndOpenFile(withoutPath(name), text, { contentType })
        : this.downloads.download(withoutPath(name), text, { contentType });
    const canSave = this.platform.isDesktop() || !this.platform.isPwa();
    return this.attempt('The file could be neither saved nor shared.', () =>
      canSave ? save().catch(share) : share(),
    );
  }

  share(request: ShareRequest): Promise<void> {
    return this.attempt('Sharing failed.', () => this.sharing.share(request));
  }

  async savePdf(name: string, bytes: ArrayBuffer): Promise<void> {
    const contentType = 'application/pdf';
    await this.attempt('The file could not be saved.', async () => {
      if (!this.platform.isNative()) {
        return this.downloads.download(withoutPath(name), bytes, { contentType });
      }
      const dataUrl = await blobToDataUrl(new Blob([bytes], { type: contentType }));
      return this.files.downloadPdf(withoutPath(name), this.downloads.getUrlAsBase64(dataUrl));
    });
  }

  saveQrCode(name: string, url: string): Promise<void> {
    return this.attempt(NO_QR_CODE, async () => {
      const image = await this.qrCodes.getAsBlob(url);
      await this.downloads.download(withoutPath(name), image, { contentType: 'image/png' });
    });
  }

  shareQrCode(title: string, url: string): Promise<void> {
    return this.attempt(NO_QR_CODE, () =>
      this.sharing.shareImage(this.qrCodes.getAsDataURL(url), {
        dialogTitle: 'Share QR Code',
        title,
      }),
    );
  }

  /** Runs a step of an export, and shows the message if it fails. */
  async attempt(message: string, work: () => Promise<unknown>): Promise<void> {
    try {
      await work();
    } catch (error) {
      console.warn(message, error);
      await this.prompts.notifyMessage({ message, color: 'danger' });
    }
  }
}

/** File names hold texts of other users, and native builds create the folders that a path names. */
function withoutPath(name: string): string {
  return name.replace(/[/\\\p{Cc}]/gu, '-');
}
