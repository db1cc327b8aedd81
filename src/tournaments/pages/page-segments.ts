import { inject } from '@angular/core';
import { signalOf } from '#platform';
import { SegmentManagerService } from '#ui';

/** The segments of a page, of which the first is the default. Needs an injection context. */
export class PageSegments {
  private readonly manager = inject(SegmentManagerService);
  readonly current = signalOf(this.manager.current$);

  constructor(readonly values: readonly string[]) {
    this.manager.allow(values);
  }

  set(segment: string): void {
    this.manager.set(segment);
  }
}
