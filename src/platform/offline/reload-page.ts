/*
 * Injects page reloading as a function, so a provider can replace it.
 */
import { InjectionToken } from '@angular/core';

export const RELOAD_PAGE = new InjectionToken<() => void>('RELOAD_PAGE', {
  factory: () => () => location.reload(),
});
