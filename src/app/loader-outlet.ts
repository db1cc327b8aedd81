import { ErrorHandler, inject, Service, untracked } from '@angular/core';
import { Router } from '@angular/router';
import { NamedOutletService, type RouteCommands } from '#navigation';
import { Timer } from '#util';
import { FirstPage } from './first-page';

const INITIALIZER = ['loader', 'init'];
const OPEN_AFTER = 3000;
const CLOSE_AFTER = 2000;
const RETRY_AFTER = 250;
const ATTEMPTS = 3;

function sleep(ms: number): Promise<void> {
  return Timer.fn(() => undefined, ms);
}

/**
 * Runs the start-up work that the first screen doesn't need, as a page in the hidden outlet. Its
 * two navigations leave the URL as it is, by which those who follow the router can pass over
 * them.
 */
@Service()
export class LoaderOutlet {
  private readonly router = inject(Router);
  private readonly outlets = inject(NamedOutletService);
  private readonly errors = inject(ErrorHandler);
  private readonly firstPage = inject(FirstPage);

  async initializeLazy(): Promise<void> {
    await Promise.all([sleep(OPEN_AFTER), this.firstPage.isCompleteOrSlow]);
    await this.navigate(INITIALIZER);
    await sleep(CLOSE_AFTER);
    await this.navigate([]);
  }

  /** A navigation cancels the one under way, so ours waits for the user's and gives way to it. */
  private async navigate(commands: RouteCommands): Promise<void> {
    try {
      for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
        while (untracked(this.router.currentNavigation)) await sleep(RETRY_AFTER);
        const arrived = await this.outlets.navigate(commands, {
          outlet: 'loader',
          skipLocationChange: true,
          queryParamsHandling: 'preserve',
          preserveFragment: true,
        });
        if (arrived) return;
      }
    } catch (error) {
      this.errors.handleError(error);
    }
  }
}
