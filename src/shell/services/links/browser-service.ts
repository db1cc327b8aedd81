import { Location } from '@angular/common';
import { DOCUMENT, inject, Service } from '@angular/core';
import { Subject } from 'rxjs';
import { AppConstants, PlatformService, TrackingService } from '#core';
import { BROWSER_PLUGIN, type BrowserOpenOptions } from '#platform';
import { formBridgeUrl, type FormPost, submitHiddenForm } from './form-post';
import { assertExternalUrl, assertWebUrl } from './external-url';

export interface PostWindowOptions extends FormPost {
  windowName?: string;
  /** False keeps a native build from going through the back end's form bridge. */
  server?: boolean;
}

/** The window name that stands for the device's own browser. */
export const SYSTEM_BROWSER = '_system';

/** Opens outside URLs, in the shell's in-app browser or in the system's. */
@Service()
export class BrowserService {
  private readonly browser = inject(BROWSER_PLUGIN);
  private readonly platform = inject(PlatformService);
  private readonly tracking = inject(TrackingService);
  private readonly location = inject(Location);
  private readonly document = inject(DOCUMENT);
  private readonly closings = new Subject<void>();
  private readonly pageLoads = new Subject<void>();
  private listening?: Promise<void>;

  readonly closed$ = this.closings.asObservable();
  readonly pageLoaded$ = this.pageLoads.asObservable();

  ready(): Promise<void> {
    return (this.listening ??= this.listen());
  }

  /** Fails for a URL that would run in or read from our own page. */
  async open(options: BrowserOpenOptions): Promise<void> {
    assertExternalUrl(options.url);
    this.track('browser-open-url', options.url);
    await this.browser.open(options);
  }

  /** Shows an image that the application holds itself. Never hand it a URL from outside. */
  async openImageData(dataUrl: string): Promise<void> {
    const [header] = /^data:image\/[^;,]+/i.exec(dataUrl) ?? [];
    if (!header) throw new Error('This is no image data.');
    this.track('browser-open-url', header);
    await this.browser.open({ url: dataUrl });
  }

  close(): Promise<void> {
    return this.browser.close();
  }

  openCurrentInBrowser(): Promise<void> {
    return this.openQuivaneInBrowser(this.location.path());
  }

  openQuivaneInBrowser(path?: string | null): Promise<void> {
    return this.open({ url: AppConstants.APP_URL + (path ?? ''), windowName: SYSTEM_BROWSER });
  }

  /** Opens a window in which the site receives the form. Takes http and https URLs only. */
  async openWindowWithPost({ windowName, server, ...post }: PostWindowOptions): Promise<void> {
    assertWebUrl(post.url);
    this.track('browser-open-url-post', post.url);
    if (this.platform.isNative() && server !== false) {
      await this.open({ url: formBridgeUrl(post), windowName: SYSTEM_BROWSER });
    } else {
      submitHiddenForm(this.document, post, windowName || '_blank');
    }
  }

  private async listen(): Promise<void> {
    await this.browser.addListener('browserFinished', () => {
      console.log('Browser finished/closed');
      this.closings.next();
    });
    await this.browser.addListener('browserPageLoaded', () => {
      console.log('Browser page loaded');
      this.pageLoads.next();
    });
  }

  private track(event: string, label: string): void {
    void this.tracking.track(event, { category: 'system-action', label });
  }
}
