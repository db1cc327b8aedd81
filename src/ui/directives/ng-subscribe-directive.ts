/*
 * Renders its template at once, then writes each value of the given stream, or record of streams,
 * into the one context object of that view. The input passes through `source` to an effect, which
 * subscribes to what `toStream` makes of it and unsubscribes when the source changes or the
 * directive is destroyed.
 */
import {
  computed,
  Directive,
  effect,
  inject,
  input,
  TemplateRef,
  untracked,
  ViewContainerRef,
} from '@angular/core';
import { combineLatest, EMPTY, isObservable, type Observable, startWith } from 'rxjs';
import { Objects } from '#util';

type Streams = Record<string, Observable<unknown>>;
type Source = Observable<unknown> | Streams | null | undefined;

/**
 * Each key of a record may be null, because `toStream` starts every one of its streams with null.
 */
type Latest<S> =
  S extends Observable<infer T>
    ? T
    : S extends Streams
      ? { [K in keyof S]: Latest<S[K]> | null }
      : never;

export type NgSubscribeContext<S> = {
  $implicit: null;
  ngSubscribe: Latest<S> | null;
} & (Latest<S> extends object ? Partial<Latest<S>> : unknown);

/** Gives a template the latest value of a stream, or of each stream of a record. */
@Directive({ selector: '[ngSubscribe]', exportAs: 'ngSubscribe' })
export class NgSubscribeDirective<S extends Source> {
  readonly ngSubscribe = input.required<S>();

  constructor() {
    const context = { $implicit: null, ngSubscribe: null };
    const view = inject(ViewContainerRef).createEmbeddedView(inject(TemplateRef), context);
    // A new record around the same streams counts as equal, so the effect doesn't run again and
    // subscribe anew.
    const source = computed<Source>(() => this.ngSubscribe(), { equal: holdSameStreams });
    effect((onCleanup) => {
      const stream = toStream(source());
      // A stream may emit while it is being subscribed to; signals read then must not become
      // dependencies of the effect.
      const subscription = untracked(() =>
        stream.subscribe((value) => {
          const fields = Objects.isObject(value) && !isObservable(value) ? value : {};
          // `ngSubscribe` comes last, so a field of that name can't replace the whole value.
          Object.assign(context, fields, { ngSubscribe: value });
          view.markForCheck();
        }),
      );
      onCleanup(() => subscription.unsubscribe());
    });
  }

  static ngTemplateContextGuard<S extends Source>(
    _directive: NgSubscribeDirective<S>,
    _context: unknown,
  ): _context is NgSubscribeContext<S> {
    return true;
  }
}

function holdSameStreams(a: Source, b: Source): boolean {
  if (!a || !b || isObservable(a) || isObservable(b)) return a === b;
  const keys = Object.keys(a);
  return keys.length === Object.keys(b).length && keys.every((key) => a[key] === b[key]);
}

function toStream(source: Source): Observable<unknown> {
  if (!source) return EMPTY;
  if (isObservable(source)) return source;
  // `combineLatest` waits until every stream has emitted. With the leading nulls `{ a, b }` gives
  // a value at once, and `{ a: null, b: 7 }` when only b has sent 7.
  const started = Object.entries(source).map(
    ([key, stream]) => [key, stream.pipe(startWith(null))] as const,
  );
  return combineLatest(Object.fromEntries(started));
}
