import { Timer } from '#util';
import type { SearchPage } from './card-replies';

const SCROLL_DELAY = 100;
const SCROLL_DURATION = 100;

export interface PaginatedContent {
  scrollToTop(duration: number): unknown;
}

export interface PaginatedInfiniteScroll {
  disabled: boolean;
  complete(): unknown;
}

export interface PaginatedVirtualScroll {
  refresh(): unknown;
}

/** Keeps the scrolling parts of a page in step with its paginator. Each of them is optional. */
export class PaginatorControls {
  content?: PaginatedContent | null;
  infiniteScroll?: PaginatedInfiniteScroll | null;
  virtualScroll?: PaginatedVirtualScroll | null;

  private hasQueried = false;
  private scrollPending = false;
  /** A control that the page had switched off when the query began is not ours to switch on. */
  private isInfiniteDisabled = false;

  queryStarted(): void {
    // The first query finds the page at its top, or where it was deliberately put back.
    this.scrollPending = this.hasQueried;
    this.hasQueried = true;
    this.isInfiniteDisabled = false;
    this.withInfiniteScroll((control) => (this.isInfiniteDisabled = control.disabled));
    this.virtualScroll?.refresh();
  }

  pageLoaded(page: SearchPage): void {
    this.withInfiniteScroll((control) => {
      if (page.hasNextPage && !this.isInfiniteDisabled) control.disabled = false;
      control.complete();
    });
    this.virtualScroll?.refresh();
    if (this.scrollPending && this.content) {
      void Timer.fn(() => this.content?.scrollToTop(SCROLL_DURATION), SCROLL_DELAY);
    }
    this.scrollPending = false;
  }

  lastPageReached(): void {
    this.withInfiniteScroll((control) => (control.disabled = true));
  }

  detach(): void {
    this.content = this.infiniteScroll = this.virtualScroll = null;
  }

  /** A control whose element has left the page may throw, which must not stop the search. */
  private withInfiniteScroll(use: (control: PaginatedInfiniteScroll) => unknown): void {
    try {
      if (this.infiniteScroll) use(this.infiniteScroll);
    } catch (error) {
      console.error(error);
    }
  }
}
