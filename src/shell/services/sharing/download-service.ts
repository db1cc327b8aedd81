import { HttpClient } from '@angular/common/http';
import { DOCUMENT, inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { blobToDataUrl } from '#core';

/** Some browsers read the data only once the user has chosen where it goes. */
const KEEP_DATA_MS = 60_000;

/** Saves files from a browser, and fetches what a URL holds. */
@Service()
export class DownloadService {
  private readonly http = inject(HttpClient);
  private readonly document = inject(DOCUMENT);

  async download(
    name: string | null | undefined,
    data: BlobPart | null | undefined,
    { contentType }: { contentType: string },
  ): Promise<void> {
    if (!contentType) throw new Error('Content type is required for web download.');
    const href = URL.createObjectURL(new Blob([data ?? ''], { type: contentType }));
    const link = this.document.createElement('a');
    Object.assign(link, { href, download: name || 'download' }).click();
    setTimeout(() => URL.revokeObjectURL(href), KEEP_DATA_MS);
  }

  getUrlAsBlob(url: string): Promise<Blob> {
    return firstValueFrom(this.http.get(url, { responseType: 'blob' }));
  }

  blobToDataUrl(blob: Blob): Promise<string> {
    return blobToDataUrl(blob);
  }

  getUrlAsBase64(dataUrl: string): string {
    return dataUrl.replace(/^data:[^,]*base64,/, '');
  }
}
