/*
 * Ties a named router outlet to the portal slot that its route asks for. When the router activates
 * a route in that outlet, the snapshot is kept and a queued step reads the slot from its data,
 * then tells listeners if it changed. The wrapper is registered with the outlet controller from
 * construction to destruction, so others can find and close it by slot. Closing goes through the
 * same queue as the slot updates.
 */
import {
  type AfterContentInit,
  Component,
  contentChild,
  ElementRef,
  inject,
  type OnDestroy,
  output,
  ViewEncapsulation,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivationEnd, type ActivatedRouteSnapshot, Router, RouterOutlet } from '@angular/router';
import { TaskQueue } from '#util';
import { OutletController, type ResponsiveOutlet } from './outlet-controller';

export interface OutletActivation {
  target: ResponsiveRouterOutletComponent;
  /** The page that came or went. */
  event: unknown;
}

/** Wraps a named router outlet, so that its page fills whatever place a portal takes it to. */
@Component({
  selector: 'qv-responsive-router-outlet',
  template: '<ng-content />',
  styleUrl: './responsive-router-outlet-component.css',
  // The routed page is a child of this element but not of its view.
  encapsulation: ViewEncapsulation.None,
})
export class ResponsiveRouterOutletComponent
  implements ResponsiveOutlet, AfterContentInit, OnDestroy
{
  readonly activate = output<OutletActivation>();
  readonly deactivate = output<OutletActivation>();
  readonly slotChanged = output<string>();

  /**
   * Null until the first page is activated; up to then no router event matches this wrapper.
   */
  outletName: string | null = null;
  /** The portal slot named in the data of the outlet's route, if any. */
  slot: string | null = null;

  private readonly outlet = contentChild.required(RouterOutlet);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef);
  private readonly router = inject(Router);
  private readonly controller = inject(OutletController);
  private outletSnapshot?: ActivatedRouteSnapshot;
  private readonly queue = new TaskQueue();

  constructor() {
    this.controller.register(this);
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (event instanceof ActivationEnd && event.snapshot.outlet === this.outletName) {
        this.outletSnapshot = event.snapshot;
        void this.updateState();
      }
    });
  }

  ngAfterContentInit(): void {
    const outlet = this.outlet();
    const activated = (event: unknown) => {
      this.outletName = outlet.name;
      this.activate.emit({ target: this, event });
    };
    outlet.activateEvents.subscribe(activated);
    outlet.deactivateEvents.subscribe((event) => this.deactivate.emit({ target: this, event }));
    // The router outlet may have activated its page before this hook subscribed, so that
    // activation is reported by hand.
    if (outlet.isActivated) activated(outlet.component);
  }

  ngOnDestroy(): void {
    this.controller.destroy(this);
  }

  getElement(): ElementRef<HTMLElement> {
    return this.element;
  }

  getOutlet(): RouterOutlet {
    return this.outlet();
  }

  isActive(): boolean {
    return this.outlet().isActivated;
  }

  close(): Promise<void> {
    if (!this.isActive()) return this.queue.idle();
    const { name } = this.outlet();
    return this.enqueue(
      () => this.router.navigate(['', { outlets: { [name]: null } }]),
      `Reponsive outlet: Error closing outlet [${name}]`,
    );
  }

  updateState(): Promise<void> {
    return this.enqueue(() => {
      // The snapshot is read when the step runs, not when it is queued. If two activations are
      // waiting, both steps see the later one, and the second emits nothing.
      const slot: string | undefined = this.outletSnapshot?.data['slot'];
      // A route without a slot in its data leaves the previous slot in place.
      if (!slot || slot === this.slot) return;
      this.slot = slot;
      this.slotChanged.emit(slot);
    }, 'Responsive outlet: Error updating the slot');
  }

  /**
   * Failures are logged and the promise still resolves, so callers can't tell from it whether the
   * step worked.
   */
  private enqueue(step: () => unknown, failure: string): Promise<void> {
    return this.queue.run(step).then(
      () => undefined,
      (error: unknown) => console.error(failure, error),
    );
  }
}
