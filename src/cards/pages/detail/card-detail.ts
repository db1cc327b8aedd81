import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, type Params } from '@angular/router';
import {
  catchError,
  distinctUntilChanged,
  EMPTY,
  map,
  type Observable,
  of,
  startWith,
  Subject,
  switchMap,
} from 'rxjs';
import { CardListCursorService, RECENT_RECORDS } from '#cards/components';
import { type Card, type CardPlace, CardPopulater, CardSearchClient, getName } from '#cards/core';
import { CardVersionChangeService } from '#collection/core';
import { RecentItemsService, UserQuery } from '#core';
import { NamedOutletService } from '#navigation';
import { ScopedTimer } from '#ui';
import { equal } from '#util';

export type CardDetailStatus = 'loading' | 'ready' | 'missing' | 'failed';

/** How long the previous card stays while the next loads, which avoids a flicker on most steps. */
const LOADING_DELAY = 100;

/** The URL of a deck's card has the id of its printing instead of set and number. */
type RoutedPlace = CardPlace & { id?: string };

/** The card of one detail page: the one that its URL names, and the printing that it shows. */
@Injectable()
export class CardDetail {
  private readonly populater = inject(CardPopulater);
  private readonly client = inject(CardSearchClient);
  private readonly recentItems = inject(RecentItemsService);
  private readonly lists = inject(CardListCursorService);
  private readonly versionChanges = inject(CardVersionChangeService);
  private readonly outlets = inject(NamedOutletService);
  private readonly life = inject(DestroyRef);

  private readonly retries = new Subject<void>();
  private readonly loadingLook = new ScopedTimer();
  private readonly state = signal<CardDetailStatus>('loading');
  private readonly opened = signal<Card | undefined>(undefined, { equal });
  private readonly shown = signal<Card | undefined>(undefined, { equal });
  private readonly side = signal(0);
  private isAwaitingCard = true;

  readonly status = this.state.asReadonly();
  /** The card of the URL. Legalities, rulings and synergies are about this one. */
  readonly card = this.opened.asReadonly();
  /** The printing shown: the card of the URL, until another version is picked. */
  readonly current = this.shown.asReadonly();

  readonly faceNumber = computed(() => (this.current()?.card_faces?.[1] ? this.side() : 0));
  readonly face = computed(() => this.current()?.card_faces?.[this.faceNumber()]);
  readonly faceName = computed(() => getName(this.face(), { default: 'Unknown' }));
  readonly faceNames = computed(() => this.current()?.card_faces?.map(({ name }) => name) ?? [], {
    equal,
  });
  /** Whether images are kept on the device. */
  readonly cached = toSignal(inject(UserQuery).selectImageCacheEnabled('cards'));

  constructor() {
    inject(ActivatedRoute)
      .params.pipe(
        map(placeOf),
        distinctUntilChanged(
          (a, b) =>
            a.id === b.id && a.set_code === b.set_code && a.collector_number === b.collector_number,
        ),
        switchMap((place) =>
          this.retries.pipe(
            startWith(undefined),
            switchMap(() => this.lookUp(place)),
          ),
        ),
        takeUntilDestroyed(),
      )
      .subscribe((card) => (card ? this.receive(card) : this.clear('missing')));
  }

  retry(): void {
    this.retries.next();
  }

  /** Opens the global search at a rule, such as "702.19b". */
  goToRules(term: string): void {
    const queryParams = { term, segment: 'rules' };
    void this.outlets.navigate(['tools', 'search'], {
      outlet: 'tools',
      queryParams,
      skipLocationChange: true,
    });
  }

  flip(): void {
    this.side.set(this.faceNumber() ? 0 : 1);
  }

  /** Shows another printing, and has the open deck or binder swap its entry. The URL stays. */
  setVersion(version: Card): void {
    const current = this.current();
    if (!current) return;
    this.shown.set(version);
    this.versionChanges.emitVersionChanged(current, version);
    this.client
      .getCardById(version.id)
      .pipe(takeUntilDestroyed(this.life))
      .subscribe(({ doc }) => doc && this.refresh(doc));
  }

  private lookUp({ id, ...place }: RoutedPlace): Observable<Card | null> {
    this.isAwaitingCard = true;
    this.loadingLook.start(LOADING_DELAY, () => this.clear('loading'));
    const options = { ...RECENT_RECORDS, strict: true };
    const found$ = id ? this.populater.getId(id, options) : this.populater.getCoord(place, options);
    return found$.pipe(
      switchMap((card) => (card && !card.price_motion ? this.withHistory(card) : of(card))),
      catchError(() => {
        this.clear('failed');
        return EMPTY;
      }),
    );
  }

  /** Cards that came with a list lack the price history, which only the single record has. */
  private withHistory(card: Card): Observable<Card> {
    return this.populater.getId(card.id, { maxAgeMillis: -1 }).pipe(
      map((fetched) => fetched ?? card),
      startWith(card),
    );
  }

  private receive(card: Card): void {
    this.opened.set(card);
    this.recentItems.addRecentlyViewedCard(card);
    if (!this.isAwaitingCard) return this.refresh(card);

    this.isAwaitingCard = false;
    this.loadingLook.cancel();
    this.shown.set(card);
    this.side.set(0);
    this.state.set('ready');
    this.lists.initCurrentCard(card);
  }

  /** A later copy must not bring its printing back once the user has picked another. */
  private refresh(copy: Card): void {
    this.shown.update((shown) => (shown?.id === copy.id ? copy : shown));
  }

  private clear(status: CardDetailStatus): void {
    this.loadingLook.cancel();
    this.opened.set(undefined);
    this.shown.set(undefined);
    this.state.set(status);
  }
}

/** Set and number decide. The name is there for people, in whatever form a link has it. */
function placeOf({ cardId, setcode, number, name }: Params): RoutedPlace {
  return { id: cardId, set_code: setcode?.toLowerCase(), collector_number: number, name };
}
