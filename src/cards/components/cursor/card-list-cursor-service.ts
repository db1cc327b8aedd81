import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, type Params } from '@angular/router';
import {
  asyncScheduler,
  BehaviorSubject,
  debounceTime,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  switchMap,
  throttleTime,
} from 'rxjs';
import type { CardLike } from '#cards/core';
import { DynamicEntityStore } from '#core';
import { equal, type Nil, Numbers } from '#util';
import { CardListManager, type CardListManagerOptions } from './card-list-manager';
import {
  type CardListState,
  type CardListWithCursor,
  indexByField,
  mergeList,
  withCursor,
} from './card-list-state';

const LIST_QUIET_MS = 100;
const URL_THROTTLE_MS = 150;

/** Lets a list page and the card detail page that it opens share the selected card. */
@Service()
export class CardListCursorService {
  private readonly store = DynamicEntityStore.createStore<CardListState>();
  private readonly query = this.store.query;
  private readonly currentCard = new BehaviorSubject<CardLike | Nil>(null);

  readonly selectActiveList$ = this.query.selectActive().pipe(map(withCursor));

  constructor() {
    const urls = inject(ActivatedRoute).queryParams.pipe(
      filter((params) => 's' in params),
      debounceTime(0),
      distinctUntilChanged<Params>(equal),
      throttleTime(URL_THROTTLE_MS, asyncScheduler, { leading: true, trailing: true }),
      distinctUntilChanged<Params>(equal),
    );
    this.selectActiveList$
      .pipe(
        debounceTime(LIST_QUIET_MS),
        // A reloaded page activates its list before it has any cards.
        filter((list) => !!list?.cards?.length),
        distinctUntilChanged((a, b) => a?.id === b?.id),
        switchMap(() => this.currentCard.pipe(filter(Boolean))),
        switchMap((card) => urls.pipe(map((params) => ({ card, params })))),
        takeUntilDestroyed(),
      )
      .subscribe(({ card, params }) => this.follow(card, params));
  }

  createListManager<C extends CardLike = CardLike>(
    id: string,
    options: CardListManagerOptions<C> = {},
  ): CardListManager<C> {
    return new CardListManager(this, id, options);
  }

  /** The detail page tells which card it shows. */
  initCurrentCard(card: CardLike | Nil): void {
    this.currentCard.next(card);
  }

  updateList(change: CardListState): void {
    this.store.put(mergeList(this.query.getEntity(change.id), change));
  }

  destroyList(id: string): void {
    this.store.remove(id);
  }

  setListActive(id: string): void {
    this.store.setActive(id);
  }

  setListInactive(id: string): void {
    if (this.getActiveList() === id) this.store.setActive(null);
  }

  updateListActiveIndex(id: string, index: number | string | Nil): void {
    this.updateList({ id, activeIndex: Numbers.ensureInteger(index, -1) });
  }

  /** Moves the cursor to the next entry, wrapping from the last to the first. */
  updateListActiveIndexNext({ id, cards, activeIndex = 0 }: CardListState): void {
    if (cards?.length) this.updateListActiveIndex(id, (activeIndex + 1) % cards.length);
  }

  /** Moves the cursor to the previous entry, wrapping from the first to the last. */
  updateListActiveIndexPrev({ id, cards, activeIndex = 0 }: CardListState): void {
    if (!cards?.length) return;
    this.updateListActiveIndex(id, (activeIndex > 0 ? activeIndex : cards.length) - 1);
  }

  /** The id of the active list. */
  getActiveList(): string | null {
    return this.query.getActiveId();
  }

  getList(id: string | Nil): CardListWithCursor | null {
    return withCursor(this.query.getEntity(id));
  }

  selectList$(id: string): Observable<CardListWithCursor | null> {
    return this.query.selectEntity(id).pipe(map(withCursor));
  }

  /** Puts the cursor on the entry that the URL names, else on the card that is shown. */
  private follow(card: CardLike, params: Params): void {
    const list = this.query.getActive();
    if (!list?.cards?.length) return;
    const { id, cards, prop } = list;

    let activeIndex = Numbers.ensureInteger(params['i'], -1);
    if (!cards[activeIndex]) {
      activeIndex =
        prop && params[prop]
          ? indexByField(cards, prop, params[prop])
          : indexByField(cards, 'id', card.id);
    }
    if (!list.activeCard || list.activeIndex !== activeIndex) this.updateList({ id, activeIndex });
  }
}
