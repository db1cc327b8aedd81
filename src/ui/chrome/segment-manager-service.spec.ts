import { TestBed } from '@angular/core/testing';
import { convertToParamMap, provideRouter, Router } from '@angular/router';
import { NEVER, of, startWith } from 'rxjs';
import { SegmentManagerService } from './segment-manager-service';

describe('SegmentManagerService', () => {
  let segments: SegmentManagerService;
  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideRouter([])] });
    segments = TestBed.inject(SegmentManagerService);
  });

  it('only ever moves to an allowed segment', () => {
    const seen: unknown[] = [];
    segments.current$.subscribe((segment) => seen.push(segment));

    segments.default('stats');
    segments.allow(['', 'deck', 'stats']);
    const params = [{ segment: ' Stats ' }, { segment: 'other' }, {}].map(convertToParamMap);
    segments.manage(of(...params)).subscribe();
    expect(segments.set('stats')).toBe(true);
    segments.allow(['notes', 'stats']);
    segments.allow([]);
    segments.allow('tokens');
    expect(seen).toEqual([null, 'deck', 'stats', 'tokens']);
  });

  it('returns to the segment of a link that leads to the present URL', async () => {
    const router = TestBed.inject(Router);
    segments.allow(['settings', 'history']);
    const params = convertToParamMap({ segment: 'history' });
    const seen: unknown[] = [];
    const following = segments.manage(NEVER.pipe(startWith(params))).subscribe((map) => {
      seen.push(map);
    });
    await router.navigateByUrl('/?segment=history');
    segments.set('settings');
    await router.navigateByUrl('/?segment=history');
    expect([segments.getCurrent(), seen]).toEqual(['history', [params]]);

    following.unsubscribe();
    segments.set('settings');
    await router.navigateByUrl('/?segment=history');
    expect(segments.getCurrent()).toBe('settings');
  });
});
