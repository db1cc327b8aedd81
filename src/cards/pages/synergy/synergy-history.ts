import { computed, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import {
  EMPTY,
  firstValueFrom,
  map,
  merge,
  type Observable,
  Subject,
  switchMap,
  tap,
  timer,
} from 'rxjs';
import { CardSearchClient, type CardSynergy, type SearchPage } from '#cards/core';
import { AuthService, CacheService } from '#core';
import { PromptsService, UndoToastService } from '#ui';
import { equal } from '#util';
import { SynergyDraft } from './synergy-draft';

const LOAD_DELAY_MS = 1000;
/** The cache group of the decks' synergy scores, which every rating can change. */
const DECK_STATS = 'deck_stats';

/** The user's saved ratings for the subject. The list changes only when the back end has agreed. */
@Injectable()
export class SynergyHistory {
  private readonly draft = inject(SynergyDraft);
  private readonly client = inject(CardSearchClient);
  private readonly auth = inject(AuthService);
  private readonly cache = inject(CacheService);
  private readonly prompts = inject(PromptsService);
  private readonly undoToasts = inject(UndoToastService);
  private readonly retries = new Subject<void>();

  readonly records = signal<readonly CardSynergy[]>([]);
  readonly status = signal<'loading' | 'ready' | 'failed'>('ready');
  /** The ratings saved since the user last looked at the list. */
  readonly addedCount = signal(0);

  private readonly subjectId = computed(() => this.draft.slots()[0]?.oracle_id);
  private readonly owner = computed(() => [this.auth.user()?.id, this.subjectId()], { equal });

  constructor() {
    const changes$ = toObservable(this.owner).pipe(
      tap(() => this.records.set([])),
      map(() => LOAD_DELAY_MS),
    );
    merge(changes$, this.retries.pipe(map(() => 0)))
      .pipe(
        switchMap((delay) => this.load(delay)),
        takeUntilDestroyed(),
      )
      .subscribe(({ docs, failed }) => {
        this.status.set(failed ? 'failed' : 'ready');
        if (!failed) this.records.set(docs);
      });
  }

  retry(): void {
    this.retries.next();
  }

  /** Saves the draft, and answers whether that worked. */
  async save(): Promise<boolean> {
    const [slots, score] = [this.draft.slots(), this.draft.rating()];
    const oracle_ids = this.draft.cards().map(({ oracle_id }) => oracle_id);
    const record = await this.send({ oracle_ids, score }, 'The synergy could not be saved.');
    if (!record) return false;
    this.put(record);
    if (score) this.addedCount.update((count) => count + 1);
    this.draft.markSaved(slots, score);
    return true;
  }

  /** A score of 0 withdraws a rating. Answers whether that worked. */
  async removeSynergy({ oracle_ids, score, cards = [] }: CardSynergy): Promise<boolean> {
    if (!(await this.send({ oracle_ids, score: 0 }, 'The synergy could not be removed.'))) {
      return false;
    }
    this.put({ oracle_ids, score: 0 });
    const names = cards.map(({ name }) => name).join(', ');
    void this.undoToasts.displayUndo(`Removed synergy with ${names}`, async () => {
      const record = await this.send({ oracle_ids, score }, 'The synergy could not be restored.');
      if (record) this.put(record);
    });
    return true;
  }

  private load(delay: number): Observable<SearchPage<CardSynergy>> {
    const [userId, oracleId] = this.owner();
    this.status.set(userId && oracleId ? 'loading' : 'ready');
    if (!userId || !oracleId) return EMPTY;
    return timer(delay).pipe(
      switchMap(() => this.client.getCardSynergies(oracleId, { userId, orderBy: 'updated' })),
    );
  }

  private async send(rating: CardSynergy, failure: string): Promise<CardSynergy | null> {
    const { doc } = await firstValueFrom(this.client.saveSynergy(rating));
    if (doc) this.cache.clearGroup(DECK_STATS).catch(() => undefined);
    else void this.prompts.notifyMessage({ message: failure, color: 'danger' });
    return doc && { ...doc, ...rating };
  }

  /** Puts a rating first, in place of the former one of the same cards. A score of 0 is none. */
  private put(rating: CardSynergy): void {
    // The subject may have changed while the request was under way.
    if (!rating.oracle_ids.includes(this.subjectId() ?? '')) return;
    const cards = rating.oracle_ids.toSorted();
    this.records.update((all) => [
      ...(rating.score ? [rating] : []),
      ...all.filter((one) => !equal(one.oracle_ids.toSorted(), cards)),
    ]);
  }
}
