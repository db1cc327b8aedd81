import { BehaviorSubject, Subscription, type Unsubscribable } from 'rxjs';

/** What the open pages have registered, in the order in which they did. */
export class Registrations<Entry> {
  private readonly entries = new BehaviorSubject<readonly Entry[]>([]);

  readonly all$ = this.entries.asObservable();

  getAll(): readonly Entry[] {
    return this.entries.value;
  }

  add(entry: Entry): Unsubscribable {
    this.entries.next([...this.getAll(), entry]);
    return new Subscription(() => {
      const position = this.getAll().indexOf(entry);
      this.entries.next(this.getAll().filter((_, index) => index !== position));
    });
  }
}
