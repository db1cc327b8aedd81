import { Component, computed, input, viewChild } from '@angular/core';
import { PortalContentComponent } from '#navigation';
import { SlotHolderDirective } from './slot-holder-directive';

/** A slot that changes its place with the window size. It is built once and moved by a portal. */
@Component({
  selector: 'qv-frame-slot',
  imports: [PortalContentComponent, SlotHolderDirective],
  template: `
    <qv-portal-content autoAttach [slot]="portal()" [autoDetach]="false">
      <div class="qv-frame__holder" qvSlotHolder><ng-content /></div>
    </qv-portal-content>
  `,
  styles: ':host { display: contents }',
})
export class FrameSlotComponent {
  /** The `slot` of the portal outlets that show the content. */
  readonly portal = input.required<string>();

  private readonly holder = viewChild(SlotHolderDirective);

  readonly isFilled = computed(() => this.holder()?.isFilled() ?? false);
}
