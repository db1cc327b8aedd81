/*
 * Three route lists, each with a single empty path whose component is imported only when the route
 * is visited.
 */
import type { Routes } from '@angular/router';

export const AboutPageModule: Routes = [
  { path: '', loadComponent: () => import('./about-page').then((m) => m.AboutPage) },
];

export const AboutTermsPageModule: Routes = [
  { path: '', loadComponent: () => import('./about-terms-page').then((m) => m.AboutTermsPage) },
];

export const AboutPrivacyPageModule: Routes = [
  { path: '', loadComponent: () => import('./about-privacy-page').then((m) => m.AboutPrivacyPage) },
];
