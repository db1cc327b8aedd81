/*
 * Builds the popover for one showing of a tooltip and connects their lifetimes. The tooltip's
 * options are copied into the popover's inputs once, at opening. After that the popover's events
 * and the router's navigations call back into the tooltip, which alone decides when to remove
 * itself and destroy the popover. What is set up here on the host and the router is undone when
 * the popover is destroyed.
 */
import { ElementRef, type Injector } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import { filter, map } from 'rxjs';
import { DynamicComponentService } from '#platform';
import { isElementOrAncestorFixed } from '../geometry';
import { contextStream } from '../popover/context-stream';
import { PopoverComponent } from '../popover/popover-component';
import type { TooltipDirective } from './tooltip-directive';

/** How long an interactive tooltip stays while the pointer is on it: as good as for ever. */
const HELD_MS = 9_999_999;

/**
 * Shared by all tooltips, so that no two popovers get the same id for aria-describedby.
 */
let lastId = 0;

function popoverInputs(tooltip: TooltipDirective, host: HTMLElement) {
  const target = tooltip.tooltipTargetElement ?? host;
  // A context of { name: 'x' } becomes { name: 'x', context: { name: 'x' }, tooltip }. The last
  // two win over fields of the same name.
  const templateContext = (given: unknown) =>
    contextStream(given).pipe(map((context) => ({ ...(context as object), context, tooltip })));
  return {
    id: String(++lastId),
    position: tooltip.tooltipPosition,
    targetElement: target instanceof ElementRef ? target.nativeElement : target,
    elementOrAncestorFixed: isElementOrAncestorFixed(host),
    title: tooltip.tooltipTitle,
    text: tooltip.tooltip,
    customTitle: tooltip.tooltipTitleTemplate,
    customTitleHtml: tooltip.tooltipTitleHtml,
    customTitleContext: templateContext(tooltip.tooltipTitleTemplateContext),
    customContent: tooltip.tooltipTemplate,
    customHtml: tooltip.tooltipHtml,
    customContentContext: templateContext(tooltip.tooltipTemplateContext),
    customSize: tooltip.tooltipAutosize,
    showPadding: tooltip.tooltipPadding,
    showCloseButton: tooltip.tooltipInteractive && tooltip.tooltipCanDismiss,
    canDismiss: tooltip.tooltipCanDismiss,
    dismissOnBlur: true,
    clickOutsideBubble: tooltip.tooltipClickOutside,
    themeArrowColor: tooltip.tooltipColor,
    themeBorderColor: tooltip.tooltipColor,
  } satisfies Partial<Record<keyof PopoverComponent, unknown>>;
}

/** Creates the popover of a tooltip and ties the two together. Loaded when the first one shows. */
export function openBubble(tooltip: TooltipDirective, host: HTMLElement, injector: Injector) {
  const ref = injector.get(DynamicComponentService).createRootComponent(PopoverComponent);
  const popover = ref.instance;
  const inputs = popoverInputs(tooltip, host);
  for (const [name, value] of Object.entries(inputs)) ref.setInput(name, value);

  popover.popoverClosed.subscribe((event) =>
    event.detail.dismissed ? tooltip.dismiss(event) : tooltip.removeTooltip(),
  );
  if (tooltip.tooltipInteractive) {
    // Without an argument, resetTimer falls back to the tooltip's own duration, so leaving the
    // bubble starts the usual countdown.
    popover.popoverMouseEnter.subscribe(() => tooltip.resetTimer(HELD_MS));
    popover.popoverMouseLeave.subscribe(() => tooltip.resetTimer());
  }

  const router = injector.get(Router);
  // A tooltip shown by trigger() isn't active and so outlasts the navigation.
  const navigations = router.events
    .pipe(filter((event) => event instanceof NavigationStart && event.url !== router.url))
    .subscribe(() => tooltip.tooltipActive && !tooltip.tooltipNavHint && tooltip.removeTooltip());
  ref.onDestroy(() => navigations.unsubscribe());

  // A description the element already has is neither replaced nor removed later.
  if (!host.hasAttribute('aria-describedby')) {
    host.setAttribute('aria-describedby', `qv-popover-${inputs.id}`);
    ref.onDestroy(() => host.removeAttribute('aria-describedby'));
  }
  return ref;
}
