import { inject, Service } from '@angular/core';
import {
  type ActivatedRouteSnapshot,
  PRIMARY_OUTLET,
  RedirectCommand,
  Router,
  UrlSegment,
  UrlSegmentGroup,
  UrlTree,
} from '@angular/router';
import {
  catchError,
  defaultIfEmpty,
  map,
  merge,
  type Observable,
  of,
  shareReplay,
  switchMap,
  take,
  timer,
} from 'rxjs';
import { AuthService } from '#core';
import { Uuids } from '#util';
import { type Deck, NOT_FOUND_DECK } from '../records';
import { getDeckNameURL } from '../rules';
import { DecksService } from '../service';

/** The deck page asks for the deck again right away, which must not cost a second request. */
const FETCH_DEBOUNCE_MILLIS = 2000;
/** After that the page opens, and waits for the same request: it can say that there is no answer. */
const PATIENCE_MILLIS = 5000;

/**
 * Loads the deck of "/decks/:name/:id" before its page opens, and redirects the short URL
 * "/decks/:id" to the full one. It never fails a navigation.
 */
@Service()
export class DeckResolver {
  private readonly auth = inject(AuthService);
  private readonly decks = inject(DecksService);
  private readonly router = inject(Router);

  resolve(route: Pick<ActivatedRouteSnapshot, 'params'>): Observable<Deck | RedirectCommand> {
    const found$ = this.auth.ready$.pipe(
      switchMap(() => this.find(route.params)),
      take(1),
      map((found) => found ?? NOT_FOUND_DECK),
      defaultIfEmpty(NOT_FOUND_DECK),
      catchError(() => of(NOT_FOUND_DECK)),
      // Without `refCount`, so that the end of the patience doesn't cancel the request.
      shareReplay(1),
    );
    const late$ = timer(PATIENCE_MILLIS).pipe(map(() => NOT_FOUND_DECK));
    return merge(found$, late$).pipe(take(1));
  }

  private find({ id, name }: { id?: string; name?: string }) {
    const load = (id?: string) => this.decks.loadDeck(id, { debounce: FETCH_DEBOUNCE_MILLIS });
    if (Uuids.isUUID(id)) return load(id);
    if (!Uuids.isUUID(name)) return of(undefined);
    return load(name).pipe(map((deck) => deck && this.redirectTo(deck)));
  }

  /** Replaces the path of the main outlet, and keeps the query and the other outlets. */
  private redirectTo(deck: Deck): RedirectCommand {
    const navigation = this.router.currentNavigation();
    const { root, queryParams, fragment } = navigation?.finalUrl ?? new UrlTree();
    const path = ['decks', getDeckNameURL(deck) || 'deck', deck.id];
    const primary = new UrlSegmentGroup(
      path.map((segment) => new UrlSegment(segment, {})),
      {},
    );
    const outlets = new UrlSegmentGroup([], { ...root.children, [PRIMARY_OUTLET]: primary });
    // A link inside the application has made no history entry yet that could be replaced.
    const isInHistory = navigation?.trigger !== 'imperative' || !!navigation.extras.replaceUrl;
    return new RedirectCommand(new UrlTree(outlets, queryParams, fragment), {
      replaceUrl: isInHistory,
    });
  }
}
