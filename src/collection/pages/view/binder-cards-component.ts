import { Component, computed, inject, input, viewChild } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { combineLatest, debounceTime, map, switchMap } from 'rxjs';
import {
  CardGridComponent,
  InfiniteScrollComponent,
  ListTemplateDirective,
  VisualTemplateDirective,
} from '#cards/components';
import { ActiveBinderService, type PopulatedBinderEntry } from '#collection/core';
import { UserQuery } from '#core';
import { UnloadedCardsComponent } from '#decks/components';
import type { MasterDetailComponent } from '#shell/frame';
import { LoadingSpinnerComponent } from '#ui';
import { BinderNoticesComponent } from './binder-notices-component';
import { BinderRowComponent } from './binder-row-component';
import { BinderTileComponent } from './binder-tile-component';
import type { BinderView } from './binder-view';
import { OwnedLookups } from './owned-lookups';

/** Between two searches the list is empty for a moment. */
const SETTLED_MS = 500;

/** The rows of the binder view as tiles or as a list, and what follows them. */
@Component({
  selector: 'app-binder-cards',
  imports: [
    BinderNoticesComponent,
    BinderRowComponent,
    BinderTileComponent,
    CardGridComponent,
    InfiniteScrollComponent,
    ListTemplateDirective,
    LoadingSpinnerComponent,
    UnloadedCardsComponent,
    VisualTemplateDirective,
  ],
  providers: [OwnedLookups],
  templateUrl: './binder-cards-component.html',
  styles: ':host { display: block; min-height: 400px }',
})
export class BinderCardsComponent {
  readonly view = input.required<BinderView>();
  readonly frame = input.required<MasterDetailComponent>();

  private readonly user = inject(UserQuery);
  private readonly grid = viewChild(CardGridComponent);

  protected readonly active = inject(ActiveBinderService);
  /** The copies that the list lacks. If it lacks all of them, the notices below it say so. */
  protected readonly unloaded = toSignal(
    combineLatest([this.active.unloaded$, this.active.populatedCards$]).pipe(
      map(([count, cards]) => (cards.length ? count : 0)),
    ),
  );
  /** What the search has found, for those who don't see the list. */
  protected readonly outcome = toSignal(
    toObservable(computed(() => this.describeSearch())).pipe(debounceTime(SETTLED_MS)),
  );
  protected readonly gridOptions = { heightAdjust: { visual: 32 } };
  protected readonly trackRow = (_index: number, { refId, id, details }: PopulatedBinderEntry) =>
    `${refId}/${id}/${details?.finish}`;
  protected readonly cached = toSignal(
    toObservable(computed(() => this.view().canEdit())).pipe(
      switchMap((isOwn) =>
        this.user.selectImageCacheEnabled('binders', { modes: isOwn ? ['mine', 'all'] : ['all'] }),
      ),
    ),
    { initialValue: false },
  );

  /** The scroll offset of a row within the frame's content. */
  offsetOf(index: number): number | undefined {
    return this.grid()?.offsetOf(index);
  }

  private describeSearch(): string {
    const { pages, visibleCards } = this.view().results;
    if (!this.view().searchActive() || pages.state() === 'failed') return '';
    const count = pages.state() === 'ended' ? visibleCards()?.length : pages.total();
    if (count === undefined) return '';
    return count ? `${count} ${count === 1 ? 'result' : 'results'}` : 'No search results.';
  }

  protected async loadMore(scroll: InfiniteScrollComponent): Promise<void> {
    await this.view().results.pages.loadNextPage();
    scroll.complete();
  }
}
