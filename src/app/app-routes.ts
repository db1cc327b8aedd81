/*
 * Builds the top-level route table of the application. The pages go into the main outlet under one
 * empty path whose guards cover them all, while each entry for a named outlet gets its guards from
 * `inOutlet`, according to the outlet. Both take their beta guard and its role data from
 * `betaAccess`, which adds nothing when no beta access is required. All of this happens once, when
 * the module is evaluated, so the flag has no effect on the table after that.
 */
import { inject } from '@angular/core';
import type { Route, Routes } from '@angular/router';
import { CardsRoutesDetailModule, CardsRoutesPrimaryModule } from '#cards/pages';
import { ACCESS_ACTIONS, AccessGuard, AuthGuard, BETA_ACCESS_REQUIRED } from '#core';
import { HomePageModule } from '#home';
import { DefaultLandingPageGuard } from './default-landing-page-guard';
import { DesktopOnlyGuard } from './desktop-only-guard';
import { LazyLoaderRoutesModule } from './startup/lazy-loader-routes-module';
import { StorageReadyGuard } from './storage-ready-guard';
import { ToolsRoutesDetailModule } from './tools-routes-detail';

/** The pages of the main outlet. */
const PAGES: Routes = [
  ...HomePageModule,
  { path: 'cards', children: CardsRoutesPrimaryModule },
  {
    path: 'metagame',
    loadChildren: () => import('#metagame/pages').then((m) => m.MetagameRoutesPrimaryModule),
    data: { preload: 2000 },
  },
  {
    path: 'decks',
    loadChildren: () => import('#decks/pages').then((m) => m.DecksRoutesPrimaryModule),
    data: { preload: 1000 },
  },
  {
    path: 'collection',
    loadChildren: () => import('#collection/pages').then((m) => m.CollectionRoutesPrimaryModule),
    data: { preload: 1200 },
  },
  {
    path: 'news',
    loadChildren: () => import('#news/pages').then((m) => m.ContentRoutesPrimaryModule),
    data: { preload: 2100 },
  },
  {
    path: 'simulate',
    loadChildren: () => import('#simulator/pages').then((m) => m.SimulationRoutesPrimaryModule),
  },
  {
    path: 'tourneys',
    loadChildren: () => import('#tournaments/pages').then((m) => m.TournamentRoutesPrimaryModule),
  },
  {
    path: 'desktop/arena-overlay',
    canMatch: [() => inject(DesktopOnlyGuard).canLoad()],
    // When `canMatch` refuses, the router treats the route as not there and tries the next one, so
    // this bundle isn't fetched for the sake of a URL that can't be shown.
    loadChildren: () => import('#desktop/pages').then((m) => m.ArenaOverlayPageModule),
  },
  {
    path: 'desktop/arena-overlay-card',
    canMatch: [() => inject(DesktopOnlyGuard).canLoad()],
    loadChildren: () => import('#desktop/pages').then((m) => m.ArenaOverlayCardPageModule),
  },
  { path: 'about', loadChildren: () => import('#settings').then((m) => m.AboutPageModule) },
  { path: 'terms', loadChildren: () => import('#settings').then((m) => m.AboutTermsPageModule) },
  {
    path: 'privacy',
    // The same bundle as for `about` and `terms`; a repeated `import()` of one module gives back
    // the instance already loaded.
    loadChildren: () => import('#settings').then((m) => m.AboutPrivacyPageModule),
  },
  {
    path: 'account',
    canActivateChild: [AuthGuard],
    loadChildren: () => import('#account').then((m) => m.AccountRoutesPrimaryModule),
  },
  {
    path: 'login',
    canActivate: [AccessGuard],
    data: { accessGuard: { allowedRoles: ['anonymous'], failureRoute: ['/'], silent: true } },
    // Only anonymous visitors get here; a user who is signed in already goes to `/`, without a
    // message.
    loadChildren: () => import('#account').then((m) => m.LoginPageModule),
  },
  {
    path: 'signup',
    // Needs no guard at this level, because the signup table puts AccessGuard on each of its own
    // steps.
    loadChildren: () => import('#account').then((m) => m.SignupRoutesPrimaryModule),
  },
];

/** The tables of the named outlets, each made by `inOutlet`. */
const OUTLETS: Routes = [
  // One line for each area.
  inOutlet('detail', {
    path: 'cards',
    // No download here: the table is imported at the top, along with the one for the main outlet.
    // The function only hands it over when the router asks for it.
    loadChildren: () => CardsRoutesDetailModule,
    data: { preload: 1000 },
  }),
  inOutlet('detail', {
    path: 'metagame',
    loadChildren: () => import('#metagame/pages').then((m) => m.MetagameRoutesDetailModule),
    data: { preload: 5000 },
  }),
  inOutlet('detail', {
    path: 'decks',
    loadChildren: () => import('#decks/pages').then((m) => m.DecksRoutesDetailModule),
    data: { preload: 5000 },
  }),
  inOutlet('tools', { path: 'tools', children: ToolsRoutesDetailModule }),
  inOutlet('detail', {
    path: 'collection',
    loadChildren: () => import('#collection/pages').then((m) => m.CollectionRoutesDetailModule),
    data: { preload: 6000 },
  }),
  inOutlet('detail', {
    path: 'news',
    loadChildren: () => import('#news/pages').then((m) => m.ContentRoutesDetailModule),
    data: { preload: 8000 },
  }),
  inOutlet('detail', {
    path: 'simulate',
    loadChildren: () => import('#simulator/pages').then((m) => m.SimulationRoutesDetailModule),
    data: { preload: 8000 },
  }),
  inOutlet('detail', {
    path: 'tourneys',
    loadChildren: () => import('#tournaments/pages').then((m) => m.TournamentRoutesDetailModule),
  }),
  inOutlet('detail', {
    path: 'preferences',
    loadChildren: () => import('#settings').then((m) => m.PreferencesRoutesDetailModule),
  }),
  inOutlet('modal', {
    path: 'modal',
    loadChildren: () => import('#account').then((m) => m.ModalRoutesDetailModule),
  }),
  inOutlet('loader', { path: 'loader', children: LazyLoaderRoutesModule }),
];

/**
 * The router takes the first route that matches. The empty path of the main outlet matches the
 * start of any URL, so the two special routes stand before it.
 */
export const APP_ROUTES: Routes = [
  // Outside the guards of the main outlet, since it is where they send those whom they refuse.
  { path: 'beta', loadChildren: () => import('#account').then((m) => m.SplashPageModule) },
  {
    path: 'live/simulation',
    loadChildren: () => import('#simulator/pages').then((m) => m.SimulationRoutesRealtimeModule),
  },
  inMainOutlet(PAGES),
  ...OUTLETS,
];

/**
 * An empty path adds nothing to the URL, so `decks` stays `/decks`. The route has no component
 * either, so its pages inherit its data, and a page that sets the same key wins with its own
 * value.
 */
export function inMainOutlet(children: Routes): Route {
  const beta = betaAccess();
  return {
    path: '',
    canActivateChild: [StorageReadyGuard, ...beta.guards, DefaultLandingPageGuard],
    data: beta.data,
    children,
  };
}

/** Puts a route table into a named outlet, behind the guards of that outlet. */
export function inOutlet(outlet: 'detail' | 'tools' | 'modal' | 'loader', route: Route): Route {
  // The loader outlet gets no guard from here, so its routes don't wait for storage or for a beta
  // role.
  if (outlet === 'loader') return { ...route, outlet };
  // Modals wait for storage but skip the beta check, so they can open for people who have not been
  // admitted.
  if (outlet === 'modal') return { ...route, outlet, canActivateChild: [StorageReadyGuard] };
  const beta = betaAccess();
  // The route's own data comes last. With the beta on, `cards` ends up with both `accessGuard` and
  // `preload: 1000`, but a route with its own `accessGuard` would replace the whole object, roles
  // and failure route included. A `canActivateChild` of the route itself would be lost, since this
  // one is set after the spread.
  return { ...route, outlet, canActivateChild: beta.guards, data: { ...beta.data, ...route.data } };
}

/**
 * Runs while the constants above are still being built, which works because function declarations
 * are hoisted. As a `const` arrow function it would throw at that point, and so would the two
 * helpers that call it.
 */
function betaAccess() {
  if (!BETA_ACCESS_REQUIRED) return { guards: [], data: {} };
  const allowedRoles = ACCESS_ACTIONS.general.ACCESS_BETA.rolesAllowed;
  // A refusal leads to `beta`, which lies outside this guard; behind it, the redirect would be
  // refused again.
  return { guards: [AccessGuard], data: { accessGuard: { allowedRoles, failureRoute: ['beta'] } } };
}
