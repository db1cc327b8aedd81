/*
 * Prepares what one row of the binder list shows, and follows the stored state of its binder while
 * doing so. The binder itself comes in as an input, but its UI record and its unsaved flag are
 * read live from the collection by id. Value and conflict mark derive from that record, while
 * count, tags and link derive from the input. A press or a context menu event is passed on for the
 * parent to open the menu.
 */
import { Component, computed, effect, inject, input, output, untracked } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { alertCircleOutline, ellipsisVertical, listCircleOutline } from 'ionicons/icons';
import { combineLatest, switchMap } from 'rxjs';
import { DeckSummaryComponent } from '#cards/components';
import { type Card, PriceContext } from '#cards/core';
import {
  BindernamePipe,
  BinderPrecacher,
  CollectionService,
  getBinderCardCount,
  getTypeDescription,
  statsOf,
} from '#collection/core';
import { SyncState } from '#core';
import { ListThumbnailComponent, MatchExcerptComponent, TagComponent } from '#decks/components';
import { signalOf } from '#platform';
import { mediaSignal } from '#ui';
import { BINDER_ROUTES } from '../binder-routes';
import type { ListedBinder } from './binder-list';
import { BinderTagsService } from './binder-tags-service';

/** One binder of the overview: a link with its icon, texts, count and value, and a menu button. */
@Component({
  selector: 'app-binder-list-row',
  imports: [
    BindernamePipe,
    DeckSummaryComponent,
    IonIcon,
    ListThumbnailComponent,
    MatchExcerptComponent,
    RouterLink,
    TagComponent,
  ],
  templateUrl: './binder-list-row-component.html',
  styleUrl: './binder-list-row-component.css',
  host: {
    '[class.conflict]': 'isInConflict()',
    '[class.narrow]': 'narrow()',
    '(press)': 'menuRequested.emit($event)',
    '(contextmenu)': 'menuRequested.emit($event)',
  },
})
export class BinderListRowComponent {
  readonly binder = input.required<ListedBinder>();
  readonly featuredCard = input<Card>();
  readonly cached = input(false);
  readonly narrow = input(false);
  readonly menuRequested = output<Event>();

  private readonly collection = inject(CollectionService);
  private readonly tagService = inject(BinderTagsService);
  /**
   * Kept as a signal only to tell when tags have to be looked up again; its value is not used.
   */
  private readonly tagPrefs = signalOf(this.tagService.getAll$());
  private readonly hasRoomForTools = mediaSignal('>=lg');
  /**
   * Goes by the id alone, so an edit that brings a new binder object does not subscribe again.
   * When the row is given another binder, `switchMap` lets go of the old one. The state is
   * undefined until both parts have arrived.
   */
  private readonly state = toSignal(
    toObservable(computed(() => this.binder().id)).pipe(
      switchMap((id) =>
        combineLatest({
          ui: this.collection.query.ui.selectEntity(id),
          dirty: this.collection.isDirty$(id),
        }),
      ),
    ),
  );

  protected readonly prices = inject(PriceContext);
  protected readonly ui = computed(() => this.state()?.ui);
  /**
   * Without a UI record there are no stats yet. They are worked out anew when the price source
   * changes.
   */
  protected readonly stats = computed(() => {
    const ui = this.ui();
    return ui && statsOf(ui, this.prices.source());
  });
  protected readonly isDirty = computed(() => this.state()?.dirty);
  protected readonly isInConflict = computed(() => this.ui()?.syncState === SyncState.Obsolete);
  protected readonly count = computed(() => {
    const binder = this.binder();
    // A narrow row shows the bare type, such as "12 haves", and others its description. A binder
    // without a type gets the description in either case.
    const kind = (this.narrow() && binder.type) || getTypeDescription(binder.type);
    return `${getBinderCardCount(binder).toLocaleString()} ${kind}`;
  });
  protected readonly tags = computed(() => {
    // Read for the dependency: without this call, a changed tag preference would leave the row
    // with its old tags.
    this.tagPrefs();
    return this.binder().tags?.map((name) => this.tagService.getTag(name)) ?? [];
  });
  protected readonly link = computed(() => {
    const { id } = this.binder();
    // On large screens the tools open beside the binder. On smaller ones, null closes the detail
    // outlet, so a page left open there does not stay.
    const detail = this.hasRoomForTools() ? BINDER_ROUTES.tools(id) : null;
    return ['/', { outlets: { primary: ['collection', id], detail } }];
  });

  constructor() {
    addIcons({ alertCircleOutline, ellipsisVertical, listCircleOutline });
    const precacher = inject(BinderPrecacher);
    effect(() => {
      const binder = this.binder();
      // Only the binder itself should trigger warming. Untracked, the signals that `warm` may read
      // cannot run the effect again.
      untracked(() => precacher.warm(binder));
    });
  }
}
