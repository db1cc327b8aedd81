import { Injectable } from '@angular/core';
import { type NavigationBehaviorOptions, Router, type UrlTree } from '@angular/router';
import { outletUrlOf, withoutOutlets } from '#navigation';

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
    const options = { ...extras };
    if (!AppRouter._historyEnabled) options.replaceUrl ??= true;
    // A navigation behind a modal must not put it into the address bar: no reload could show it.
    const tree = typeof url === 'string' ? this.parseUrl(url) : url;
    if (outletUrlOf(tree, 'modal')) options.browserUrl ??= withoutOutlets(tree, 'modal');
    return super.navigateByUrl(url, options);
  }
}
