import { Location } from '@angular/common';
import { inject, InjectionToken, Service } from '@angular/core';
import { Router } from '@angular/router';
import { StorageService } from '#core';

/** Knows the start screen that the user chose. */
export const LANDING_PAGE_SOURCE = new InjectionToken<{
  getDefaultLandingPageUrl(): Promise<string | null | undefined>;
}>('LANDING_PAGE_SOURCE');

/** The bare URL, and that with which the installed web app starts. */
const START_URL = /^\/?(?:\?|(\?pwa=true))?$/;

/** Sends the first navigation of a run to the user's start screen, unless it has an aim of its own. */
@Service()
export class DefaultLandingPageGuard {
  private readonly router = inject(Router);
  private readonly location = inject(Location);
  private readonly storage = inject(StorageService);
  private readonly source = inject(LANDING_PAGE_SOURCE);
  private hasRun = false;

  async canActivate(): Promise<boolean> {
    if (this.hasRun) return true;
    this.hasRun = true;
    const start = START_URL.exec(this.location.path());
    const page = start && (await this.chosenPage());
    if (!page || page === 'home') return true;
    void this.router.navigateByUrl(`/${page}${start[1] ?? ''}`, { replaceUrl: true });
    return false;
  }

  canActivateChild(): Promise<boolean> {
    return this.canActivate();
  }

  private async chosenPage(): Promise<string | null | undefined> {
    try {
      // The guards of one route start together, so the storage guard has not finished yet.
      await this.storage.ready();
      return await this.source.getDefaultLandingPageUrl();
    } catch (error) {
      console.warn('The start screen could not be read.', error);
      return 'home';
    }
  }
}
