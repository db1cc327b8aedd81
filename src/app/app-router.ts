import { Injectable } from '@angular/core';
import { type NavigationBehaviorOptions, Router, type UrlTree } from '@angular/router';

/**
 * A router that can do without browser history. In an installed web app on iOS the system's own
 * swipe back would otherwise run on top of ours.
 */
@Injectable()
export class AppRouter extends Router {
  private static _historyEnabled = true;

  static enableHistory(enabled = true): void {
    AppRouter._historyEnabled = enabled;
  }

  // `navigate` ends here as well.
  override navigateByUrl(url: string | UrlTree, extras?: NavigationBehaviorOptions) {
    if (AppRouter._historyEnabled) return super.navigateByUrl(url, extras);
    return super.navigateByUrl(url, { ...extras, replaceUrl: extras?.replaceUrl ?? true });
  }
}
