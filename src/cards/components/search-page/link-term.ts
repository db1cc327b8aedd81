import { inject, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { delay, distinctUntilChanged, filter, map, take } from 'rxjs';

/** The search term that links to a page set with `?q=`. Make it in the page's injection context. */
export class LinkTerm {
  private readonly router = inject(Router);
  private followed = '';
  private replaced?: string;

  /** Emits for each link that is followed, and for Back to one unless its term was replaced. */
  readonly followed$ = inject(ActivatedRoute).queryParamMap.pipe(
    map((query) => query.get('q') ?? ''),
    // Opening a tool changes other parameters.
    distinctUntilChanged(),
    filter((term) => !!term.trim() && this.follow(term)),
    takeUntilDestroyed(),
  );

  /** Whether the running navigation goes back or forward. */
  isBack(): boolean {
    return untracked(this.router.currentNavigation)?.trigger === 'popstate';
  }

  /**
   * The user has typed another term, so `q` leaves the URL. Back and a reload would put it over that
   * term, and a second link with the same `q` would do nothing.
   */
  replace(): void {
    this.replaced = this.followed;
    this.drop(this.termInUrl());
  }

  private follow(term: string): boolean {
    if (this.isBack() && term === this.replaced) {
      this.drop(term);
      return false;
    }
    this.followed = term;
    this.replaced = undefined;
    return true;
  }

  private drop(term: unknown): void {
    // A navigation may have brought the term of a new link.
    if (term === undefined || this.termInUrl() !== term) return;
    if (untracked(this.router.currentNavigation)) {
      // Ours would cancel it, so we look again after each of its steps.
      this.router.events.pipe(take(1), delay(0)).subscribe(() => this.drop(term));
      return;
    }
    const url = this.router.parseUrl(this.router.url);
    delete url.queryParams['q'];
    void this.router.navigateByUrl(url, { replaceUrl: true });
  }

  private termInUrl(): unknown {
    return this.router.parseUrl(this.router.url).queryParams['q'];
  }
}
