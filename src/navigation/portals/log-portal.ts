import { untracked } from '@angular/core';
import { debugLog } from '#util';

export const PORTAL_DEBUG = false;

/** Logs what happens to a portal's content or outlet, if `PORTAL_DEBUG` is on. */
export function logPortal(action: string, end: { slot(): unknown; label?(): unknown }): void {
  if (!PORTAL_DEBUG) return;
  untracked(() => debugLog(PORTAL_DEBUG, 'PORTAL:')(action, end.slot(), end.label?.(), end));
}
