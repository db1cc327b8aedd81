/*
 * Routes to the deck overview, the editor and the visual view, with the deck resolved before
 * either of the latter two opens.
 */
import { inject } from '@angular/core';
import type { ResolveData, ResolveFn, Routes } from '@angular/router';
import { DeckResolver } from '#decks/core';

/**
 * The router calls resolvers in an injection context, which is what allows `inject` here.
 */
const deck: ResolveFn<unknown> = (route) => inject(DeckResolver).resolve(route);
const resolve: ResolveData = { deck };
const editor = () => import('#decks/editor').then((m) => m.DecklistViewPageModule);

/** The pages below "decks" in the main outlet. */
export const DecksRoutesPrimaryModule: Routes = [
  {
    path: ':name/:id/visual',
    resolve,
    loadChildren: () => import('#decks/analysis').then((m) => m.DecklistViewVisualModule),
    data: { preload: true },
  },
  {
    path: '',
    pathMatch: 'full',
    data: { preload: true },
    // Needs the full path match, since an empty path would otherwise match the start of any URL.
    loadChildren: () =>
      import('./overview/decks-overview-page').then((m) => m.DecksOverviewPageModule),
  },
  { path: ':name', resolve, loadChildren: editor },
  { path: ':name/:id', resolve, loadChildren: editor, data: { preload: true } },
];
