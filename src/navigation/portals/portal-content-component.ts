import {
  type AfterViewInit,
  booleanAttribute,
  Component,
  input,
  type OnChanges,
  type OnDestroy,
  type SimpleChanges,
  TemplateRef,
  viewChild,
} from '@angular/core';
import type { PortalContent, PortalOutlet } from './portal';
import { PortalEnd } from './portal-end';

/**
 * Wraps a piece of a view that an outlet of the same slot shows. The children belong to the view
 * that declares them, so they live on, with all their state, while they are moved or not shown.
 */
@Component({
  selector: 'qv-portal-content',
  template: '<ng-template><ng-content /></ng-template>',
  styles: ':host { display: contents }',
})
export class PortalContentComponent
  extends PortalEnd
  implements PortalContent, OnChanges, AfterViewInit, OnDestroy
{
  readonly autoDetach = input(true, { transform: booleanAttribute });
  /** Takes the slot even while an outlet of it shows another content. */
  readonly greedyAttach = input(false, { transform: booleanAttribute });

  readonly template = viewChild.required<TemplateRef<unknown>>(TemplateRef);

  private shownIn: PortalOutlet | null = null;
  private suspended = false;

  ngOnChanges(changes: SimpleChanges<PortalContentComponent>): void {
    if (changes.slot && this.started) this.moveToSlot();
    if (changes.enabled) this.enable(this.enabled());
  }

  ngAfterViewInit(): void {
    this.controller.registerPortal(this);
    this.started = true;
    this.applyEnabled();
  }

  ngOnDestroy(): void {
    this.detach();
    this.controller.unregisterPortal(this);
  }

  override isEnabled(): boolean {
    return this.switchedOn && !this.suspended;
  }

  /** Rests while its page is not the one on screen, without forgetting whether it was enabled. */
  suspend(suspended: boolean): void {
    if (this.suspended === suspended) return;
    this.suspended = suspended;
    if (this.started) this.applyEnabled();
  }

  attach(): void {
    if (this.isEnabled() && !this.shownIn) this.controller.attachPortal(this);
  }

  detach(): void {
    if (this.shownIn) this.controller.detach(this.shownIn.slot());
  }

  /** Sends something to every outlet of the slot. */
  emit(data: unknown): void {
    this.controller.emit(this.slot(), this, data);
  }

  fireAttached(outlet: PortalOutlet): void {
    this.shownIn = outlet;
    this.report(true, { portal: this, outlet });
  }

  fireDetached(outlet: PortalOutlet): void {
    this.shownIn = null;
    this.report(false, { portal: this, outlet });
  }

  protected applyEnabled(): void {
    if (!this.isEnabled()) {
      if (this.autoDetach()) this.detach();
    } else if (this.autoAttach()) {
      if (this.greedyAttach() || !this.controller.isAttached(this.slot())) this.attach();
    }
  }

  private moveToSlot(): void {
    const wasShown = !!this.shownIn;
    this.detach();
    this.controller.unregisterPortal(this);
    this.controller.registerPortal(this);
    if (wasShown) this.attach();
  }
}
