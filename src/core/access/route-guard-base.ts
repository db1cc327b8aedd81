/*
 * Runs the same check for activating a route, activating its children and loading it. Each entry
 * point hands a URL and a route to `_canActivate`, which finds the options, asks the subclass and,
 * on a refusal, lets it react before the router gets the answer.
 */
import { ActivatedRouteSnapshot, type Route, type RouterStateSnapshot } from '@angular/router';
import { findRouteData } from './find-route-data';

/** Lets the steps of one check pass things on to each other. */
export type GuardContext = Record<string, unknown>;

/** A guard that reads its options from the data of its route, or of the nearest one above. */
export abstract class RouteGuardBase<Options extends object = object> {
  abstract getOptionsKey(context: GuardContext): string;

  abstract canActivateOrLoad(
    url: string,
    options: Partial<Options>,
    context: GuardContext,
    snapshot: ActivatedRouteSnapshot | null,
  ): boolean | Promise<boolean>;

  abstract onAccessDenied(url: string, options: Partial<Options>, context: GuardContext): unknown;

  canActivate(route: ActivatedRouteSnapshot, state: RouterStateSnapshot): Promise<boolean> {
    return this._canActivate(state.url, route);
  }

  canActivateChild(route: ActivatedRouteSnapshot, state: RouterStateSnapshot): Promise<boolean> {
    return this._canActivate(state.url, route);
  }

  canLoad(route: Route): Promise<boolean> {
    // There is no router state to take a URL from here, so the route's own path serves: `decks`
    // gives `/decks`.
    return this._canActivate(`/${route.path ?? ''}`, route);
  }

  protected async _canActivate(
    url: string,
    route: ActivatedRouteSnapshot | Route,
  ): Promise<boolean> {
    // Made anew for each check, so that overlapping navigations cannot mix their notes.
    const context: GuardContext = {};
    const options = findRouteData<Partial<Options>>(this.getOptionsKey(context), route) ?? {};
    const snapshot = route instanceof ActivatedRouteSnapshot ? route : null;
    const allowed = await this.canActivateOrLoad(url, options, context, snapshot);
    if (!allowed) await this.onAccessDenied(url, options, context);
    return allowed;
  }
}
