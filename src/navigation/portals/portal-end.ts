import { booleanAttribute, Directive, inject, input, output, signal } from '@angular/core';
import { asapScheduler, BehaviorSubject, debounceTime, distinctUntilChanged } from 'rxjs';
import { logPortal } from './log-portal';
import type { PortalEvent } from './portal';
import { PortalController } from './portal-controller';

/** What a portal's content and its outlet have in common. */
// As an attribute, "slot" would hide the element inside any Ionic component.
@Directive({ host: { '[attr.slot]': 'null' } })
export abstract class PortalEnd {
  readonly slot = input('', { transform: (slot: string) => slot.trim() });
  /** Tells the pieces of one slot apart for whoever inspects the page. */
  readonly label = input<string | null>(null);
  readonly enabled = input(true, { transform: booleanAttribute });
  readonly autoAttach = input(false, { transform: booleanAttribute });

  readonly attached = output<PortalEvent>();
  readonly detached = output<PortalEvent>();

  protected readonly controller = inject(PortalController);
  /** Starts as the input `enabled` says; `enable` overrules it until that changes again. */
  protected switchedOn = true;
  protected started = false;

  private readonly attachment = signal(false);
  private readonly attachment$ = new BehaviorSubject(false);

  readonly isAttached = this.attachment.asReadonly();
  /** A move from one outlet to another within one task does not show here. */
  readonly isAttached$ = this.attachment$.pipe(
    debounceTime(0, asapScheduler),
    distinctUntilChanged(),
  );

  isEnabled(): boolean {
    return this.switchedOn;
  }

  enable(enabled: boolean): void {
    logPortal(enabled ? 'enable' : 'disable', this);
    this.switchedOn = enabled;
    if (this.started) this.applyEnabled();
  }

  protected abstract applyEnabled(): void;

  protected report(isAttached: boolean, event: PortalEvent): void {
    logPortal(isAttached ? 'attached' : 'detached', this);
    this.attachment.set(isAttached);
    this.attachment$.next(isAttached);
    (isAttached ? this.attached : this.detached).emit(event);
  }
}
