/*
 * Decides whether a rule lets the current user act. An override stored under the rule's name
 * answers first, and `ruleAllows` decides when there is none. The overrides are kept twice, in a
 * signal that `can` reads and in a subject that wakes the streams, and `change` replaces both
 * together.
 */
import { inject, Service, signal } from '@angular/core';
import { BehaviorSubject, combineLatest, map, type Observable } from 'rxjs';
import { Numbers, shareDistinct } from '#util';
import { AuthService } from '../auth';
import { ACCESS_ACTIONS, ROLES } from './access-actions';
import { type AccessCheckOptions, type AccessRule, ruleAllows } from './access-rule';

export type AccessOverrides = ReadonlyMap<
  string,
  { allowed: boolean | null; timeout?: ReturnType<typeof setTimeout> }
>;

/** Answers whether the current user, or a visitor, may do something. */
@Service()
export class AccessService {
  static readonly actions = ACCESS_ACTIONS;
  static readonly roles = ROLES;

  private readonly auth = inject(AuthService);
  private readonly overrides = signal<AccessOverrides>(new Map());
  private readonly published = new BehaviorSubject(this.overrides());

  readonly actions = ACCESS_ACTIONS;
  readonly overrides$ = this.published.asObservable();

  /** Reactive: a template or a `computed` that asks is told when the answer may have changed. */
  can(rule: AccessRule | null | undefined, options?: AccessCheckOptions | null): boolean {
    if (!rule) return false;
    // An override whose `allowed` is null falls through to the rule itself, whereas false is a
    // final answer.
    return this.overrides().get(rule.name)?.allowed ?? ruleAllows(rule, this.auth.user(), options);
  }

  can$(rule: AccessRule | null | undefined, options?: AccessCheckOptions): Observable<boolean> {
    // The emitted values serve only as a wake-up call, since `can` reads the user and the
    // overrides afresh.
    return combineLatest([this.auth.rawAuthenticatedUser$, this.overrides$]).pipe(
      map(() => this.can(rule, options)),
      shareDistinct(),
    );
  }

  getDeniedMessage(rule: AccessRule | null | undefined): string {
    return rule?.deniedMessage || 'Access denied.';
  }

  isRole(role: string): boolean {
    return this.auth.is(role);
  }

  isRole$(role: string): Observable<boolean> {
    return this.auth.is$(role);
  }

  /** Fixes the answer for a rule, for `timeout` milliseconds or until it is overridden again. */
  override(rule: AccessRule, allowed: boolean | null, options: { timeout?: number } = {}): void {
    const name = rule?.name;
    if (!name) return;
    // Without this, the timer of an earlier override would delete the new one too soon.
    clearTimeout(this.published.value.get(name)?.timeout);
    const end = () => this.change((overrides) => overrides.delete(name));
    // A timeout of 0 still sets a timer; only null or undefined means no end.
    const timeout =
      options.timeout == null ? undefined : setTimeout(end, Numbers.ensureInteger(options.timeout));
    this.change((overrides) => overrides.set(name, { allowed, timeout }));
  }

  private change(edit: (overrides: Map<string, unknown>) => void): void {
    // Edits a copy, because a signal that is set to the same map tells nobody.
    const overrides = new Map(this.published.value);
    edit(overrides);
    // The signal goes first: subscribers of the subject run at once and call `can`, which must
    // find the new map.
    this.overrides.set(overrides);
    this.published.next(overrides);
  }
}
