/*
 * Starts the application's root component with a route table of sample pages. The helpers for the
 * main, detail and tools outlets come from the application itself, so the samples are nested the
 * way its routes are.
 */
import { APP_BASE_HREF } from '@angular/common';
import { bootstrapApplication } from '@angular/platform-browser';
import type { Routes } from '@angular/router';
import { AppComponent } from '../../../src/app/app-component';
import { AppModule } from '../../../src/app/app-module';
import { inMainOutlet, inOutlet } from '../../../src/app/app-routes';
import { AppRoutingModule } from '../../../src/app/app-routing-module';

/**
 * Shared loaders: several routes name the same import, and the module, with its instance counter,
 * is loaded once.
 */
const list = () => import('./list-page');
const detail = () => import('./detail-page');

/**
 * The empty path needs pathMatch "full", since as a prefix it would match every URL and redirect
 * it. Under decks, ":id" takes any single segment, so "2", "modal" and "sets" all open the deck
 * page.
 */
const ROUTES: Routes = [
  inMainOutlet([
    { path: '', pathMatch: 'full', redirectTo: 'cards' },
    { path: 'cards', loadComponent: list, data: { title: 'Cards & Prices' } },
    { path: 'collection', loadComponent: list, data: { title: 'My Cards' } },
    { path: 'table', loadComponent: () => import('./table-page') },
    { path: 'grid', loadComponent: () => import('./grid-page') },
    {
      path: 'decks',
      children: [
        { path: '', loadComponent: list, data: { title: 'My Decks' } },
        { path: ':id', loadComponent: () => import('./deck-page') },
      ],
    },
  ]),
  inOutlet('detail', { path: 'cards', children: [{ path: ':id', loadComponent: detail }] }),
  inOutlet('tools', {
    path: 'tools',
    children: ['search', 'life'].map((path) => ({ path, loadComponent: detail })),
  }),
];

/** The real root component and providers, around sample pages. */
export function startShell(base: string): Promise<unknown> {
  // The base becomes the prefix of the router's URLs, for when the application is not served from
  // the root. The promise resolves once the application has started.
  return bootstrapApplication(AppComponent, {
    providers: [
      AppRoutingModule.forRoot(ROUTES),
      AppModule,
      { provide: APP_BASE_HREF, useValue: base },
    ],
  });
}
