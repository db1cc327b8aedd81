import {
  afterNextRender,
  booleanAttribute,
  Component,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  numberAttribute,
  output,
  signal,
  viewChild,
} from '@angular/core';
import type { PaginatedInfiniteScroll } from '#cards/core';
import { hostElement, ScopedTimer } from '#ui';

export interface InfiniteScrollEvent {
  target: InfiniteScrollComponent;
}

/** Asks for the next page whenever the end of its content is in view, one page at a time. */
@Component({
  selector: 'qv-infinite-scroll',
  template: `
    <div class="content">
      <ng-content />
      <div #anchor class="anchor" [style.height]="threshold()"></div>
    </div>
    @if (loading() && !disabled) {
      <ng-content select="[slot=loading]" />
    }
  `,
  styles: `
    :host {
      display: block;
      /* The browser must not keep this in view while the list above it grows. */
      overflow-anchor: none;
    }
    .content {
      position: relative;
    }
    /* It reaches from the trigger point to the end, so that a fast scroll can't jump over it. */
    .anchor {
      position: absolute;
      inset: auto 0 0;
      min-height: 1px;
      pointer-events: none;
    }
  `,
})
export class InfiniteScrollComponent implements PaginatedInfiniteScroll {
  /** Milliseconds for a new page to be laid out before the next may be asked for. */
  readonly debounce = input(300, { transform: numberAttribute });
  /** Read once, at the start. */
  readonly rootMargin = input<string>();
  /** How far above the end the trigger point lies, such as "550px". */
  readonly threshold = input('0');
  readonly wantsDisabled = input(false, { alias: 'disabled', transform: booleanAttribute });
  readonly scrolled = output<InfiniteScrollEvent>();

  private readonly host = hostElement();
  private readonly destroyRef = inject(DestroyRef);
  private readonly anchor = viewChild.required<ElementRef<Element>>('anchor');
  private readonly isDisabled = linkedSignal(this.wantsDisabled);
  private readonly pause = new ScopedTimer();
  private isEndInView = false;
  protected readonly loading = signal(false);

  constructor() {
    afterNextRender(() => this.observe());
  }

  get disabled(): boolean {
    return this.isDisabled();
  }

  set disabled(disabled: boolean) {
    this.isDisabled.set(disabled);
  }

  enable(enabled: boolean): void {
    this.disabled = !enabled;
  }

  /** Ends the current load. If the end is still in view after the pause, the next one follows. */
  complete(): void {
    if (this.destroyRef.destroyed) return;
    this.loading.set(false);
    this.pause.start(this.debounce(), () => this.askIfDue());
  }

  private observe(): void {
    const { overflow, overflowY } = getComputedStyle(this.host);
    const root = overflow === 'auto' || overflowY === 'scroll' ? this.host : null;
    const observer = new IntersectionObserver(
      (entries) => {
        this.isEndInView = !!entries.at(-1)?.isIntersecting;
        this.askIfDue();
      },
      { root, rootMargin: this.rootMargin() },
    );
    observer.observe(this.anchor().nativeElement);
    this.destroyRef.onDestroy(() => observer.disconnect());
    this.complete();
  }

  private askIfDue(): void {
    if (this.loading() || this.pause.pending || !this.isEndInView || this.disabled) return;
    // Set first, since a page that has its answer at hand completes within the event.
    this.loading.set(true);
    this.scrolled.emit({ target: this });
  }
}
