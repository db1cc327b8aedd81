import {
  Directive,
  effect,
  ElementRef,
  ErrorHandler,
  inject,
  input,
  output,
  untracked,
} from '@angular/core';
import { ImageCacheService } from './image-cache-service';

/** `<img [cached]="url">` shows an image that is still there when the device is offline. */
@Directive({ selector: 'img[cached]' })
export class CachedImageDirective {
  private readonly image = inject<ElementRef<HTMLImageElement>>(ElementRef).nativeElement;
  private readonly cache = inject(ImageCacheService);
  private readonly errors = inject(ErrorHandler);
  private loaded = false;

  readonly cached = input<string | null>();
  readonly cachedEnabled = input(true, { transform: (value: unknown) => !!value });
  /** Whether a URL from the cache is shown, each time that changes. */
  readonly cachedLoaded = output<boolean>();
  readonly cachedError = output<unknown>();

  constructor() {
    this.image.removeAttribute('crossorigin');
    effect((onCleanup) => {
      const url = this.cached();
      if (!this.cachedEnabled()) return untracked(() => this.show(url, { loaded: false }));

      // Rows of a virtual list are reused: a late answer must not replace the next card's image.
      let wanted = true;
      onCleanup(() => (wanted = false));
      this.cache.load(url).then(
        (answer) => wanted && this.show(answer, { loaded: !!answer?.trim() }),
        (error: unknown) => wanted && this.fail(error),
      );
    });
  }

  private show(url: string | null | undefined, { loaded }: { loaded: boolean }): void {
    if (url?.trim()) this.image.setAttribute('src', url);
    else this.image.removeAttribute('src');
    if (loaded !== this.loaded) this.cachedLoaded.emit((this.loaded = loaded));
  }

  private fail(error: unknown): void {
    this.show(null, { loaded: false });
    this.cachedError.emit(error);
    this.errors.handleError(error);
  }
}

export const ImageCacheModule = [CachedImageDirective] as const;
