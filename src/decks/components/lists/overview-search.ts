import { inject, signal, type Signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { distinctUntilChanged, filter, map } from 'rxjs';
import { dropLinkTerm, type EndedSearch } from '#cards/components';
import type { SearchBarComponent } from '#ui';
import { Strings } from '#util';

/**
 * The search text of the decks or binders overview, which a link may set with `?q=`. Create it in
 * the page's injection context.
 */
export class OverviewSearch implements EndedSearch {
  private readonly router = inject(Router);

  /** As it was typed. */
  readonly text = signal('');
  readonly term$ = toObservable(this.text).pipe(map((text) => Strings.sanitizeQuotes(text.trim())));

  constructor(private readonly searchbar: Signal<SearchBarComponent | undefined>) {
    inject(ActivatedRoute)
      .queryParamMap.pipe(
        map((query) => query.get('q')),
        distinctUntilChanged(),
        filter(Boolean),
        takeUntilDestroyed(),
      )
      .subscribe((text) => this.text.set(text));
  }

  updateText(text: string): void {
    if (text === this.text()) return;
    this.text.set(text);
    dropLinkTerm(this.router);
  }

  resetSearch(keepsText: boolean): void {
    if (keepsText) return void this.searchbar()?.setFocus();
    void this.searchbar()?.clear(null, { focus: 'restore' });
    this.updateText('');
  }
}
