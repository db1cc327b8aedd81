/*
 * Handles uncaught errors by logging them and, when an address is set, sending a report with user,
 * build and client. handleError first drops repeats, then logs, then builds the report from the
 * unwrapped error. The user and the client id become known only after a zero timer, so the
 * earliest reports go out without them. Repeats are told by their text, in a set that is emptied
 * after a quiet period.
 */
import { DestroyRef, type ErrorHandler, inject, Injector, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { timer } from 'rxjs';
import { CRASH_REPORTER, type CrashReport } from '#platform';
import { AuthService } from '../auth';
import { BUILD_VERSION, buildTimeOf, Environment, versionStringOf } from '../config';
import { ClientIdService } from '../runtime';
import { AlreadyOpenError } from './already-open-error';
import { isError, unwrapError } from './unwrap-error';

const QUIET_PERIOD_MS = 15_000;
const NOTICE =
  'If you\'re seeing this, an error may have occurred. Please press "Feedback" in the app menu to report anything out of the ordinary!';

/** The error handler of releases: logs each error once and, given a URL, reports it. */
@Service()
export class CrashReportErrorHandler implements ErrorHandler {
  private readonly send = inject(CRASH_REPORTER);
  private readonly address = Environment.CRASH_REPORT_KEY;
  private readonly tags: CrashReport['tags'] = { client_version: versionStringOf(BUILD_VERSION) };
  private readonly seen = new Set<string>();
  /**
   * Makes the first error count as one after a quiet period.
   */
  private lastErrorAt = -Infinity;
  private auth?: AuthService;

  readonly unwrap = unwrapError;
  readonly isError = isError;

  constructor() {
    if (!this.address) return;
    // The services below need an error handler themselves, so they can only come after this one.
    const injector = inject(Injector);
    timer(0)
      .pipe(takeUntilDestroyed(inject(DestroyRef)))
      .subscribe(() => {
        this.auth = injector.get(AuthService);
        void this.tagClient(injector.get(ClientIdService));
      });
  }

  handleError(thrown: unknown): void {
    // The order matters: isRepeat also records the error, and a refused dialog must not prolong
    // the quiet period.
    if (thrown instanceof AlreadyOpenError || this.isRepeat(thrown)) return;
    console.error(thrown);
    // A report that fails must not become the next error.
    if (this.address) this.send(this.address, this.reportOf(thrown)).catch(() => undefined);
    console.log(NOTICE);
  }

  /**
   * The period runs from the last error of any text. With "boom" at 0 s, another error at 10 s and
   * "boom" at 20 s, the last is still a repeat, as only 10 s were quiet.
   */
  private isRepeat(thrown: unknown): boolean {
    // Has to read the old time before the next line overwrites it.
    if (Date.now() - this.lastErrorAt >= QUIET_PERIOD_MS) this.seen.clear();
    this.lastErrorAt = Date.now();
    const text = textOf(thrown);
    const repeat = this.seen.has(text);
    this.seen.add(text);
    return repeat;
  }

  /**
   * The thrown value goes along as extra only when unwrapping gave a different error. The tags are
   * copied because tagClient may still add to them.
   */
  private reportOf(thrown: unknown): CrashReport {
    const error = unwrapError(thrown);
    const user = this.auth?.getUser();
    const built = buildTimeOf(BUILD_VERSION).toISOString();
    return {
      error,
      extra: error === thrown ? undefined : { data: error.data, originalException: thrown },
      user: user
        ? { id: user.id, email: user.local.email, username: user.profile.name, segment: user.role }
        : undefined,
      contexts: { 'build.info': { built, version: versionStringOf(BUILD_VERSION) } },
      tags: { ...this.tags },
    };
  }

  /**
   * Catches its own failure, since the caller does not wait for it; reports then simply lack the
   * client_id tag.
   */
  private async tagClient(clientIds: ClientIdService): Promise<void> {
    try {
      this.tags['client_id'] = await clientIds.getClientId();
    } catch {
      console.log('Failed to get client ID.');
    }
  }
}

/**
 * Gives the text by which repeats are told, such as "Error: boom"; the stack plays no part.
 */
function textOf(thrown: unknown): string {
  try {
    return String(thrown);
  } catch {
    // A record without a prototype has no text.
    return '[object Object]';
  }
}
