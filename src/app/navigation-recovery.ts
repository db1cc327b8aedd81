import { Location } from '@angular/common';
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  type ActivatedRouteSnapshot,
  NavigationEnd,
  NavigationError,
  NavigationStart,
  Router,
} from '@angular/router';
import { debounceTime, filter, fromEvent } from 'rxjs';
import { MenuService } from '#shell/menu';
import { getQueryParam } from '#core';
import { PromptsService } from '#ui';

const QUIET_TIME = 1000;
const REST_TIME = 2000;

/** What the engines say when a file of the application is out of reach, or gone after an update. */
const LOAD_FAILURE = /failed to fetch|dynamically imported|importing a module|loading chunk/i;

/**
 * Leads home from a URL that failed or shows nothing, and says there which one it was. Where only
 * the page's code could not be loaded, the user stays and is told so.
 */
@Service()
export class NavigationRecovery {
  private readonly router = inject(Router);
  private readonly location = inject(Location);
  private readonly menus = inject(MenuService);
  private readonly prompts = inject(PromptsService);
  private readonly life = inject(DestroyRef);
  private isRecovering = false;
  /** The URL in the address bar when the browser began to leave the application. */
  private leftUrl?: string;

  start(): void {
    this.noteLeaving();
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationError || event instanceof NavigationEnd),
        filter((event) =>
          event instanceof NavigationError
            ? this.leftUrl === undefined && !this.isStartupWork()
            : hasBlankOutlet(this.router.routerState.snapshot.root),
        ),
        debounceTime(QUIET_TIME),
        takeUntilDestroyed(this.life),
      )
      .subscribe((event) => {
        const isLoadFailure =
          event instanceof NavigationError && LOAD_FAILURE.test(String(event.error));
        if (isLoadFailure && this.router.navigated) void this.report();
        else void this.recover(event.url);
      });
  }

  /**
   * A browser that leaves the application gives up what that still loads, and may stay for another
   * second until the next page answers. After a mere download the user goes on here.
   */
  private noteLeaving(): void {
    fromEvent(window, 'beforeunload')
      .pipe(takeUntilDestroyed(this.life))
      .subscribe(() => (this.leftUrl = this.location.path(true)));
    this.router.events.pipe(takeUntilDestroyed(this.life)).subscribe((event) => {
      if (event instanceof NavigationStart) this.leftUrl = undefined;
      // The router has just put back the URL of the page before, to which Back would lead.
      if (event instanceof NavigationError && this.leftUrl !== undefined) {
        this.location.replaceState(this.leftUrl);
      }
    });
  }

  /**
   * Whether the start-up work is being opened in its hidden outlet, which may fail offline. While it
   * is open, the user's own navigations name that outlet too.
   */
  private isStartupWork(): boolean {
    const target = this.router.currentNavigation()?.extractedUrl;
    const urls = [target, this.router.parseUrl(this.router.url)];
    const [willBeOpen, isOpen] = urls.map((url) => !!url?.root.children['loader']);
    return !!willBeOpen && !isOpen;
  }

  private async report(): Promise<void> {
    const message =
      'This page could not be loaded. Please check your connection, or reload the application.';
    // Offline, the code of the message may be missing too.
    await this.prompts.notifyMessage({ message, color: 'danger' }).catch(() => undefined);
  }

  private async recover(failedUrl: string): Promise<void> {
    // Home itself may be what fails, so from there a recovery would loop.
    const isHome = !this.router.parseUrl(this.router.url).root.hasChildren();
    if (this.isRecovering || isHome || getQueryParam('404')) return;
    this.isRecovering = true;

    void this.menus.close();
    try {
      // A whole URL leaves no outlet open. Encoded, the failed one's own query has no effect.
      await this.router.navigateByUrl(`/?404${failedUrl && `=${encodeURIComponent(failedUrl)}`}`);
    } finally {
      setTimeout(() => (this.isRecovering = false), REST_TIME);
    }
  }
}

/** Whether the URL ends before its page, as "edit-details" does without the id that follows. */
function hasBlankOutlet({ children, component }: ActivatedRouteSnapshot): boolean {
  return children.length ? children.some(hasBlankOutlet) : !component;
}
