import { DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationStart, Router } from '@angular/router';
import {
  BehaviorSubject,
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  startWith,
  switchMap,
  timer,
} from 'rxjs';
import {
  getOutletUrl,
  NamedOutletService,
  outletUrlOf,
  type RouteCommands,
  whenIdle,
} from '#navigation';
import { MediaService } from '#ui';
import { debugLog, shareDistinct } from '#util';
import { DetailSheet } from './detail-sheet';

export const MASTER_DETAIL_DEBUG = false;

/** What decides where a frame shows the detail page. */
export interface MasterDetailState {
  /** The frame belongs to the page on screen. */
  isEnabled: boolean;
  /** The window is wide enough for a side panel. */
  isDetailCapable: boolean;
  /** The frame holds the content of the detail outlet. */
  isDetailOutletAttached: boolean;
  isDetailOutletDisabled: boolean;
  isDetailModalForced: boolean;
}

export type DetailSlot = 'side' | 'modal';

/** The slot in which the detail page belongs; none while the frame has no detail page. */
export function detailSlotOf(state: MasterDetailState): DetailSlot | undefined {
  if (!state.isEnabled || !state.isDetailOutletAttached) return undefined;
  return state.isDetailCapable && !state.isDetailModalForced ? 'side' : 'modal';
}

export interface PlacementOptions {
  /** The portal slot of the frame's detail content. */
  slot: string;
  debouncePanel(): number;
  defaultDetailRoute(): RouteCommands | null | undefined;
}

/**
 * Puts the detail page into one frame's side panel or into its modal. It runs on streams, not on
 * the frame's change detection, which stops as soon as the frame's page begins to leave.
 */
export class DetailPlacement {
  private readonly log = debugLog(MASTER_DETAIL_DEBUG, 'MDC:');
  private readonly router = inject(Router);
  private readonly outlets = inject(NamedOutletService);
  private readonly media = inject(MediaService);

  private readonly state = new BehaviorSubject<MasterDetailState>({
    isEnabled: false,
    isDetailCapable: false,
    isDetailOutletAttached: false,
    isDetailOutletDisabled: false,
    isDetailModalForced: false,
  });

  readonly sheet: DetailSheet;
  readonly slot$ = new BehaviorSubject<DetailSlot>('side');
  readonly isPanelVisible$: Observable<boolean>;
  readonly isModalVisible$: Observable<boolean>;
  readonly isContentBackgrounded$: Observable<boolean>;
  readonly isNarrow$: Observable<boolean>;

  /** Another detail has taken the place of the page's default one. */
  private isDisplaced = false;
  /** The last navigation said nothing of the detail outlet, which merely came along. */
  private isDetailCarried = false;

  constructor(private readonly options: PlacementOptions) {
    this.sheet = new DetailSheet({
      slot: options.slot,
      wantsSheet: () => detailSlotOf(this.state.value) === 'modal' && this.outlets.isActive(),
      coversMenu: () => !this.state.value.isDetailCapable,
    });

    const isCapable$ = this.select('isDetailCapable');
    this.isPanelVisible$ = this.delayed(
      this.state.pipe(map((now) => detailSlotOf(now) === 'side' && !now.isDetailOutletDisabled)),
    );
    this.isModalVisible$ = this.delayed(this.sheet.visible$);
    this.isContentBackgrounded$ = combineLatest([this.isModalVisible$, isCapable$]).pipe(
      map(([isVisible, isCapable]) => isVisible && !isCapable),
      shareDistinct(),
    );
    const isWide$ = this.media.whenMedia('>=lg');
    this.isNarrow$ = combineLatest([isCapable$, isWide$, this.isPanelVisible$]).pipe(
      map(([isCapable, isWide, hasPanel]) => !isCapable || (!isWide && hasPanel)),
      shareDistinct(),
    );

    this.media
      .whenMedia('>=md')
      .pipe(takeUntilDestroyed())
      .subscribe((isDetailCapable) => this.update({ isDetailCapable }));

    // Waits for a resize to come to rest, and for a page in the outlet to make way for the next.
    combineLatest([this.state, this.outlets.updated$])
      .pipe(
        filter(([{ isEnabled }]) => isEnabled),
        debounceTime(this.media.getConfig().throttle + 10),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.place());

    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (event instanceof NavigationStart && this.state.value.isEnabled) this.onNavigation(event);
    });
    inject(DestroyRef).onDestroy(() => this.update({ isEnabled: false }));
  }

  select(flag: keyof MasterDetailState): Observable<boolean> {
    return this.state.pipe(
      map((state) => state[flag]),
      distinctUntilChanged(),
    );
  }

  update(change: Partial<MasterDetailState>): void {
    const isLeaving = this.state.value.isEnabled && change.isEnabled === false;
    this.state.next({ ...this.state.value, ...change });
    if (isLeaving) this.leave();
  }

  private place(): void {
    const slot = detailSlotOf(this.state.value);
    this.log(this.options.slot, 'places the detail in', slot, this.state.value);
    if (slot && slot !== this.slot$.value) this.slot$.next(slot);
    this.sheet.update();
  }

  /** Closes the detail sheet on navigation; left open, it would cover the new page. */
  private leave(): void {
    const isShowing = this.sheet.phase === 'opening' || this.sheet.phase === 'open';
    this.sheet.withdraw();
    if (!isShowing || !this.isDetailCarried) return;
    setTimeout(() => void this.dropCarriedDetail());
  }

  private async dropCarriedDetail(): Promise<void> {
    const carried = getOutletUrl(this.router, 'detail');
    // The new page, or another tap, may have begun a navigation that ours would cancel.
    await whenIdle(this.router);
    if (getOutletUrl(this.router, 'detail') !== carried) return;
    await this.outlets.navigate([], {
      replaceUrl: true,
      queryParamsHandling: 'preserve',
      preserveFragment: true,
    });
  }

  private onNavigation({ url, navigationTrigger }: NavigationStart): void {
    const target = this.router.parseUrl(url);
    const detail = outletUrlOf(target, 'detail');
    const staysOnPage = outletUrlOf(target) === getOutletUrl(this.router);
    this.isDetailCarried =
      !staysOnPage &&
      navigationTrigger === 'imperative' &&
      detail === getOutletUrl(this.router, 'detail');

    const route = this.options.defaultDetailRoute();
    if (!route) return;
    if (detail) {
      this.isDisplaced ||= this.outlets.isRouteActive(route);
    } else if (staysOnPage && this.isDisplaced) {
      this.isDisplaced = false;
      if (this.sheet.phase !== 'opening') void this.restore(route);
    }
  }

  private async restore(route: RouteCommands): Promise<void> {
    // While the default route itself is being closed it is still active, and so stays closed.
    if (this.outlets.isRouteActive(route)) return;
    await this.sheet.dismissed();
    if (this.state.value.isEnabled) await this.outlets.navigate(route);
  }

  /** Turns true after the frame's delay, and false at the next tick. */
  private delayed(flag$: Observable<boolean>): Observable<boolean> {
    return flag$.pipe(
      distinctUntilChanged(),
      switchMap((flag) => timer(flag ? this.options.debouncePanel() : 0).pipe(map(() => flag))),
      startWith(false),
      shareDistinct(),
    );
  }
}
