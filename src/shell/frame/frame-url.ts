import { type Router, UrlTree } from '@angular/router';
import type { RouteCommands } from '#navigation';
import { inAppUrl } from '#core';

export type BackTarget = UrlTree | RouteCommands | string | null | undefined;

/** Whether a URL has at most one path segment, whatever its outlets and its query hold. */
export function isTopLevelUrl(url: string): boolean {
  return /^\/?[^/(]*(\([^)]+\))?(\?.*)?$/.test(url);
}

/** A back button's target as a text; nothing when it is blank or leads out of the application. */
export function backUrlOf(router: Router, target: BackTarget): string | undefined {
  const tree = Array.isArray(target) ? router.createUrlTree(target) : target;
  return inAppUrl(tree instanceof UrlTree ? router.serializeUrl(tree) : tree);
}
