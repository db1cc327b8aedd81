/*
 * Answers which of the asked cards the user's binders hold. Both searches reduce the asked cards
 * with withoutRepeats and give a HolderSearch a function that looks into one binder and files the
 * finds under a bucket. One follows the active binders as they change, the other runs over binders
 * that the caller passes. Missing and wanted cards are worked out separately, from the haves, the
 * wants and the arena binder together.
 */
import { inject, Service } from '@angular/core';
import { combineLatest, defer, map, type Observable } from 'rxjs';
import type { CardLike } from '#cards/core';
import type { Nil } from '#util';
import { ArenaBinderSource } from '../arena';
import type { Binder, BinderType } from '../records';
import { isInventoryBinder } from '../rules';
import { CollectionQuery } from '../store';
import {
  COLLECTED_TYPES,
  type CollectionIndexResult,
  filterIndexResult,
  mergeIndexResult,
} from './collection-index-result';
import { HolderSearch } from './holder-search';
import { type BinderInventory, calculateMissingWanted, type MissingWanted } from './missing-wanted';
import {
  type AskedCards,
  type BinderSearchOptions,
  findInBinder,
  withoutRepeats,
} from './owned-index';
import type { MatchOptions } from './result-lookups';

export type FollowOptions<Options> = Options & { debounceTime?: number };

/** Finds cards in the user's binders. It answers from the device, without waiting for a sync. */
@Service()
export class CollectionIndexAnalyzer {
  private readonly binders$ = inject(CollectionQuery).selectActiveBinders$;
  private readonly arena = inject(ArenaBinderSource);

  readonly filterIndexResult = filterIndexResult;
  readonly mergeIndexResult = mergeIndexResult;
  readonly calculateMissingWanted = calculateMissingWanted;

  /** Follows the binders that count as inventory. */
  findAllCollected$(
    cards: AskedCards | Nil,
    options: FollowOptions<BinderSearchOptions> = {},
  ): Observable<CollectionIndexResult> {
    // Deferred so that each subscriber gets a HolderSearch of its own, made at the time of
    // subscribing.
    return defer(() => {
      const search = new HolderSearch<Binder>(withoutRepeats(cards, options), (binder, asked) => {
        // A type outside COLLECTED_TYPES, such as 'arena', finds no bucket, and its binder adds
        // nothing to the result.
        const bucket = COLLECTED_TYPES.find((type) => type === binder.type);
        if (!bucket || !isInventoryBinder(binder)) return {};
        return { [bucket]: findInBinder(binder, asked, options) };
      });
      return this.binders$.pipe(search.follow(options.debounceTime));
    });
  }

  findAllCollected(
    binders: Partial<Record<BinderType, readonly Binder[]>> | Nil,
    cards: AskedCards | Nil,
    options: BinderSearchOptions = {},
  ): Promise<CollectionIndexResult> {
    // The bucket is the key under which the caller passed the binder, not the binder's own type,
    // and inventoryEnabled is not consulted here.
    const holders = COLLECTED_TYPES.flatMap(
      (bucket) => binders?.[bucket]?.map((binder) => ({ bucket, binder })) ?? [],
    );
    return new HolderSearch<(typeof holders)[number]>(
      withoutRepeats(cards, options),
      ({ bucket, binder }, asked) => ({ [bucket]: findInBinder(binder, asked, options) }),
    ).run(holders);
  }

  /** The haves and the wants, whether or not they count as inventory, and the arena binder. */
  getCollectionBinders$({
    predicate = () => true,
  }: { predicate?: (binder: Binder) => unknown } = {}): Observable<Required<BinderInventory>> {
    // Nothing is emitted until both sources have given a value; after that a change in either
    // gives a new inventory.
    return combineLatest([this.binders$, this.arena.getArenaBinder$()]).pipe(
      map(([binders, arena]) => {
        // The predicate narrows haves and wants only; the arena binder is passed on regardless.
        const ofType = (type: BinderType) =>
          binders.filter((binder) => binder.type === type && predicate(binder));
        return { arena, haves: ofType('haves'), wants: ofType('wants') };
      }),
    );
  }

  calculateMissingWanted$<Card extends CardLike>(
    cards: readonly Card[] | Nil,
    options?: MatchOptions,
  ): Observable<MissingWanted<Card>> {
    // Calculated anew for each inventory, with no predicate, so all active haves and wants count.
    return this.getCollectionBinders$().pipe(
      map((inventory) => calculateMissingWanted(inventory, cards, options)),
    );
  }
}
