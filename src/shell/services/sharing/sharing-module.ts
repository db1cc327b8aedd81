import type { Provider } from '@angular/core';
import { DownloadService } from './download-service';
import { FilesService } from './files-service';
import { ImageActionsService } from './image-actions-service';
import { QrCodeService } from './qr-code-service';
import { ShareService } from './share-service';

/** For a page that wants instances of its own; each service also works without it. */
export const SharingModule: Provider[] = [
  DownloadService,
  FilesService,
  ImageActionsService,
  QrCodeService,
  ShareService,
];
