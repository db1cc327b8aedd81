import { untracked } from '@angular/core';
import type { Router } from '@angular/router';
import { delay, take } from 'rxjs';

/**
 * Takes `q` out of the URL once the user has typed another term. Back and a reload would put it
 * over that term, and a second link with the same `q` would do nothing.
 */
export function dropLinkTerm(router: Router, term = linkTermOf(router)): void {
  // A navigation may have brought the term of a new link.
  if (term === undefined || linkTermOf(router) !== term) return;
  if (untracked(router.currentNavigation)) {
    // Ours would cancel it, so we look again after each of its steps.
    router.events.pipe(take(1), delay(0)).subscribe(() => dropLinkTerm(router, term));
    return;
  }
  const url = router.parseUrl(router.url);
  delete url.queryParams['q'];
  void router.navigateByUrl(url, { replaceUrl: true });
}

function linkTermOf(router: Router): unknown {
  return router.parseUrl(router.url).queryParams['q'];
}
