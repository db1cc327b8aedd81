import { ErrorHandler, inject, Service } from '@angular/core';
import { catchError, defer, map, type Observable, switchMap, tap, throwError } from 'rxjs';
import { hasSameContent, httpStatusOf } from '#core';
import {
  areBindersDifferent,
  type BinderDiff,
  type PendingEntryEdits,
  StoredListsSync,
} from '#decks/core';
import { type Nil, Objects } from '#util';
import { changeBinder, reduceCards, withCardIndex } from '../editing';
import type { Binder } from '../records';
import { binderChecksum } from '../rules';
import {
  type BinderUIState,
  CollectionQuery,
  type CollectionState,
  CollectionStore,
} from '../store';
import { BindersClient } from './binders-client';

/** Worked out from the entries by each device; changing one is no edit. */
const DERIVED_FIELDS = ['value', 'totalCards'] as const;

const PATCHED_FIELDS = [
  'cards',
  'featuredCard',
  'name',
  'description',
  'tags',
  'type',
  'inventoryEnabled',
] as const satisfies readonly (keyof BinderDiff)[];

/** Keeps the user's binders and the back end's in step. Where it can, it sends only what changed. */
@Service()
export class BinderSync extends StoredListsSync<Binder, BinderUIState, CollectionState> {
  static readonly SYNC_EVENT = 'BINDER_SYNC';

  private readonly client = inject(BindersClient);
  private readonly errorHandler = inject(ErrorHandler);

  constructor() {
    super(inject(CollectionStore), {
      noun: 'binder',
      client: inject(BindersClient),
      query: inject(CollectionQuery),
      // No diff holds the privacy, but it has to be saved as well.
      isDifferent: (a, b) => !a.private !== !b.private || areBindersDifferent(a, b),
      derivedFields: DERIVED_FIELDS,
      redo: (binder, edit) => changeBinder(binder, (edit as PendingEntryEdits).changes),
    });
  }

  getSyncEventKey(): string {
    return BinderSync.SYNC_EVENT;
  }

  /** The diff that turns binder a into binder b. */
  async getDiff(a: Binder | Nil, b: Binder | Nil): Promise<BinderDiff | null> {
    return a && b ? (await import('./diff-binders')).diffBinders(a, b) : null;
  }

  override getRemoteItems(userId: string): Observable<Binder[]> {
    return super.getRemoteItems(userId).pipe(map((binders) => binders.map(withCardIndex)));
  }

  override loadFromServer(binder: Binder | Nil): Observable<Binder | null> {
    return super.loadFromServer(binder).pipe(map((copy) => copy && withCardIndex(copy)));
  }

  override saveToServer(
    binder: Binder,
    { userId, remote }: { userId: string; remote?: Binder },
  ): Observable<Binder | Nil> {
    // As the back end will read it, which is what the checksum has to be of.
    const body = this.asSaved(binder);
    const whole$ = super
      .saveToServer(body, { userId })
      .pipe(map((doc) => doc && withCardIndex(doc)));
    if (!remote || !haveSameRest(body, remote)) {
      return whole$;
    }
    return this.savePatch(userId, body, remote).pipe(
      catchError((error: unknown) => {
        const report = () => this.errorHandler.handleError(error);
        // A proxy may let through the patch, but not the whole binder. Then the patch's own failure
        // counts: after a 413 the binder would be held back until it has shrunk.
        const fallback$ = whole$.pipe(
          catchError((refusal: unknown) =>
            throwError(() => (httpStatusOf(refusal) === 413 ? error : refusal)),
          ),
        );
        // A 409 is no fault if another save came first, and then the whole save is refused too.
        if (httpStatusOf(error) === 409) return fallback$.pipe(tap(report));
        report();
        return fallback$;
      }),
    );
  }

  protected override asSaved(binder: Binder): Binder {
    return { ...Objects.clone({ ...binder, cards: {} }), cards: reduceCards(binder.cards) };
  }

  private savePatch(userId: string, body: Binder, remote: Binder): Observable<Binder> {
    return defer(() => Promise.all([this.getDiff(remote, body), binderChecksum(body)])).pipe(
      switchMap(([diff, checksum]) =>
        this.client.savePatch(userId, body, { diff: diff ?? {}, checksum, diffVersion: 1 }),
      ),
      map((reply) => {
        // The checksum vouches for the entries, but not for the texts.
        if (!reply?.doc || areBindersDifferent({ ...reply.doc, cards: body.cards }, body)) {
          throw new Error('The patch did not lead to the binder that was saved.');
        }
        if (haveSameRest(reply.doc, body)) return reply.doc;
        // Another device has changed the rest meanwhile, such as the privacy. This copy stays a
        // version behind, so that the next run takes that over instead of sending the old values.
        void this.syncAgain();
        return { ...reply.doc, version: Number(reply.doc.version) - 1 };
      }),
    );
  }
}

/** Compares what a patch has no place for: the notes, the privacy and the like. */
function haveSameRest(a: Binder, b: Binder): boolean {
  return hasSameContent<Binder>(a, b, [...PATCHED_FIELDS, ...DERIVED_FIELDS]);
}
