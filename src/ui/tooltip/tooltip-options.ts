import { Directive, type ElementRef, Input, type TemplateRef } from '@angular/core';
import type { BoxPosition } from '../geometry';

/** With "none" only code shows the tooltip. */
export type TooltipEvent = 'hover' | 'press' | 'click' | 'all' | 'none';

function unlessFalse(value: unknown): boolean {
  return value !== false;
}

/**
 * What a tooltip shows, and when. These are plain fields and not signals: every row of a list may
 * carry tooltips, they are read only when one opens, and code can set them without a template.
 */
@Directive()
export abstract class TooltipOptions {
  @Input() tooltip?: string | null;
  @Input() tooltipTitle?: string | null;
  /** Markup; it passes Angular's sanitiser. */
  @Input() tooltipHtml?: string | null;
  @Input() tooltipTitleHtml?: string | null;
  @Input() tooltipTemplate?: TemplateRef<unknown> | null;
  /** A value, a promise or a stream. The template gets its fields, `context` and `tooltip`. */
  @Input() tooltipTemplateContext?: unknown;
  @Input() tooltipTitleTemplate?: TemplateRef<unknown> | null;
  @Input() tooltipTitleTemplateContext?: unknown;

  @Input() tooltipTargetElement?: Element | ElementRef<Element> | null;
  @Input() tooltipPosition?: BoxPosition | null;
  @Input() tooltipColor = 'secondary';
  @Input() tooltipPadding = true;
  @Input() tooltipAutosize = true;

  @Input() tooltipEnabled = true;
  @Input() tooltipEvent?: TooltipEvent | null;
  @Input() tooltipMobileEvent: TooltipEvent = 'press';
  @Input() tooltipDesktopEvent: TooltipEvent = 'hover';
  /** An event handed to `onClick` or `onPress` goes on to the page. */
  @Input() tooltipEventPropagation = false;
  @Input() tooltipHoverDelay = 400;
  @Input() tooltipDuration = 3000;
  /** How long it stays when its time is restarted while the pointer is on the host. */
  @Input() tooltipDurationHover = 300;

  /** The pointer may move onto the tooltip, which then stays. */
  @Input({ transform: unlessFalse }) tooltipInteractive = false;
  /** Whether the tooltip stays open when a navigation starts. */
  @Input({ transform: unlessFalse }) tooltipNavHint = false;
  @Input() tooltipCanDismiss = true;
  /** The press outside that closes it goes on to the page. */
  @Input() tooltipClickOutside = false;
  @Input() tooltipHideOthers = true;
}
