import { inject, Service } from '@angular/core';
import { AppConstants } from '#core';
import { BrowserService } from './browser-service';

/** Opens the web site's legal documents beside the application, so that a form keeps its entries. */
@Service()
export class LegalLinksService {
  private readonly browser = inject(BrowserService);

  viewPrivacy(): void {
    void this.browser.open({ url: `${AppConstants.APP_URL}/privacy` });
  }

  viewTerms(): void {
    void this.browser.open({ url: `${AppConstants.APP_URL}/terms` });
  }

  /** The wiki's article on the DCI. Does nothing in a build without `WIKI_URL`. */
  viewDCI(): void {
    if (AppConstants.WIKI_URL) void this.browser.open({ url: `${AppConstants.WIKI_URL}/DCI` });
  }
}
