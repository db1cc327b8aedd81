import {
  asapScheduler,
  debounceTime,
  Observable,
  type OperatorFunction,
  pipe,
  switchMap,
} from 'rxjs';
import { Threads } from '#util';
import { type CollectionIndexResult, mergeIndexResult } from './collection-index-result';
import type { AskedCards } from './owned-index';

const HOLDERS_PER_TURN = 10;

/** Up to here, looking the cards up in every holder takes less time than giving way would. */
const FEW_CARDS = 1000;

/** A search over binders or decks. It caches each holder's result until that holder changes. */
export class HolderSearch<Holder extends object> {
  private readonly answers = new WeakMap<Holder, Partial<CollectionIndexResult>>();

  constructor(
    private readonly cards: AskedCards,
    private readonly findIn: (holder: Holder, cards: AskedCards) => Partial<CollectionIndexResult>,
  ) {}

  /** Runs the search. Once `isCancelled` returns true, the remaining holders are skipped. */
  async run(holders: readonly Holder[], isCancelled = () => false): Promise<CollectionIndexResult> {
    const { cards, answers } = this;
    const isLong = cards === 'all' || cards.length > FEW_CARDS;
    let searched = 0;
    for (const holder of holders) {
      if (answers.has(holder)) continue;
      answers.set(holder, this.findIn(holder, cards));
      if (isLong && ++searched % HOLDERS_PER_TURN === 0) await Threads.yield();
      if (isCancelled()) break;
    }
    return mergeIndexResult(...holders.map((holder) => answers.get(holder)));
  }

  /** Answers for each list of holders. A new list cancels the search of the one before. */
  follow(debounceMillis = 0): OperatorFunction<readonly Holder[], CollectionIndexResult> {
    const search = (holders: readonly Holder[]) =>
      new Observable<CollectionIndexResult>((subscriber) => {
        this.run(holders, () => subscriber.closed).then(
          (result) => {
            subscriber.next(result);
            subscriber.complete();
          },
          (error: unknown) => subscriber.error(error),
        );
      });
    // Without a wait, the counts arrive in the same frame as the edit.
    return pipe(debounceTime(debounceMillis, asapScheduler), switchMap(search));
  }
}
