import { computed, inject, Injectable, type Provider } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { distinctUntilChanged, map, of, switchMap } from 'rxjs';
import {
  ActiveBinderService,
  type Binder,
  BinderSource,
  CollectionService,
  NOT_FOUND_BINDER,
} from '#collection/core';
import { shareDistinct, Uuids } from '#util';

/** The binder that a page's route names, or the placeholder for as long as there is none. */
@Injectable()
export class RoutedBinder implements BinderSource {
  private readonly collection = inject(CollectionService);
  private readonly route = inject(ActivatedRoute);
  /** Only "collection/arena" stands for a binder without naming it. */
  private readonly isArena = this.route.snapshot.pathFromRoot.some(
    ({ routeConfig }) => routeConfig?.path === 'arena',
  );

  readonly requestedId$ = this.route.paramMap.pipe(
    map((params) => params.get('id')),
    distinctUntilChanged(),
  );
  readonly binder$ = this.requestedId$.pipe(
    switchMap((id) => (id || this.isArena ? this.collection.loadBinderById(id) : of(null))),
    distinctUntilChanged(),
    map((binder) => binder ?? this.placeholder()),
    shareDistinct(),
  );

  readonly binder = toSignal(this.binder$);
  readonly id = computed(() => this.binder()?.id);
  readonly notFound = computed(() => this.id() === NOT_FOUND_BINDER.id);
  readonly canEdit = computed(() => {
    const binder = this.binder();
    return (
      !!binder &&
      !this.notFound() &&
      Uuids.isUUID(binder.id) &&
      this.collection.query.mayEdit(binder)
    );
  });

  private placeholder(): Binder {
    this.collection.storeBinders([NOT_FOUND_BINDER]);
    return NOT_FOUND_BINDER;
  }
}

/** Gives a page its route's binder, and an `ActiveBinderService` that follows that one. */
export const ROUTED_BINDER_PROVIDERS: Provider[] = [
  RoutedBinder,
  { provide: BinderSource, useExisting: RoutedBinder },
  ActiveBinderService,
];
