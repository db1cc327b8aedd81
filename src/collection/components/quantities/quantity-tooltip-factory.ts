import { inject, Injector, Service } from '@angular/core';
import {
  createTooltip,
  type TooltipDirective,
  TooltipManagerService,
  type TooltipOptions,
} from '#ui';
import type { Nil } from '#util';

/** Makes the tooltip of a quantity badge when it is first needed, outside any template. */
@Service()
export class QuantityTooltipFactory {
  private readonly injector = inject(Injector);
  private readonly manager = inject(TooltipManagerService);

  async create(element: HTMLElement, options: Partial<TooltipOptions>): Promise<TooltipDirective> {
    return createTooltip(this.injector, element, options);
  }

  destroy(tooltip: TooltipDirective | Nil): void {
    tooltip?.ngOnDestroy();
  }

  hideOthers(tooltip: TooltipDirective): void {
    this.manager.hideOthers(tooltip);
  }
}
