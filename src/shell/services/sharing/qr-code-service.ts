/*
 * Turns a text into a QR code, as SVG markup, as a data URL or as a blob that DownloadService
 * reads from that data URL.
 */
import { inject, Service } from '@angular/core';
import { DownloadService } from './download-service';

const WIDTH = 192;

/**
 * The import runs at the first use, and later calls get the module already loaded.
 */
async function loadGenerator() {
  return (await import('qrcode')).default;
}

/** Draws QR codes. */
@Service()
export class QrCodeService {
  private readonly downloads = inject(DownloadService);

  async getAsSVG(text: string): Promise<string> {
    return (await loadGenerator()).toString(text, { type: 'svg', width: WIDTH });
  }

  /** A PNG image. */
  async getAsDataURL(text: string): Promise<string> {
    return (await loadGenerator()).toDataURL(text, { width: WIDTH });
  }

  async getAsBlob(text: string): Promise<Blob> {
    return this.downloads.getUrlAsBlob(await this.getAsDataURL(text));
  }
}
