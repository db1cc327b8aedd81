import { inject, Injector, Service } from '@angular/core';
import { from, type Observable, of, switchMap } from 'rxjs';
import { AccessService } from '#core';
import type { Binder } from '../records';
import { createArenaBinder } from './arena-binder';

/** Gives the arena binder. Its clients are loaded only for a user who may connect an account. */
@Service()
export class ArenaBinderSource {
  private readonly access = inject(AccessService);
  private readonly injector = inject(Injector);

  /** Empty for a user who may not connect an account, and null for one who may but has none. */
  getArenaBinder$(): Observable<Binder | null> {
    return this.access.can$(this.access.actions.arena.CONNECT).pipe(
      switchMap((mayConnect) => {
        if (!mayConnect) return of(createArenaBinder());
        return from(import('./load-arena-binder')).pipe(
          switchMap(({ loadArenaBinder }) => loadArenaBinder(this.injector)),
        );
      }),
    );
  }
}
