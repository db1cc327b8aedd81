/** A function that is told the result, or fields to copy onto the component. */
export type MediaTarget<T> = ((matches: boolean) => void) | Partial<T>;
export type MediaTargets<T> = Record<string, MediaTarget<T>>;

/** What a reflection needs of the media service. */
export interface MediaWatcher {
  /** Calls back with the current result and every change, until the returned function is called. */
  watch(query: string, react: (matches: boolean) => void): () => void;
}

/** A component's reactions to breakpoint queries. */
export class MediaReflection<T extends object = object> {
  private readonly stops: (() => void)[] = [];

  constructor(
    private readonly component: T,
    private readonly media: MediaWatcher,
  ) {}

  /** Reacts whenever a query begins to match. */
  when(query: string | MediaTargets<T>, target?: MediaTarget<T>): void {
    this.add(query, target, true);
  }

  /** Reacts to the current result and to every change of it. */
  onChange(query: string | MediaTargets<T>, target?: MediaTarget<T>): void {
    this.add(query, target, false);
  }

  deregister(): void {
    for (const stop of this.stops.splice(0)) stop();
  }

  private add(
    query: string | MediaTargets<T>,
    target: MediaTarget<T> | undefined,
    onlyWhenMatched: boolean,
  ): void {
    const targets = typeof query === 'string' ? { [query]: target } : query;
    if (typeof targets !== 'object' || !targets || Array.isArray(targets)) {
      throw new Error(
        'Unsupported breakpoint parameter, please use a string or an object with breakpoints as keys.',
      );
    }
    for (const [text, reaction] of Object.entries(targets)) {
      const stop = this.media.watch(text, (matches) => {
        if (onlyWhenMatched && !matches) return;
        if (typeof reaction === 'function') reaction(matches);
        else if (typeof reaction === 'object') Object.assign(this.component, reaction);
      });
      this.stops.push(stop);
    }
  }
}
