import { inject, Service } from '@angular/core';
import { StorageService } from '#core';

/** Holds a page back until the stores have their stored state. It never refuses. */
@Service()
export class StorageReadyGuard {
  private readonly storage = inject(StorageService);

  async canActivate(): Promise<boolean> {
    await this.storage.ready();
    return true;
  }

  canActivateChild(): Promise<boolean> {
    return this.canActivate();
  }
}
