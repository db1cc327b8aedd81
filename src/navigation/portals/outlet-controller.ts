import { Location } from '@angular/common';
import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationError, Router } from '@angular/router';

export interface ResponsiveOutlet {
  readonly slot: string | null;
  close(): Promise<void>;
}

/** Lists the wrappers of the named outlets, and answers a failed navigation once for all of them. */
@Service()
export class OutletController {
  private readonly router = inject(Router);
  private readonly location = inject(Location);
  private readonly outlets = new Set<ResponsiveOutlet>();
  private isRecovering = false;

  constructor() {
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (event instanceof NavigationEnd) this.isRecovering = false;
      if (event instanceof NavigationError && !this.isRecovering) this.recover(event);
    });
  }

  get(slot: string): ResponsiveOutlet | null {
    return [...this.outlets].find((outlet) => outlet.slot === slot) ?? null;
  }

  close(slot: string): Promise<void> | undefined {
    return this.get(slot)?.close();
  }

  register(outlet: ResponsiveOutlet): void {
    this.outlets.add(outlet);
  }

  destroy(outlet: ResponsiveOutlet): void {
    this.outlets.delete(outlet);
  }

  /** The router stays on the page it showed. After a bad first URL there is none yet. */
  private recover({ url, error }: NavigationError): void {
    this.isRecovering = true;
    console.error(`ERROR during Navigation: ${url}`, error);
    if (this.router.lastSuccessfulNavigation()) return;
    queueMicrotask(() => void this.openHome());
  }

  /** Where the browser is leaving, the address bar holds the failed URL again, for Back to find. */
  private openHome(): Promise<boolean> {
    const skipLocationChange = !this.location.isCurrentPathEqualTo(this.router.url);
    return this.router.navigateByUrl('/', { replaceUrl: true, skipLocationChange });
  }
}
