import { convertToParamMap } from '@angular/router';
import { of } from 'rxjs';
import { SegmentManagerService } from './segment-manager-service';

it('SegmentManagerService only ever moves to an allowed segment', () => {
  const segments = new SegmentManagerService();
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
