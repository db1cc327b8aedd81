import { Directive, inject, input } from '@angular/core';
import { NamedLinkBase } from './named-link-base';

/** Beside a `namedRouterLink`: gives the element a class while the link's target is open. */
@Directive({
  selector: '[namedRouterLink][namedRouterLinkActive]',
  host: { '[class]': 'link.isActive() ? namedRouterLinkActive() || "active" : ""' },
})
export class NamedRouterLinkActive {
  readonly namedRouterLinkActive = input('');

  protected readonly link = inject(NamedLinkBase, { self: true });
}
