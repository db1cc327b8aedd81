/*
 * Sets up a router for tests with a fixed set of routes and waits for the first navigation, so the
 * caller gets it already at the URL.
 */
import { provideLocationMocks } from '@angular/common/testing';
import { Component, type Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';

@Component({ template: '' })
class AnyPage {}

/** A router at the given URL that finds a page for any path, in every outlet. */
export async function routerAt(url: string, providers: Provider[] = []): Promise<Router> {
  const anyPath = [{ path: '**', component: AnyPage }];
  const routes = [
    { path: 'cards', outlet: 'detail', children: anyPath },
    { path: 'tools', outlet: 'tools', children: anyPath },
    { path: '', component: AnyPage, pathMatch: 'full' as const },
    { path: 'cards', children: anyPath },
    { path: 'decks', children: anyPath },
  ];
  // Has to come before the first inject, which fixes the test module. The caller's providers stand
  // last and so override the ones before them.
  TestBed.configureTestingModule({
    providers: [provideRouter(routes), provideLocationMocks(), providers],
  });
  const router = TestBed.inject(Router);
  await router.navigateByUrl(url);
  return router;
}
