/*
 * Keeps a list that is replaced, never altered, on each change, and gives late subscribers its
 * current state at once.
 */
import { BehaviorSubject, Subscription, type Unsubscribable } from 'rxjs';

/** Values registered by the open pages, in order of registration. */
export class Registrations<Entry> {
  private readonly entries = new BehaviorSubject<readonly Entry[]>([]);

  readonly all$ = this.entries.asObservable();

  getAll(): readonly Entry[] {
    return this.entries.value;
  }

  add(entry: Entry): Unsubscribable {
    this.entries.next([...this.getAll(), entry]);
    return new Subscription(() => {
      // Removes a single position, so an entry added twice stays registered once.
      const position = this.getAll().indexOf(entry);
      this.entries.next(this.getAll().filter((_, index) => index !== position));
    });
  }
}
