import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, type Observable } from 'rxjs';
import { SegmentManagerService } from '#ui';

/** Keeps a page's segment and its stored copy in step. Needs an injection context. */
export function rememberSegment(
  segments: SegmentManagerService,
  stored$: Observable<string>,
  store: (segment: string) => void,
): void {
  // The stored state may be restored only after the page has opened.
  stored$.pipe(takeUntilDestroyed()).subscribe((segment) => segments.set(segment));
  segments.current$.pipe(filter(Boolean), takeUntilDestroyed()).subscribe(store);
}
