/*
 * Loads two independent figures for a deck, its power and synergy scores and the total of its
 * synergy ratings, and exposes them as signals. A change of the deck passes through `scored`,
 * waits until editing pauses, and then goes through the cache, which gets a checksum of what each
 * figure depends on. The derived signals are computed from the latest scores, so they are
 * undefined until there are some.
 */
import { computed, inject, type Signal, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { catchError, defer, map, type Observable, of, startWith, switchMap, timer } from 'rxjs';
import { SynergyQueryService } from '#cards/components';
import { CardSearchClient, type PowerSynergyScores } from '#cards/core';
import { AuthService, CacheService } from '#core';
import { getCombinedZones } from '#decks/core';
import { Arrays, equal, md5, Time } from '#util';
import type { FollowedDeck } from '../followed-deck';
import {
  combinationList,
  explainScores,
  powerList,
  type ScoredDeck,
  scoresChecksum,
  toScoredDeck,
  uniquenessOf,
} from './score-rules';

/** After a failure, `value` is what was stored for the deck earlier, if anything. */
interface Answer<T> {
  value?: T;
  failed?: boolean;
}

const GROUP_KEY = 'deck_stats';
const TTL = (4 * Time.WEEK) / 1000;
/**
 * Each change restarts this wait, so a run of quick edits leads to one load.
 */
const SETTLE_MS = 300;

/** The figures that the back end gives of a deck. They are kept for four weeks, or until it changes. */
export class DeckScores {
  private readonly auth = inject(AuthService);
  private readonly cache = inject(CacheService);
  private readonly client = inject(CardSearchClient);
  private readonly synergies = inject(SynergyQueryService);
  private readonly attempt = signal(0);

  /** Nothing is asked for an empty deck, nor for one whose cards are not all known. */
  readonly scored = computed(
    () => {
      // The result is compared by content, so an edit that leaves cards, quantities and format
      // alone triggers no load.
      const deck = this.source.deck();
      const scored = deck && !this.source.unloaded() ? toScoredDeck(deck) : undefined;
      return scored?.cards.length ? scored : undefined;
    },
    { equal },
  );

  /**
   * Each answer has its own pipeline and memory, so one can fail while the other still shows its
   * value.
   */
  private readonly scoresAnswer = this.follow((deck) => this.loadScores(deck));
  private readonly totalAnswer = this.follow((deck) => this.loadSynergyTotal(deck));
  private readonly cards = computed(() =>
    getCombinedZones(this.source.deck(), { zones: ['main', 'command', 'sb'] }),
  );

  readonly powerSynergyScore = computed(() => this.scoresAnswer().value);
  /** The sum of the users' ratings among the deck's cards. */
  readonly synergyScoreTotal = computed(() => this.totalAnswer().value);
  readonly hasFailed = computed(() => !!(this.scoresAnswer().failed || this.totalAnswer().failed));
  readonly uniquenessScore = this.derive(uniquenessOf);
  readonly powerSynergyExplanation = this.derive(explainScores);
  /** The two lists are for signed-in users. */
  readonly powerScores = this.derive((scores) =>
    this.auth.user() ? powerList(scores, this.cards()) : undefined,
  );
  readonly synergyScores = this.derive((scores) =>
    this.auth.user() ? combinationList(scores, this.cards()) : undefined,
  );

  constructor(private readonly source: Pick<FollowedDeck, 'deck' | 'unloaded'>) {}

  retry(): void {
    // The new count makes the pipelines emit again although the deck is unchanged.
    this.attempt.update((attempt) => attempt + 1);
  }

  private derive<T>(from: (scores: PowerSynergyScores) => T): Signal<T | undefined> {
    return computed(() => {
      const scores = this.powerSynergyScore();
      return scores && from(scores);
    });
  }

  /** While a deck is being edited its earlier figures stay; another deck's never do. */
  private follow<T>(load: (deck: ScoredDeck) => Observable<T>): Signal<Answer<T>> {
    let last: { id?: string; value?: T } = {};
    const answers$ = toObservable(
      computed(() => ({ deck: this.scored(), _: this.attempt() })),
    ).pipe(
      switchMap(({ deck }): Observable<Answer<T>> => {
        // Losing the deck also counts as a change of id, so the remembered value goes when the
        // deck becomes empty or incomplete.
        if (deck?.id !== last.id) last = { id: deck?.id };
        if (!deck) return of({});
        // The remembered value is emitted at once, before the wait. A failure is caught inside
        // this inner stream; caught further out, it would end the whole pipeline, and `retry`
        // would have no effect.
        return timer(SETTLE_MS).pipe(
          switchMap(() => load(deck)),
          map((value) => ({ value: (last.value = value) })),
          catchError(() => of({ value: last.value, failed: true })),
          startWith({ value: last.value }),
        );
      }),
    );
    return toSignal(answers$, { initialValue: {} });
  }

  private loadScores(deck: ScoredDeck): Observable<PowerSynergyScores> {
    // The request is created only on subscription, so handing it to the cache does not send it
    // yet.
    const request$ = defer(() =>
      this.client.getPowerAndSynergy(deck.cards, { formats: deck.formats }),
    ).pipe(
      map(({ doc }) => {
        // One of the two scores is enough. Throwing here, ahead of the cache, turns an empty
        // answer into a failure instead of a result.
        if (!doc?.power && !doc?.synergy) throw new Error('The answer holds no scores.');
        return doc;
      }),
    );
    return this.cached(`${deck.id}_power_synergy_scores`, scoresChecksum(deck), request$);
  }

  private loadSynergyTotal({ id, oracleIds }: ScoredDeck): Observable<number> {
    const request$ = defer(() =>
      this.synergies.querySynergiesByMode({ deckMode: 'deck', deckOracleIds: oracleIds }),
    );
    // The ids are sorted, so reordering the deck keeps the checksum. The list itself is cached,
    // and the sum is taken on each read.
    return this.cached(`${id}_deck_synergies`, md5(oracleIds.join(',')), request$).pipe(
      map((synergies) => Arrays.sum(synergies, 'score')),
    );
  }

  private cached<T>(key: string, checksum: string, request$: Observable<T>): Observable<T> {
    const options = { ttl: TTL, checksum, groupKey: GROUP_KEY };
    return this.cache.loadFromDelayedObservable(key, request$, options);
  }
}
