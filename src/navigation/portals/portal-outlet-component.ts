import {
  Component,
  ElementRef,
  inject,
  type OnChanges,
  type OnDestroy,
  type OnInit,
  output,
  type SimpleChanges,
  viewChild,
  ViewContainerRef,
} from '@angular/core';
import { PlaceMemory } from './place-memory';
import type { PortalContent, PortalDataEvent, PortalOutlet } from './portal';
import { PortalEnd } from './portal-end';

/**
 * A place that shows a content of its slot.
 *
 * To hand a content on with its scroll offsets and focus, disable the outlet. One that an `@if`
 * removes has left the document before it can save them.
 */
@Component({
  selector: 'qv-portal-outlet',
  template: '<ng-container #host />',
  styles: ':host { display: contents }',
  host: { '[class.attached]': 'isAttached()' },
})
export class PortalOutletComponent
  extends PortalEnd
  implements PortalOutlet, OnChanges, OnInit, OnDestroy
{
  readonly dataReceived = output<PortalDataEvent>();

  portal: PortalContent | null = null;

  private readonly host = viewChild.required('host', { read: ViewContainerRef });
  private readonly element = inject<ElementRef<Element>>(ElementRef).nativeElement;
  private readonly places = inject(PlaceMemory);

  ngOnChanges(changes: SimpleChanges<PortalOutletComponent>): void {
    if (changes.slot && this.started) {
      this.ngOnDestroy();
      this.ngOnInit();
    }
    if (changes.enabled) this.enable(this.enabled());
  }

  ngOnInit(): void {
    this.controller.registerOutlet(this);
    this.started = true;
    this.applyEnabled();
  }

  ngOnDestroy(): void {
    this.letGo();
    this.controller.unregisterOutlet(this);
  }

  async attach(portal: PortalContent): Promise<void> {
    if (!this.isEnabled() || this.portal === portal) return;
    // Letting go comes first: a view that is removed later would take the nodes away with it.
    this.letGo();
    portal.detach();
    this.portal = portal;
    this.host().createEmbeddedView(portal.template());
    this.restorePlace();
    portal.fireAttached(this);
    this.report(true, { portal, outlet: this });
  }

  async detach(): Promise<void> {
    this.letGo();
  }

  /** For an outlet that got its content while hidden: call this once it is displayed. */
  restorePlace(): void {
    this.places.restore(this.element);
  }

  receiveDataEvent(event: PortalDataEvent): void {
    this.dataReceived.emit(event);
  }

  protected applyEnabled(): void {
    if (!this.isEnabled()) this.letGo();
    else if (this.autoAttach()) this.controller.attachOutlet(this);
  }

  private letGo(): void {
    const { portal } = this;
    if (!portal) return;
    this.portal = null;
    this.places.save(this.element);
    this.host().clear();
    portal.fireDetached(this);
    this.report(false, { portal, outlet: this });
  }
}
