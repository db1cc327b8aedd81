import { BehaviorSubject, Subject } from 'rxjs';
import { debugLog } from '#util';
import { LIVE_DEBUG } from './live-debug';

const log = debugLog(LIVE_DEBUG, 'REALTIME:');

export interface CollectionEvent {
  item: unknown;
  idx: number;
}

/** A model or a collection that resclient keeps up to date. */
export interface LiveModel {
  props?: Record<string, unknown>;
  toArray?(): unknown[];
  on(event: string, handler: (event: CollectionEvent) => void): unknown;
  off(event: string, handler: (event: CollectionEvent) => void): unknown;
}

/** Unpacks a value that carries its fields as JSON text in `compressed`. Others stay as they are. */
export function decompress(value: unknown, { pure }: { pure?: boolean } = {}): unknown {
  const packed = value as { compressed?: unknown; props?: object } | null | undefined;
  if (typeof packed?.compressed !== 'string') return value;
  const fields = JSON.parse(packed.compressed) as object;
  if (pure) return fields;
  const own = Object.entries(packed.props ?? {}).filter(
    ([key, member]) => key !== 'compressed' && member != null,
  );
  return { ...Object.fromEntries(own), ...fields };
}

/** The fields of a live model as a plain record. */
export function unpack<T>(model: unknown): T {
  const value = decompress(model) as Pick<LiveModel, 'props'> | undefined;
  return (value === model && value?.props ? { ...value.props } : value) as T;
}

/** A subscribed model of the type `T`, or a collection of such models. */
export class RealtimeResource<T = unknown> {
  /** The model's value, at once and after every change. */
  readonly change$: BehaviorSubject<T>;
  readonly add$ = new Subject<CollectionEvent>();
  readonly remove$ = new Subject<CollectionEvent>();

  readonly handlers = {
    add: (event: CollectionEvent) => {
      log('add handler', this.id);
      this.add$.next(event);
    },
    remove: (event: CollectionEvent) => {
      log('remove handler', this.id);
      this.remove$.next(event);
    },
    change: () => {
      log('change handler', this.id);
      this.change$.next(this.value());
    },
  };

  constructor(
    readonly id: string,
    readonly model: LiveModel,
    readonly unsubscribe: () => Promise<void>,
  ) {
    this.change$ = new BehaviorSubject(this.value());
    for (const [event, handler] of Object.entries(this.handlers)) model.on(event, handler);
  }

  value(): T {
    return unpack<T>(this.model);
  }

  list(): T[] {
    return (this.model.toArray?.() ?? []).map((item) => unpack<T>(item));
  }

  /** Five seconds after a resource's last listener has gone, resclient ends the subscription. */
  detach(): void {
    for (const [event, handler] of Object.entries(this.handlers)) this.model.off(event, handler);
  }
}
