import { computed, inject, Injectable, type Provider, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import {
  BehaviorSubject,
  catchError,
  combineLatest,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  of,
  switchMap,
  tap,
} from 'rxjs';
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
  private readonly retries = new BehaviorSubject(null);
  private readonly failed = signal(false);
  /** Whether the binder's request failed, so that there may well be such a binder. */
  readonly hasFailed = this.failed.asReadonly();

  readonly binder$ = combineLatest([this.requestedId$, this.retries]).pipe(
    switchMap(([id]) => (id || this.isArena ? this.load(id) : of(null))),
    distinctUntilChanged(),
    map((binder) => binder ?? this.placeholder()),
    shareDistinct(),
  );

  private readonly current = toSignal(this.binder$);
  readonly binder = computed(() => (this.failed() ? undefined : this.current()));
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

  retry(): void {
    this.retries.next(null);
  }

  private load(id: string | null): Observable<Binder | null> {
    this.failed.set(false);
    return this.collection.loadBinderById(id, { errorOnFail: true }).pipe(
      catchError(() => {
        this.failed.set(true);
        // A sync may still bring it.
        return this.collection.query.selectEntity(id).pipe(
          filter(Boolean),
          tap(() => this.failed.set(false)),
        );
      }),
    );
  }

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
