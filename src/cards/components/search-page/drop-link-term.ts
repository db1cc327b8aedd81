import { untracked } from '@angular/core';
import type { Router } from '@angular/router';

/**
 * Takes `q` out of the URL once the user has typed another term. Back and a reload would put it
 * over that term, and a second link with the same `q` would do nothing.
 */
export function dropLinkTerm(router: Router): void {
  const url = router.parseUrl(router.url);
  // Ours would cancel a navigation that is under way.
  if (!('q' in url.queryParams) || untracked(router.currentNavigation)) return;
  delete url.queryParams['q'];
  void router.navigateByUrl(url, { replaceUrl: true });
}
