import { Directive, ElementRef, inject } from '@angular/core';
import { NamedLinkBase } from './named-link-base';

/**
 * The elements that take focus and Enter by themselves. A tab index would give them two tab stops.
 */
const OWN_KEYBOARD =
  'button, ion-button, ion-fab-button, ion-item[button], ion-card[button], ion-segment-button';

/** Makes any element other than an anchor open a route in a named outlet. */
@Directive({
  selector: ':not(a):not(area)[namedRouterLink]',
  providers: [{ provide: NamedLinkBase, useExisting: NamedRouterLink }],
  host: { '(click)': 'onClick($event)', '(keydown.enter)': 'onEnter($event)' },
})
export class NamedRouterLink extends NamedLinkBase {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly needsKeyboard = !this.element.matches(OWN_KEYBOARD);

  constructor() {
    super();
    if (this.needsKeyboard && !this.element.hasAttribute('tabindex')) this.element.tabIndex = 0;
  }

  protected onClick(event: Event): void {
    if (!this.namedRouterLinkDisabled()) this.follow(event);
  }

  protected onEnter(event: Event): void {
    if (this.needsKeyboard && event.composedPath()[0] === this.element) this.element.click();
  }
}
