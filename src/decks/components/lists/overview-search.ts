import { signal, type Signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import { type EndedSearch, LinkTerm } from '#cards/components';
import type { SearchBarComponent } from '#ui';
import { Strings } from '#util';

/**
 * The search text of the decks or binders overview, which a link may set with `?q=`. Create it in
 * the page's injection context.
 */
export class OverviewSearch implements EndedSearch {
  private readonly link = new LinkTerm();

  /** As it was typed. */
  readonly text = signal('');
  readonly term$ = toObservable(this.text).pipe(map((text) => Strings.sanitizeQuotes(text.trim())));

  constructor(private readonly searchbar: Signal<SearchBarComponent | undefined>) {
    this.link.followed$.subscribe((text) => this.text.set(text));
  }

  updateText(text: string): void {
    if (text === this.text()) return;
    this.text.set(text);
    this.link.replace();
  }

  resetSearch(keepsText: boolean): void {
    if (keepsText) return void this.searchbar()?.setFocus();
    void this.searchbar()?.clear(null, { focus: 'restore' });
    this.updateText('');
  }
}
