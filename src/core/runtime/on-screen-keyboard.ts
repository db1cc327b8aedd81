/*
 * Gathers keyboard notices from Ionic, the native plugin or outside senders into four subjects,
 * and derives heights and open states from them. The derived streams exist from construction, but
 * the subjects stay silent until one of the follow methods is called or someone sends into them. A
 * null notice tells that the keyboard is coming or going without giving a height.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { filter, map, merge, type Observable, startWith, Subject } from 'rxjs';
import { KEYBOARD_PLUGIN } from '#platform';
import { Numbers, shareDistinct } from '#util';

/** A height in pixels, or null for a notice that carries none. */
type Notice = number | null;

/** The events of the on-screen keyboard, wherever they come from. Read through `PlatformService`. */
@Service()
export class OnScreenKeyboard {
  private readonly ionic = inject(Platform);
  private readonly plugin = inject(KEYBOARD_PLUGIN);
  private readonly destroyRef = inject(DestroyRef);

  readonly willShow = new Subject<Notice>();
  readonly didShow = new Subject<number>();
  readonly willHide = new Subject<Notice>();
  readonly didHide = new Subject<number>();

  /**
   * Either notice of hiding is enough, so the derived streams need not wait until the keyboard has
   * gone.
   */
  private readonly hides$ = merge(this.willHide, this.didHide);
  private readonly shows$ = merge(this.willShow, this.didShow);

  /**
   * Changes as soon as the keyboard announces itself, while heightOpen$ waits until it has
   * finished opening.
   */
  readonly height$ = heightOf(merge(this.shows$, this.hides$));
  readonly heightOpen$ = heightOf(merge(this.didShow, this.hides$));
  readonly isOpen$ = isBetween(this.didShow, this.hides$);
  /**
   * Unlike isOpen$, already true at the first announcement, and for a null notice too.
   */
  readonly isActive$ = isBetween(this.shows$, this.hides$);

  /**
   * Ionic's two events feed only the "did" subjects; nothing here sends into the "will" ones.
   */
  followIonic(): void {
    this.ionic.keyboardDidShow
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((event) => this.didShow.next(pixelsOf(event)));
    this.ionic.keyboardDidHide
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.didHide.next(0));
  }

  followPlugin(): void {
    // Adding a listener is asynchronous. A failure is logged, and the caller is not held up.
    Promise.all([
      this.plugin.addListener('keyboardWillShow', (event) => this.willShow.next(pixelsOf(event))),
      this.plugin.addListener('keyboardDidShow', (event) => this.didShow.next(pixelsOf(event))),
      this.plugin.addListener('keyboardWillHide', () => this.willHide.next(0)),
      this.plugin.addListener('keyboardDidHide', () => this.didHide.next(0)),
    ]).catch(console.error);
  }
}

function pixelsOf(event?: { keyboardHeight: number }): number {
  return Numbers.ensureInteger(event?.keyboardHeight, 0);
}

function heightOf(notices$: Observable<Notice>): Observable<number> {
  return notices$.pipe(
    filter((height) => height != null),
    startWith(0),
    shareDistinct(),
  );
}

function isBetween(on$: Observable<unknown>, off$: Observable<unknown>): Observable<boolean> {
  // Only the arrival of a notice matters here, not its value, so null and 0 count like any other.
  return merge(on$.pipe(map(() => true)), off$.pipe(map(() => false))).pipe(
    startWith(false),
    shareDistinct(),
  );
}
