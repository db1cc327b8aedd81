import { booleanAttribute, Component, input } from '@angular/core';
import { hostElement } from '../events';

/** A container that scrolls along one axis, sideways unless told otherwise. */
@Component({
  selector: 'qv-scrollable-panel',
  template: `
    <div
      class="scroller scrollable"
      [class]="direction()"
      [class.locked]="locked()"
      [class.overflow-axis]="overflow() === 'axis'"
      [class.overflow]="overflow() === true"
    >
      <ng-content />
    </div>
  `,
  styleUrl: './scrollable-panel-component.css',
  host: { '[class.flex]': 'layout() === "flex"', '[class.disabled]': 'disabled()' },
})
export class ScrollablePanelComponent {
  readonly direction = input<'horizontal' | 'vertical'>('horizontal');
  readonly layout = input<'block' | 'flex'>('block');
  /** Touches may pan only along the scroll axis. */
  readonly locked = input(false, { transform: booleanAttribute });
  /** "axis" lets content show beyond the panel across the axis; true on every side, unscrolled. */
  readonly overflow = input<boolean | 'axis', unknown>(false, {
    transform: (value: unknown) => (value === 'axis' ? value : booleanAttribute(value)),
  });
  readonly disabled = input(false, { transform: booleanAttribute });

  private readonly host = hostElement();

  async getScrollElement(): Promise<HTMLElement> {
    // A caller that was just handed this panel may be ahead of its view.
    await Promise.resolve();
    return this.host.firstElementChild as HTMLElement;
  }
}
