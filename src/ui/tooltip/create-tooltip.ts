import { ElementRef, Injector, runInInjectionContext } from '@angular/core';
import { TooltipDirective } from './tooltip-directive';
import type { TooltipOptions } from './tooltip-options';

/**
 * A tooltip for an element that has none in its template. It does not listen to the element: the
 * caller hands it the events (`onMouseEnter`, `onPress`, …) and ends it with `ngOnDestroy`.
 */
export function createTooltip(
  parent: Injector,
  element: HTMLElement,
  options: Partial<TooltipOptions>,
): TooltipDirective {
  const providers = [{ provide: ElementRef, useValue: new ElementRef(element) }];
  const injector = Injector.create({ parent, providers });
  const tooltip = runInInjectionContext(injector, () => new TooltipDirective());
  Object.assign(tooltip, options).start();
  return tooltip;
}
