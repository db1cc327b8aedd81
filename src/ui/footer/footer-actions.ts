import { InjectionToken } from '@angular/core';

/** What the footer asks of services that stand above the UI kit. */
export interface FooterActions {
  /** Opens a new message in the support chat; absent where there is none. */
  showNewMessage?(): unknown;
  showVersionAlert(extraEntries?: Record<string, string>): unknown;
}

export const FOOTER_ACTIONS = new InjectionToken<FooterActions>('FOOTER_ACTIONS');
