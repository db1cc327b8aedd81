/*
 * Keeps the list of open tooltips and asks its entries to remove themselves; the hide methods
 * leave the list as it is, and only `removeTooltip` takes an entry off.
 */
import { Service } from '@angular/core';
import type { TooltipDirective } from './tooltip-directive';

/** Knows the tooltips on screen, so that a new one can put the others away. */
@Service()
export class TooltipManagerService {
  allowMultiple = true;
  activeTooltips: readonly TooltipDirective[] = [];

  addTooltip(tooltip: TooltipDirective): void {
    if (tooltip.tooltipHideOthers || !this.allowMultiple) this.hideAll();
    this.activeTooltips = [...this.activeTooltips, tooltip];
  }

  removeTooltip(tooltip: TooltipDirective): void {
    // A new array, so an entry dropped during a hide loop does not shift the ones still to visit.
    this.activeTooltips = this.activeTooltips.filter((other) => other !== tooltip);
  }

  hideAll(): void {
    for (const tooltip of this.activeTooltips) tooltip.removeTooltip();
  }

  hideOthers(kept: TooltipDirective): void {
    for (const tooltip of this.activeTooltips) if (tooltip !== kept) tooltip.removeTooltip();
  }
}
