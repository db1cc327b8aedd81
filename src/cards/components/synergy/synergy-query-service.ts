import { inject, Service } from '@angular/core';
import { map, type Observable, of } from 'rxjs';
import { CardSearchClient, type CardSynergy, type SynergySearchOptions } from '#cards/core';
import type { Nil } from '#util';

/** All lists hold oracle ids. */
export interface SynergyQueryOptions {
  /** "mine" keeps to the cards that the user owns. */
  collectionMode?: string | Nil;
  /** "deck" keeps to the cards of the deck. */
  deckMode?: string | Nil;
  collectionOracleIds?: readonly string[] | Nil;
  deckOracleIds?: readonly string[] | Nil;
  withoutIds?: readonly (string | Nil)[] | Nil;
  requiredIds?: readonly (string | Nil)[] | Nil;
  userId?: string | Nil;
}

export type SynergyQuery = Required<Omit<SynergySearchOptions, 'userId' | 'page' | 'limit'>> &
  Pick<SynergySearchOptions, 'userId'>;

const COLLECTION_MODES = [
  { value: 'all', title: 'All Cards' },
  { value: 'mine', title: 'Cards I have' },
] as const;

const DECK_MODES = [
  { value: 'all', title: 'Anywhere' },
  { value: 'deck', title: 'In this deck' },
] as const;

/** Finds cards that work together, among all or among those of the user or of a deck. */
@Service()
export class SynergyQueryService {
  static readonly COLLECTION_MODES = COLLECTION_MODES;
  static readonly DECK_MODES = DECK_MODES;

  private readonly client = inject(CardSearchClient);

  readonly COLLECTION_MODES = COLLECTION_MODES;
  readonly DECK_MODES = DECK_MODES;

  queryCardSynergiesByMode(
    oracleId: string | Nil,
    options?: SynergyQueryOptions,
  ): Observable<CardSynergy[]> {
    if (!oracleId) return of([]);
    return this.client
      .getCardSynergies(oracleId, this.parseOptions(options))
      .pipe(map(({ docs }) => docs));
  }

  /** Fails with the request, since an empty list would say that there are no synergies. */
  querySynergiesByMode(options?: SynergyQueryOptions): Observable<CardSynergy[]> {
    return this.client.getSynergies(this.parseOptions(options)).pipe(
      map(({ docs, failed, error }) => {
        if (failed) throw new Error('The synergies could not be loaded.', { cause: error });
        return docs;
      }),
    );
  }

  parseOptions(options: SynergyQueryOptions = {}): SynergyQuery {
    const owned =
      options.collectionMode === 'mine' ? idsOf(options.collectionOracleIds) : undefined;
    const inDeck = options.deckMode === 'deck' ? idsOf(options.deckOracleIds) : undefined;
    const isOwned = owned && new Set(owned);
    return {
      withIds: inDeck?.filter((id) => !isOwned || isOwned.has(id)) ?? owned ?? [],
      withoutIds: idsOf(options.withoutIds),
      requiredIds: idsOf(options.requiredIds),
      ...(options.userId && { userId: options.userId }),
      populate: true,
      strict: !!(owned || inDeck),
      orderBy: 'score',
    };
  }
}

export const SynergyModule = [SynergyQueryService];

function idsOf(list: readonly (string | Nil)[] | Nil): string[] {
  return list?.flatMap((id) => id || []) ?? [];
}
