import { distinctUntilChanged, map, merge, Subject, takeUntil, type Observable } from 'rxjs';

/** True when the two values differ. */
export type DirtyComparator<T> = (head: T, current: T) => boolean;

export interface RevertOptions<T> {
  /** Works out what to write instead of the head. */
  updateFn?: (head: T, current: T) => Partial<T>;
}

/** The value that a dirty check watches. */
export interface DirtyCheckTarget<T> {
  read(): T | undefined;
  /** Emits at once and whenever the value may have changed. */
  changes$: Observable<unknown>;
  write(fields: Partial<T>): void;
}

/**
 * Tells whether one value differs from its head. It compares when asked, once per pair, and so is
 * right inside a transaction too.
 */
export class DirtyCheck<T> {
  private head?: T;
  private verdict?: { head: T; current: T; dirty: boolean };
  private readonly headMoved = new Subject<void>();
  private readonly reverted = new Subject<void>();
  private readonly destroyed = new Subject<void>();

  readonly reset$ = this.reverted.asObservable();
  readonly isDirty$: Observable<boolean>;

  constructor(
    private readonly entityId: string,
    private readonly target: DirtyCheckTarget<T>,
    private readonly comparator: DirtyComparator<T>,
  ) {
    this.isDirty$ = merge(target.changes$, this.headMoved).pipe(
      map(() => this.isDirty()),
      distinctUntilChanged(),
      takeUntil(this.destroyed),
    );
  }

  getEntityId(): string {
    return this.entityId;
  }

  /** Sets the head to the given copy, or else to the current value. */
  setHead(head?: T | null): this {
    this.head = head ?? this.target.read();
    this.headMoved.next();
    return this;
  }

  getHead(): T | undefined {
    return this.head;
  }

  hasHead(): boolean {
    return this.head !== undefined;
  }

  isDirty(): boolean {
    const { head, verdict } = this;
    const current = this.target.read();
    if (head === undefined || current === undefined || head === current) return false;
    if (verdict?.head === head && verdict.current === current) return verdict.dirty;
    this.verdict = { head, current, dirty: this.comparator(head, current) };
    return this.verdict.dirty;
  }

  /** Writes the head's fields over the value; fields that the head lacks stay. */
  reset({ updateFn }: RevertOptions<T> = {}): void {
    const current = this.target.read();
    if (this.head === undefined || current === undefined) return;
    this.target.write(updateFn ? updateFn(this.head, current) : this.head);
    this.reverted.next();
  }

  destroy(): void {
    this.head = this.verdict = undefined;
    this.headMoved.next();
    this.destroyed.next();
    this.reverted.complete();
  }
}
