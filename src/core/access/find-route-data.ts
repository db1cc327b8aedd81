import type { Data } from '@angular/router';

/** A route's snapshot or its configuration. */
export interface RouteWithData {
  readonly data?: Data;
  readonly parent?: RouteWithData | null;
}

/** The data under a key on the route or, when that is false-ish, on its nearest ancestor. */
export function findRouteData<T>(key: string, route: RouteWithData | null | undefined): T | null {
  if (!route) return null;
  return (route.data?.[key] as T | undefined) || findRouteData(key, route.parent);
}
