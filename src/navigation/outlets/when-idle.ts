import { untracked } from '@angular/core';
import {
  NavigationCancel,
  NavigationEnd,
  NavigationError,
  NavigationSkipped,
  type Router,
} from '@angular/router';
import { filter, firstValueFrom } from 'rxjs';

const ENDINGS = [NavigationEnd, NavigationCancel, NavigationError, NavigationSkipped];

/** Resolves once no navigation is running. One that began earlier would cancel the running one. */
export async function whenIdle(router: Router): Promise<void> {
  const ended$ = router.events.pipe(filter((e) => ENDINGS.some((ending) => e instanceof ending)));
  while (untracked(router.currentNavigation)) {
    await firstValueFrom(ended$);
    // The router forgets a navigation only after it has announced its end.
    await new Promise((resolve) => setTimeout(resolve));
  }
}
