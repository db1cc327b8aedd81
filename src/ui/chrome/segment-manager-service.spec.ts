/*
 * Checks which segment is current after allowed lists, route parameters and repeated openings have
 * had their say. The first test records each emission of `current$`, so that an unwanted change
 * shows as well as a wrong end. The second uses a real router with two named outlets, because the
 * service reacts to pages being opened.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { convertToParamMap, provideRouter, Router } from '@angular/router';
import { NEVER, of, startWith } from 'rxjs';
import { NamedOutletService } from '#navigation';
import { SegmentManagerService } from './segment-manager-service';

@Component({ template: '' })
class Page {}

describe('SegmentManagerService', () => {
  let segments: SegmentManagerService;
  beforeEach(() => {
    const routes = ['detail', 'loader'].map((outlet) => ({
      path: 'tools/:segment',
      outlet,
      component: Page,
    }));
    TestBed.configureTestingModule({ providers: [provideRouter(routes)] });
    segments = TestBed.inject(SegmentManagerService);
  });

  it('only ever moves to an allowed segment', () => {
    const seen: unknown[] = [];
    segments.current$.subscribe((segment) => seen.push(segment));

    // Ignored, since nothing is allowed yet; "deck", the first segment allowed below, becomes the
    // default.
    segments.default('stats');
    segments.allow(['', 'deck', 'stats']);
    // The first is trimmed and lowercased to "stats"; the other two name nothing allowed and
    // change nothing.
    const params = [{ segment: ' Stats ' }, { segment: 'other' }, {}].map(convertToParamMap);
    segments.manage(of(...params)).subscribe();
    expect(segments.set('stats')).toBe(true);
    segments.allow(['notes', 'stats']);
    // Without a default to go to, "stats" stays current until "tokens" replaces it.
    segments.allow([]);
    segments.allow('tokens');
    expect(seen).toEqual([null, 'deck', 'stats', 'tokens']);
  });

  it('returns to the segment of a page that is opened again', async () => {
    const router = TestBed.inject(Router);
    const outlets = TestBed.inject(NamedOutletService);
    const open = () => outlets.navigate(['tools', 'history']);
    segments.allow(['settings', 'history']);
    const params = convertToParamMap({ segment: 'history' });
    const seen: unknown[] = [];
    // Emits once and stays open, so `seen` must keep one entry however often the page is opened.
    const following = segments.manage(NEVER.pipe(startWith(params))).subscribe((map) => {
      seen.push(map);
    });
    await open();
    const hidden = { outlet: 'loader', skipLocationChange: true } as const;
    // The router skips a navigation to the present URL, but not while a hidden page is open.
    for (const prepare of [() => undefined, () => outlets.navigate(['tools', 'init'], hidden)]) {
      await prepare();
      segments.set('settings');
      await open();
      expect([segments.getCurrent(), seen]).toEqual(['history', [params]]);
    }

    // Neither a navigation in the other outlet nor one to the present URL counts as opening the
    // detail page.
    segments.set('settings');
    await outlets.navigate([], hidden);
    await router.navigateByUrl(router.url);
    expect(segments.getCurrent()).toBe('settings');
    following.unsubscribe();
    await open();
    expect(segments.getCurrent()).toBe('settings');
  });
});
