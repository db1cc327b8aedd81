import { inject, Service } from '@angular/core';
import {
  type ActivatedRouteSnapshot,
  type GuardResult,
  Router,
  type RouterStateSnapshot,
} from '@angular/router';
import { from, map, type Observable, of, switchMap, take } from 'rxjs';
import { AuthService, StorageService } from '#core';
import { DecksService } from '#decks/core';
import { withoutOutlets } from '#navigation';

/** Lets only those who may edit the route's deck pass. An unknown deck fails the navigation. */
@Service()
export class DeckEditGuard {
  private readonly auth = inject(AuthService);
  private readonly decks = inject(DecksService);
  private readonly router = inject(Router);
  private readonly storage = inject(StorageService);

  /** Refusing the first URL, such as one that the owner passed on, would leave a blank screen. */
  canActivate(
    route: ActivatedRouteSnapshot,
    { url }: RouterStateSnapshot,
  ): Observable<GuardResult> {
    const { router } = this;
    const refusal = () => !router.navigated && withoutOutlets(router.parseUrl(url), 'detail');
    return this.isAccessGranted(route).pipe(map((isGranted) => isGranted || refusal()));
  }

  canLoad(): Observable<boolean> {
    return this.auth.isAuthenticated$;
  }

  isAccessGranted({ paramMap }: ActivatedRouteSnapshot): Observable<boolean> {
    const id = paramMap.get('id');
    if (!id) return of(false);
    return from(Promise.all([this.storage.ready(), this.auth.ready()])).pipe(
      switchMap(() => this.decks.loadDeck(id, { errorOnFail: true })),
      take(1),
      map((deck) => !!deck && this.decks.query.mayEdit(deck)),
    );
  }
}
