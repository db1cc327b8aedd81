import { BehaviorSubject } from 'rxjs';
import { md5, Strings } from '#util';

/** The search of the library. It belongs to this device, so it is neither undone nor sent. */
export class LibraryFilter {
  readonly text$ = new BehaviorSubject('');
  /** What the search box starts with. */
  readonly initialText$ = new BehaviorSubject('');

  private pattern?: RegExp;
  private digest = '';
  /** The answers so far, by the filter's digest and the card's name. */
  private readonly answers = new Map<string, boolean>();

  get isSet(): boolean {
    return !!this.pattern;
  }

  set(text: string | null | undefined): void {
    const filter = text?.trim() ? text : '';
    this.pattern = filter ? Strings.generateFuzzyRegex(filter.trim().toLowerCase()) : undefined;
    this.digest = filter && md5(filter);
    this.text$.next(filter);
  }

  clear(): void {
    this.set('');
    this.initialText$.next('');
  }

  teardown(): void {
    this.clear();
    this.answers.clear();
  }

  matches(name: string, searchText: () => string): boolean {
    if (!this.pattern) return false;
    const key = this.digest + name;
    const answer = this.answers.get(key) ?? searchText().search(this.pattern) >= 0;
    this.answers.set(key, answer);
    return answer;
  }
}
