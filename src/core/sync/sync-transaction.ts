import { transaction } from '#platform';
import type { GuardedWriter } from './guarded-writer';
import type { SyncItem, SyncUI } from './sync-item';
import { SyncState } from './sync-state';

type Writer<E extends SyncItem> = Pick<
  GuardedWriter<E, SyncUI<E>>,
  'take' | 'getState' | 'setState' | 'removeDeleted'
>;

/** The local writes of a run. They reach the store together, each item at most once per list. */
export class SyncTransaction<E extends SyncItem> {
  isOpen = true;
  private readonly additions = new Map<string, E>();
  private readonly changes = new Map<string, { copy: E; read: E }>();
  private readonly deletions = new Map<string, E>();

  constructor(
    private readonly writer: Writer<E>,
    private readonly eventKey: string,
  ) {}

  get added(): E[] {
    return [...this.additions.values()];
  }

  get changed(): E[] {
    return [...this.changes.values()].map(({ copy }) => copy);
  }

  get deleted(): E[] {
    return [...this.deletions.values()];
  }

  add(copy: E): void {
    this.additions.set(copy.id, copy);
  }

  change(read: E, copy: E): void {
    this.changes.set(copy.id, { copy, read });
  }

  delete(item: E): void {
    this.deletions.set(item.id, item);
  }

  replaces(id: string): boolean {
    return this.changes.has(id);
  }

  /**
   * Returns the copies that were `taken` (not those whose item was edited meanwhile), and the
   * deleted items that were `revived` under new ids because they held edits.
   */
  commit(): { taken: E[]; revived: E[] } {
    if (!this.isOpen) throw new Error(`${this.eventKey}: Transaction has not been started.`);
    this.isOpen = false;
    const { writer } = this;
    const offers = [...this.added.map((copy) => ({ copy })), ...this.changes.values()];
    return transaction(() => {
      const taken = writer.take(offers);
      for (const { copy } of offers) {
        // Not taken, since it has edits. With its own version it now takes part in sync.
        const state = writer.getState(copy.id);
        if (!state || state === SyncState.Disabled) writer.setState(copy.id, SyncState.Synced);
      }
      return { taken, revived: writer.removeDeleted(this.deleted) };
    });
  }

  rollback(): void {
    this.isOpen = false;
  }
}
