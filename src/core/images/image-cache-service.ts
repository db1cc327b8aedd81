import { DestroyRef, ErrorHandler, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { BehaviorSubject, timer } from 'rxjs';
import { type FilePlace, type FileRecord, FILESYSTEM_PLUGIN, NETWORK_PLUGIN } from '#platform';
import { AsyncCache, md5 } from '#util';
import { blobToDataUrl } from '../cache/data-url';

export interface ImageCacheStats {
  /** The cache folder exists. */
  initialized: boolean;
  /** Bytes in all its files; -1 before the first measurement. */
  size: number;
  stat: FileRecord;
}

const FOLDER = { path: 'QV-IMAGE-CACHE', directory: 'CACHE' } as const;
const NO_FOLDER: FileRecord = { mtime: -1, size: -1, type: 'directory', uri: FOLDER.path };

/** Lets the images on screen load first; the copy then comes from the browser's own cache. */
const DOWNLOAD_DELAY_MS = 1500;

const placeOf = (file: string): FilePlace => ({ ...FOLDER, path: `${FOLDER.path}/${file}` });

/** Keeps images as files. It fills itself while the device is online, and serves them offline. */
@Service()
export class ImageCacheService {
  private readonly files = inject(FILESYSTEM_PLUGIN);
  private readonly network = inject(NETWORK_PLUGIN);
  private readonly errors = inject(ErrorHandler);
  private readonly destroyRef = inject(DestroyRef);
  private readonly stats = new BehaviorSubject<ImageCacheStats>({
    initialized: false,
    size: -1,
    stat: NO_FOLDER,
  });
  private readonly downloading = new Set<string>();
  private folderMade?: Promise<void>;

  readonly stats$ = this.stats.asObservable();
  readonly isOnline = AsyncCache.fn(async () => (await this.network.getStatus()).connected, 500);

  /** The URL to show for an image. It never waits for a download. */
  async load(url: string | null | undefined): Promise<string | null> {
    if (!url) return null;
    await this.ready();
    const file = md5(url.slice(url.lastIndexOf('/') + 1));
    if (await this.isOnline()) {
      this.keepLater(url, file);
      return url;
    }
    return (await this.isImageCached(file)) ? this.loadImageFromCache(file) : url;
  }

  /** Downloads an image as a data URL. An error page fails instead. */
  async fetch(url: string, signal?: AbortSignal): Promise<string> {
    const response = await fetch(url, { signal });
    if (!response.ok) throw new Error(`A picture was answered with status ${response.status}.`);
    return blobToDataUrl(await response.blob());
  }

  async isImageCached(file: string): Promise<boolean> {
    await this.ready();
    return !!(await this.recordOf(placeOf(file)))?.size;
  }

  async loadImageFromCache(file: string): Promise<string> {
    await this.ready();
    return (await this.files.readFile({ ...placeOf(file), encoding: 'utf8' })).data;
  }

  async storeImage(file: string, data: string): Promise<void> {
    await this.ready();
    // Recursive, since the system may empty its cache directory at any time.
    await this.files.writeFile({ ...placeOf(file), data, encoding: 'utf8', recursive: true });
  }

  async getStats(): Promise<ImageCacheStats> {
    await this.ready();
    const stat = await this.recordOf(FOLDER);
    const initialized = stat?.type === 'directory';
    const files = initialized ? (await this.files.readdir(FOLDER)).files : [];
    const size = files.reduce((sum, file) => sum + file.size, 0);
    const stats = { initialized, size, stat: stat ?? NO_FOLDER };
    this.stats.next(stats);
    return stats;
  }

  async clear(): Promise<ImageCacheStats> {
    await this.ready();
    if ((await this.recordOf(FOLDER))?.type === 'directory') {
      await this.files.rmdir({ ...FOLDER, recursive: true });
      await this.files.mkdir(FOLDER);
    }
    return this.getStats();
  }

  /** Begins with the first use, so that those who cache nothing never load the file system. */
  private ready(): Promise<void> {
    return (this.folderMade ??= this.makeFolder());
  }

  private async makeFolder(): Promise<void> {
    const existing = await this.recordOf(FOLDER);
    if (existing?.type === 'directory') return;
    if (existing) await this.files.deleteFile(FOLDER);
    await this.files.mkdir(FOLDER);
  }

  private recordOf(place: FilePlace): Promise<FileRecord | null> {
    return this.files.stat(place).catch(() => null);
  }

  private keepLater(url: string, file: string): void {
    if (this.downloading.has(file) || this.destroyRef.destroyed) return;
    this.downloading.add(file);
    timer(DOWNLOAD_DELAY_MS)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => void this.keep(url, file));
  }

  private async keep(url: string, file: string): Promise<void> {
    try {
      if (!(await this.isImageCached(file))) await this.storeImage(file, await this.fetch(url));
    } catch (error) {
      this.errors.handleError(error);
    } finally {
      this.downloading.delete(file);
    }
  }
}
