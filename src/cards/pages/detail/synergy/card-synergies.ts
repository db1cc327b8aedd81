/*
 * Turns the open card, the two filter modes and the user's rights into one signal of synergies,
 * split by the sign of their score. A change to any of these builds a new query, and the query is
 * sent when the segment is open or a retry is asked for, until an answer has entries. Nested
 * switchMaps drop answers that belong to an earlier card or query. The class also navigates to the
 * page where a synergy is added or edited, in a named outlet.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, isActive, Router } from '@angular/router';
import {
  distinctUntilChanged,
  filter,
  map,
  merge,
  type Observable,
  of,
  startWith,
  Subject,
  switchMap,
  takeWhile,
} from 'rxjs';
import { NamedOutletService, PATH_SUBSET } from '#navigation';
import { detailsRoute, type SynergyQuery, SynergyQueryService } from '#cards/components';
import { CardSearchClient, type CardSynergy, type SearchPage } from '#cards/core';
import { CardVersionChangeService, OwnedCardsService } from '#collection/core';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { equal } from '#util';
import { CardDetail } from '../card-detail';
import { CardSegments } from '../card-segments';

export interface CardDetailSynergies {
  status: 'loading' | 'ready' | 'failed';
  positive: readonly CardSynergy[];
  negative: readonly CardSynergy[];
}

/**
 * One shared object, so that setting it twice in a row leaves the signal unchanged and notifies
 * nobody.
 */
const LOADING: CardDetailSynergies = { status: 'loading', positive: [], negative: [] };

/** What the card works well or badly with. It is asked for only while its segment is open. */
@Injectable()
export class CardSynergies {
  private readonly detail = inject(CardDetail);
  private readonly segments = inject(CardSegments);
  private readonly access = inject(AccessService);
  private readonly client = inject(CardSearchClient);
  private readonly queries = inject(SynergyQueryService);
  private readonly owned = inject(OwnedCardsService);
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly outlets = inject(NamedOutletService);
  private readonly retries = new Subject<void>();

  readonly collectionMode = signal('all');
  readonly deckMode = signal('deck');
  readonly canView = computed(() => this.access.can(ACCESS_ACTIONS.cards.SYNERGIES.VIEW));
  readonly canAdd = computed(() => this.access.can(ACCESS_ACTIONS.cards.SYNERGIES.ADD));
  readonly isDeckOpen = isActive('/decks', this.router, PATH_SUBSET);

  private readonly deckIds = toSignal(inject(CardVersionChangeService).deckOracleIds$);
  /**
   * The deck fields exist only while a deck is open; elsewhere deckMode and deckIds aren't even
   * read, so changing them starts nothing. The computed builds a new object on each run, and equal
   * keeps one with the same contents, such as after a new record of the same card, from restarting
   * the request.
   */
  private readonly subject$ = toObservable(
    computed(
      () => ({
        oracleId: this.canView() ? this.detail.card()?.oracle_id : undefined,
        collectionMode: this.collectionMode(),
        ...(this.isDeckOpen() && { deckMode: this.deckMode(), deckOracleIds: this.deckIds() }),
      }),
      { equal },
    ),
  );
  /**
   * toObservable replays its latest value to a late subscriber. A query built while the segment is
   * already open is therefore sent at once, and one built while another segment is open waits for
   * the next opening.
   */
  private readonly openings$ = toObservable(this.segments.segment).pipe(
    filter((segment) => segment === 'synergy'),
  );

  readonly synergies = toSignal(
    this.subject$.pipe(
      switchMap(({ oracleId, ...options }) => {
        // Without a card, or without the right to view synergies, nothing is requested and the
        // state stays at loading.
        if (!oracleId) return of(LOADING);
        return this.ownedIds(options.collectionMode).pipe(
          map((collectionOracleIds) =>
            this.queries.parseOptions({ ...options, collectionOracleIds }),
          ),
          distinctUntilChanged<SynergyQuery>(equal),
          switchMap((query) => this.follow(oracleId, query)),
        );
      }),
    ),
    { initialValue: LOADING },
  );

  /**
   * Has an effect only while follow is still listening. Once an answer with entries has ended that
   * stream, this does nothing until a new query starts another.
   */
  retry(): void {
    this.retries.next();
  }

  /** For a card that was opened from a deck, the rating page offers that deck's cards. */
  goToAddSynergy(): void {
    const card = this.detail.card();
    const { deckId, zone } = this.route.snapshot.params as Partial<Record<string, string>>;
    if (!card) return;
    // The route parameters decide: deckId "d1" and zone "main" lead to cards/details/deck/d1/main,
    // then the card's id and "synergy". Without a deckId the card's ordinary details route is
    // used, and if there is none, nothing happens.
    const route = deckId ? ['cards', 'details', 'deck', deckId, zone, card.id] : detailsRoute(card);
    if (route) void this.outlets.navigate([...route, 'synergy']);
  }

  goToEditSynergy({ cards = [], score = 0 }: CardSynergy): void {
    const card = this.detail.card();
    const route = card && detailsRoute(card);
    // The open card is left out, as the route already names it. An entry of the open card and one
    // other with score -2 gives that other card's id and -2 as query parameters.
    const id = cards.filter((one) => one.oracle_id !== card?.oracle_id).map((one) => one.id);
    if (route) void this.outlets.navigate([...route, 'synergy'], { queryParams: { id, score } });
  }

  /**
   * The collection is consulted for the mode "mine" alone. Sorting makes the same ids in another
   * order yield an equal query, which distinctUntilChanged then drops instead of asking again.
   */
  private ownedIds(collectionMode: string): Observable<string[]> {
    if (collectionMode !== 'mine') return of([]);
    return this.owned
      .getCollectedIds$('haves', { search: 'any', type: 'oracle_id' })
      .pipe(map((ids) => [...ids].sort()));
  }

  /** Asks each time the segment opens, until an answer holds something. */
  private follow(oracleId: string, query: SynergyQuery): Observable<CardDetailSynergies> {
    // The flag true lets the answer that ends the stream through. Loading states and empty answers
    // hold no entries, so after an empty answer the next opening asks again; after one with three
    // entries the stream completes and later openings cost no request. The last startWith clears
    // the entries of the previous query even while the segment is closed.
    return merge(this.openings$, this.retries).pipe(
      switchMap(() =>
        this.client.getCardSynergies(oracleId, query).pipe(map(bySign), startWith(LOADING)),
      ),
      takeWhile(({ positive, negative }) => !positive.length && !negative.length, true),
      startWith(LOADING),
    );
  }
}

/**
 * A score of 0 lands in neither list: scores 2, 0 and -1 give one positive and one negative. An
 * answer of nothing but zeros thus counts as empty in follow.
 */
function bySign({ docs, failed }: SearchPage<CardSynergy>): CardDetailSynergies {
  return {
    status: failed ? 'failed' : 'ready',
    positive: docs.filter(({ score }) => score > 0),
    negative: docs.filter(({ score }) => score < 0),
  };
}
