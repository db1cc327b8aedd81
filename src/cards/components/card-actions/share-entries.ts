import { inject, Service } from '@angular/core';
import { addIcons } from 'ionicons';
import { globeOutline, share, shareSocial } from 'ionicons/icons';
import { AppConstants, PlatformService } from '#core';
import { BrowserService, SYSTEM_BROWSER } from '#shell/services';
import type { ActionMenuEntry } from '#ui';

/** What the menus that share something have in common. */
@Service()
export class ShareEntries {
  private readonly platform = inject(PlatformService);
  private readonly browser = inject(BrowserService);

  readonly icon = this.platform.is('ios') ? 'share' : 'share-social';

  constructor() {
    addIcons({ globeOutline, share, shareSocial });
  }

  /** The way to the same page on the public website, for those who are not on it already. */
  website(url: string, track: (event: string) => unknown): ActionMenuEntry[] {
    if (!this.platform.isInstalled()) return [];
    const handler = () => {
      track('open-link');
      return this.browser.open({ url, windowName: SYSTEM_BROWSER });
    };
    const text = `Open on ${AppConstants.APP_DOMAIN}`;
    return [{ text, icon: 'globe-outline', cssClass: 'medium', handler }];
  }
}
