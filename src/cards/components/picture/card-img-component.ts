/*
 * Finds the picture for a card's face, has the image cache fetch it, and tracks whether it has
 * loaded. The inputs settle into one wanted source, which an effect sends as a request into a
 * throttled stream. The newest request is resolved to a URL and becomes the shown picture. Load
 * and failure events then set two signals, from which the public state is derived. A newer
 * request, or the end of the component, gives up the one still running.
 */
import {
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  effect,
  EventEmitter,
  inject,
  Injector,
  input,
  Output,
  signal,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import {
  asyncScheduler,
  BehaviorSubject,
  catchError,
  defer,
  finalize,
  from,
  type Observable,
  of,
  switchMap,
  throttleTime,
} from 'rxjs';
import type { CardLike } from '#cards/core';
import { CARD_IMAGE_SIZES, CardImageUrls, ImageCacheService } from '#core';
import type { Nil } from '#util';
import { CARD_ASSETS, cardPicture, claimEvent, PictureTurns } from '../shared';

/** Rows that only fly by start no download. */
const THROTTLE_MS = 100;

interface PictureRequest {
  src: string | null;
  cached: boolean;
}

/**
 * The source is kept beside the URL because the loaded state is compared by source, and the cache
 * may answer with a different URL.
 */
interface ShownPicture {
  src: string;
  /** The URL that the image cache returned for the source. */
  url: string | null;
}

/**
 * An empty text and false both mean no fallback, and true picks the logo.
 */
function fallbackOf(value: unknown): string | null {
  if (typeof value === 'string') return value || null;
  return value ? CARD_ASSETS.logo : null;
}

/** One face of a card at a named size. Content is drawn after the image. */
@Component({
  selector: 'qv-card-img',
  templateUrl: './card-img-component.html',
  styleUrl: './card-img-component.css',
  host: { '[class]': 'size()' },
})
export class CardImgComponent<C extends CardLike | Nil = CardLike | Nil> {
  private readonly cache = inject(ImageCacheService);
  private readonly injector = inject(Injector);

  readonly card = input<C>();
  readonly face = input(0, { transform: CardImageUrls.getFaceIndex });
  readonly size = input('small', {
    transform: (size: string | Nil) => CardImageUrls.ensureSize(size, CARD_IMAGE_SIZES, 'art_crop'),
  });
  /** Whether the device keeps the image. Nothing loads while this is bound but not yet known. */
  readonly cached = input<boolean | Nil>(false);
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly fadeIn = input(false, { transform: booleanAttribute });
  /** What is shown without a card: a URL, `true` for the logo, or `false`. */
  readonly fallbackImage = input(CARD_ASSETS.logo, { transform: fallbackOf });
  readonly fit = input<string | Nil>('cover');

  // Emitters, since they tell whether anybody listens.
  @Output() readonly imageClicked = new EventEmitter<C>(true);
  @Output() readonly imagePressed = new EventEmitter<C>(true);
  @Output() readonly imageDidLoad = new EventEmitter<void>(true);
  @Output() readonly imageError = new EventEmitter<void>(true);

  private readonly href = cardPicture(this.card, this.face, this.size);
  /**
   * The fallback stands in for a missing card only. A card whose picture is not known yet gives
   * null, so that the logo does not flash up before it.
   */
  private readonly src = computed(() => this.href() ?? (this.card() ? null : this.fallbackImage()));
  protected readonly shown = signal<ShownPicture | null>(null);
  private readonly loadedSrc = signal<string | null>(null);
  private readonly failed = signal(false);

  /**
   * Comparing with the wanted source makes this false as soon as the inputs change, before the new
   * download has even begun.
   */
  readonly isLoaded = computed(() => !!this.src() && this.loadedSrc() === this.src());
  readonly hasFailed = this.failed.asReadonly();
  readonly isFallback = computed(() => !this.card()?.id);

  /**
   * The signal is converted on subscription, which may happen outside an injection context, so the
   * injector is handed over.
   */
  readonly loaded$ = defer(() => toObservable(this.isLoaded, { injector: this.injector }));
  readonly error$ = defer(() => toObservable(this.hasFailed, { injector: this.injector }));
  readonly fallback$ = defer(() => toObservable(this.isFallback, { injector: this.injector }));

  constructor() {
    // This first empty request takes the leading edge of the throttle. A real one that follows
    // within 100 ms therefore waits for the trailing edge, and later ones replace it until then.
    const requests = new BehaviorSubject<PictureRequest>({ src: null, cached: false });
    const hasTurn = inject(PictureTurns).take(inject(DestroyRef));
    effect(() => {
      const cached = this.cached();
      // The source is read inside the condition, so nothing is requested while the cached state is
      // unknown or the turn has not come.
      if (cached != null && hasTurn()) requests.next({ src: this.src(), cached });
    });
    requests
      .pipe(
        throttleTime(THROTTLE_MS, asyncScheduler, { leading: true, trailing: true }),
        switchMap((request) => this.resolve(request)),
        takeUntilDestroyed(),
      )
      .subscribe((shown) => this.shown.set(shown));
  }

  protected loaded(): void {
    const src = this.shown()?.src ?? null;
    this.failed.set(false);
    // The logo does not count as a loaded card picture, so isLoaded stays false for it.
    this.loadedSrc.set(src === CARD_ASSETS.logo ? null : src);
    this.imageDidLoad.emit();
  }

  protected error(): void {
    this.failed.set(true);
    this.loadedSrc.set(null);
    this.imageError.emit();
  }

  protected clicked(event: Event): void {
    if (!this.disabled()) claimEvent(event, this.imageClicked, this.card() as C);
  }

  protected pressed(event: Event): void {
    if (!this.disabled()) claimEvent(event, this.imagePressed, this.card() as C);
  }

  private resolve({ src, cached }: PictureRequest): Observable<ShownPicture | null> {
    // Passing null on clears the picture, and switching to it also drops a download that is under
    // way.
    if (!src) return of(null);
    const download = new AbortController();
    // Only fetch takes the signal, so aborting has no effect on a picture loaded from the device.
    const url = cached ? this.cache.load(src) : this.cache.fetch(src, download.signal);
    return from(url.then((url) => ({ src, url }))).pipe(
      catchError(() => {
        // A failed download is reported like a broken image. Catching it in here keeps the outer
        // stream alive for the next card.
        this.error();
        return of(null);
      }),
      finalize(() => download.abort()),
    );
  }
}

export const CardImgModule = [CardImgComponent] as const;
