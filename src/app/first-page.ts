import { ApplicationRef, inject, Service } from '@angular/core';
import { debounceTime, filter, firstValueFrom, race, timer } from 'rxjs';

const QUIET_MS = 1000;
const LIMIT_MS = 20_000;

/** Tells when the page that a run begins with has all that it asked for. */
@Service()
export class FirstPage {
  // A page's requests may follow one another, with a moment between them.
  private readonly isQuiet$ = inject(ApplicationRef).isStable.pipe(
    debounceTime(QUIET_MS),
    filter(Boolean),
  );

  /** From then on the line is free for what may be needed later. */
  readonly isComplete: Promise<unknown> = firstValueFrom(this.isQuiet$, { defaultValue: false });
  /** The same for what has to be done in any case, and can't wait for ever. */
  readonly isCompleteOrSlow = firstValueFrom(race(this.isQuiet$, timer(LIMIT_MS)));
}
