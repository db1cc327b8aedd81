import { Directive, ErrorHandler, inject, type OnDestroy } from '@angular/core';
import type { CanComponentDeactivate } from '#navigation';
import { SubscriptionBag } from '#util';

/** The base of components without a view, which do start-up work once and then tidy up. */
@Directive()
export abstract class InitializerBase implements CanComponentDeactivate, OnDestroy {
  protected readonly subscriptions = new SubscriptionBag();
  private readonly errors = inject(ErrorHandler);
  private initialized?: Promise<void>;
  private cleanedUp?: Promise<void>;

  /** Reports a failure without stopping the caller. */
  readonly handleError = (error: unknown): void => this.errors.handleError(error);

  constructor() {
    void this.performInit().then(() => this.performCleanup());
  }

  abstract initialize(): Promise<unknown>;
  abstract cleanup(): Promise<unknown>;

  performInit(): Promise<void> {
    return (this.initialized ??= this.attempt(() => this.initialize()));
  }

  performCleanup(): Promise<void> {
    return (this.cleanedUp ??= this.attempt(() => this.cleanup()));
  }

  async canDeactivate(): Promise<boolean> {
    return true;
  }

  ngOnDestroy(): void {
    void this.performCleanup().then(() => this.subscriptions.unsubscribe());
  }

  /** Begins a moment later, when the subclass has its own fields. Never fails. */
  protected async attempt(work: () => unknown): Promise<void> {
    await Promise.resolve().then(work).catch(this.handleError);
  }
}
