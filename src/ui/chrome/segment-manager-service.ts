import { inject, type OnDestroy, Service } from '@angular/core';
import type { ParamMap } from '@angular/router';
import { BehaviorSubject, filter, ignoreElements, merge, type Observable, tap } from 'rxjs';
import { NamedOutletService } from '#navigation';

type Segment = string | null | undefined;

/** The current tab of a page. An area or page that wants one of its own lists it in `providers`. */
@Service()
export class SegmentManagerService implements OnDestroy {
  private readonly outlets = inject(NamedOutletService);
  private readonly current = new BehaviorSubject<string | null>(null);
  private readonly values = new BehaviorSubject<readonly string[]>([]);
  private defaultValue: Segment;

  readonly current$ = this.current.asObservable();
  readonly values$ = this.values.asObservable();

  /** Sets the segments there are; the current one and the default stay if they are among them. */
  allow(segments: Segment | readonly Segment[]): void {
    const values = [segments].flat().filter((value): value is string => !!value);
    this.values.next(values);
    if (!this.isValid(this.defaultValue)) this.defaultValue = values[0];
    if (!this.isValid(this.getCurrent())) this.reset();
  }

  default(segment: Segment): void {
    if (this.isValid(segment)) this.defaultValue = segment;
  }

  /**
   * Follows a parameter of a detail page for as long as the returned stream is subscribed. Without
   * the parameter, the page opens on `fallback` or else on the segment that it was left on.
   */
  manage(
    params: Observable<ParamMap>,
    options?: { name?: string; fallback?: string },
  ): Observable<ParamMap> {
    let wanted: Segment;
    // Opening the page again changes no parameter, but the user may have left its segment.
    const repeated$ = this.outlets.opened$.pipe(
      filter((outlet) => outlet === NamedOutletService.DETAIL_OUTLET_NAME),
      tap(() => this.set(wanted)),
      ignoreElements(),
    );
    const followed$ = params.pipe(
      tap((map) => {
        const segment = map.get(options?.name ?? 'segment') ?? options?.fallback;
        this.set((wanted = segment?.trim().toLowerCase()));
      }),
    );
    return merge(followed$, repeated$);
  }

  /** Answers whether the segment is allowed. */
  set(segment: Segment): boolean {
    if (!this.isValid(segment)) return false;
    if (segment !== this.getCurrent()) this.current.next(segment ?? null);
    return true;
  }

  /** Handles the change event of Ionic's segment control. */
  update(event: { detail: { value?: string | number } }): boolean {
    return this.set(event.detail.value?.toString());
  }

  reset(): boolean {
    return this.set(this.defaultValue);
  }

  getCurrent(): string | null {
    return this.current.value;
  }

  getValues(): readonly string[] {
    return this.values.value;
  }

  isValid(segment: Segment): boolean {
    return !!segment && this.getValues().includes(segment);
  }

  ngOnDestroy(): void {
    this.current.complete();
    this.values.complete();
  }
}
