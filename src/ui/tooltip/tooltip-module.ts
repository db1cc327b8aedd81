import { TooltipDirective } from './tooltip-directive';

/** The popover is not in the list: it is loaded when the first tooltip shows. */
export const TooltipModule = [TooltipDirective] as const;
