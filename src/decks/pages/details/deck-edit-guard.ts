import { inject, Service } from '@angular/core';
import type { ActivatedRouteSnapshot } from '@angular/router';
import { from, map, type Observable, of, switchMap, take } from 'rxjs';
import { AuthService, StorageService } from '#core';
import { DecksService } from '#decks/core';

/** Lets only those who may edit the route's deck pass. An unknown deck fails the navigation. */
@Service()
export class DeckEditGuard {
  private readonly auth = inject(AuthService);
  private readonly decks = inject(DecksService);
  private readonly storage = inject(StorageService);

  canActivate(route: ActivatedRouteSnapshot): Observable<boolean> {
    return this.isAccessGranted(route);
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
