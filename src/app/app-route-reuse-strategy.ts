import { type ActivatedRouteSnapshot, BaseRouteReuseStrategy } from '@angular/router';

/** Keeps a page while only the values of its parameters change, as from one deck to another. */
export class AppRouteReuseStrategy extends BaseRouteReuseStrategy {
  override shouldReuseRoute(
    future?: ActivatedRouteSnapshot | null,
    current?: ActivatedRouteSnapshot | null,
  ): boolean {
    if (!future || !current) return false;
    return (
      future.outlet === current.outlet &&
      future.routeConfig === current.routeConfig &&
      (!current.component || future.component === current.component) &&
      Object.keys(future.params).length === Object.keys(current.params).length
    );
  }
}
