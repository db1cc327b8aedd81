import { ApplicationRef, inject, Service } from '@angular/core';
import { debounceTime, filter, firstValueFrom, race, timer } from 'rxjs';

const QUIET_MS = 1000;
const LIMIT_MS = 30_000;

/** Tells when the page that a run begins with has all that it asked for. */
@Service()
export class FirstPage {
  /** From then on the line is free for what will be needed later. */
  readonly isComplete: Promise<unknown> = firstValueFrom(
    race(
      // A page's requests may follow one another, with a moment between them.
      inject(ApplicationRef).isStable.pipe(debounceTime(QUIET_MS), filter(Boolean)),
      timer(LIMIT_MS),
    ),
  );
}
