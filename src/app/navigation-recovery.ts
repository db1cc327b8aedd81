import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  type ActivatedRouteSnapshot,
  NavigationEnd,
  NavigationError,
  Router,
} from '@angular/router';
import { debounceTime, filter } from 'rxjs';
import { MenuService } from '#shell/menu';
import { getQueryParam } from '#core';

const QUIET_TIME = 1000;
const REST_TIME = 2000;

/** Leads home from a URL that failed or shows nothing, and says there which one it was. */
@Service()
export class NavigationRecovery {
  private readonly router = inject(Router);
  private readonly menus = inject(MenuService);
  private readonly life = inject(DestroyRef);
  private isRecovering = false;

  start(): void {
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationError || event instanceof NavigationEnd),
        filter((event) =>
          event instanceof NavigationError
            ? !this.isStartupWork()
            : hasBlankOutlet(this.router.routerState.snapshot.root),
        ),
        debounceTime(QUIET_TIME),
        takeUntilDestroyed(this.life),
      )
      .subscribe(({ url }) => void this.recover(url));
  }

  /** The page of the hidden outlet, which can't be loaded offline. The user's own page stays. */
  private isStartupWork(): boolean {
    return !!this.router.currentNavigation()?.extractedUrl.root.children['loader'];
  }

  private async recover(failedUrl: string): Promise<void> {
    if (this.isRecovering) return;
    this.isRecovering = true;
    // Home itself may be what fails. The mark then stays, so that recoveries cannot loop.
    const isHome = !this.router.parseUrl(this.router.url).root.hasChildren();
    if (isHome || getQueryParam('404')) return;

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
