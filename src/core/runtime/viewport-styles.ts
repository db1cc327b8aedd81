import { DestroyRef, DOCUMENT, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { debounceTime, fromEvent, type Observable, startWith } from 'rxjs';

/** Anything up to this height is a bar of suggestions above a hardware keyboard. */
const ACCESSORY_BAR_HEIGHT = 100;

const FIXED_VIEWPORT =
  'width=device-width, initial-scale=1.0, minimum-scale=1.0, maximum-scale=1.0, user-scalable=no';

/** Writes what styles need to know of the viewport onto the root element. */
@Service()
export class ViewportStyles {
  private readonly document = inject(DOCUMENT);
  private readonly window = this.document.defaultView ?? window;
  private readonly destroyRef = inject(DestroyRef);

  followKeyboard(height$: Observable<number>, { statusBar }: { statusBar: boolean }): void {
    this.follow(height$, (height) => {
      const { innerHeight, innerWidth, outerHeight } = this.window;
      const visible = height > ACCESSORY_BAR_HEIGHT;
      this.setPixels('--inner-height', innerHeight);
      this.setPixels('--inner-width', innerWidth);
      if (statusBar) this.setPixels('--ios-status-bar-height', outerHeight - innerHeight);
      this.setPixels('--keyboard-height', visible ? height : 0);
      this.document.documentElement.classList.toggle('keyboard--visible', visible);
    });
  }

  /** Phones scroll the body to reveal a field and leave it there, with the header out of sight. */
  pinBody(): void {
    const moves$ = fromEvent(this.document, 'touchmove', { passive: true });
    this.follow(moves$, () => (this.document.body.scrollTop = 0));
  }

  /** An iPhone home-screen app keeps its old viewport after a turn until the meta tag changes. */
  refitAfterResize(): void {
    const meta = this.document.querySelector<HTMLMetaElement>('meta[name="viewport"]');
    const settled$ = fromEvent(this.window, 'resize').pipe(startWith(null), debounceTime(1000));
    this.follow(settled$, () => {
      this.window.scrollTo(0, 0);
      if (!meta || !this.window.matchMedia('(orientation: portrait)').matches) return;
      meta.content = FIXED_VIEWPORT;
      setTimeout(() => (meta.content = `${FIXED_VIEWPORT}, viewport-fit=cover`), 50);
    });
  }

  private follow<T>(source$: Observable<T>, react: (value: T) => void): void {
    source$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(react);
  }

  private setPixels(name: string, pixels: number): void {
    this.document.documentElement.style.setProperty(name, `${pixels}px`);
  }
}
