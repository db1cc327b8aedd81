import {
  provideRouter,
  Router,
  RouteReuseStrategy,
  type Routes,
  withPreloading,
} from '@angular/router';
import { AppRouteReuseStrategy } from './app-route-reuse-strategy';
import { AppRouter } from './app-router';
import { DelayedPreloadingStrategy } from './delayed-preloading-strategy';

export const AppRoutingModule = {
  forRoot: (routes: Routes) => [
    provideRouter(routes, withPreloading(DelayedPreloadingStrategy)),
    { provide: Router, useClass: AppRouter },
    { provide: RouteReuseStrategy, useClass: AppRouteReuseStrategy },
  ],
};
