import type { Provider } from '@angular/core';
import { DownloadService } from './download-service';
import { FilesService } from './files-service';
import { ImageActionsService } from './image-actions-service';
import { QrCodeService } from './qr-code-service';
import { ShareService } from './share-service';

/** Providers for a page that wants its own instances. Each service also works without them. */
export const SharingModule: Provider[] = [
  DownloadService,
  FilesService,
  ImageActionsService,
  QrCodeService,
  ShareService,
];
