import { combineLatest, map, type Observable, startWith, switchMap } from 'rxjs';
import { debounceSearchTerm, shareDistinct } from '#util';

export interface ListPipelineOptions<List, Mode> {
  /** All decks or binders that could be listed. */
  population$: Observable<readonly List[]>;
  /** The texts of the search bar. */
  text$: Observable<string>;
  /** Follows the hits of one term, which is never empty. */
  search(term: string, population$: Observable<readonly List[]>): Observable<readonly List[]>;
  sortMode$: Observable<Mode>;
  sort(lists: readonly List[], mode: Mode): readonly List[];
}

/** The steps from a population of decks or binders to the rows of a list: search, then sort. */
export function listPipeline<List, Mode>(options: ListPipelineOptions<List, Mode>) {
  const population$ = options.population$.pipe(shareDistinct());
  const term$ = options.text$.pipe(debounceSearchTerm(), startWith(''), shareDistinct<string>());
  const searched$ = term$.pipe(
    switchMap((term) => (term ? options.search(term, population$) : population$)),
    shareDistinct(),
  );
  const sorted$ = combineLatest([searched$, options.sortMode$]).pipe(
    map(([lists, mode]) => options.sort(lists, mode)),
    shareDistinct(),
  );
  return { population$, term$, searched$, sorted$ };
}
