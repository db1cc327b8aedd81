/*
 * Makes the list of providers that sets up routing. Code that injects `Router`, `UrlSerializer` or
 * `RouteReuseStrategy` gets the application's own class, so navigation and the text of URLs follow
 * its rules.
 */
import {
  provideRouter,
  Router,
  RouteReuseStrategy,
  type Routes,
  UrlSerializer,
  withPreloading,
} from '@angular/router';
import { AppRouteReuseStrategy } from './app-route-reuse-strategy';
import { AppRouter } from './app-router';
import { AppUrlSerializer } from './app-url-serializer';
import { DelayedPreloadingStrategy } from './delayed-preloading-strategy';

export const AppRoutingModule = {
  forRoot: (routes: Routes) => [
    provideRouter(routes, withPreloading(DelayedPreloadingStrategy)),
    { provide: Router, useClass: AppRouter },
    { provide: UrlSerializer, useValue: new AppUrlSerializer() },
    { provide: RouteReuseStrategy, useClass: AppRouteReuseStrategy },
  ],
};
