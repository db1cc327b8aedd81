import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { DesktopBridgeService, Environment } from '#core';

/** Keeps the windows of the desktop shell, and their code, out of a released web application. */
@Service()
export class DesktopOnlyGuard {
  private readonly bridge = inject(DesktopBridgeService);
  private readonly router = inject(Router);

  async canLoad(): Promise<boolean> {
    await this.bridge.ready();
    if (!Environment.production || this.bridge.isDesktopShell()) return true;
    void this.router.navigateByUrl('/');
    return false;
  }
}
