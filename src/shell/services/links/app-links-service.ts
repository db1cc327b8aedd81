/*
 * Turns URLs that open the application into router navigations, and stores which page it starts
 * with. The start runs once and branches by platform: a native build handles its launch URL and
 * then listens for later ones, while a web page handles its own URL only if that leads to a
 * different route. Both ways end in handleAppLink, which rejects for a malformed URL and ignores
 * one without a route.
 */
import { ErrorHandler, inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { AppConstants, getCurrentHref, PlatformService, StorageService } from '#core';
import { APP_LAUNCHER_PLUGIN, APP_PLUGIN } from '#platform';
import { Strings } from '#util';
import { developmentLog } from '../development-log';
import { isLandingPageName, LANDING_PAGES, type LandingPageName } from './landing-pages';
import { routeOfLink } from './route-of-link';

/**
 * Saved choices are found under this exact key; with another spelling, users would be back at
 * home.
 */
const LANDING_PAGE_KEY = 'qv_deflt_landing_page';

/** Follows the URLs with which the system opens the application, and keeps the start screen. */
@Service()
export class AppLinksService {
  private readonly router = inject(Router);
  private readonly platform = inject(PlatformService);
  private readonly storage = inject(StorageService);
  private readonly app = inject(APP_PLUGIN);
  private readonly launcher = inject(APP_LAUNCHER_PLUGIN);
  private readonly errors = inject(ErrorHandler);
  private readonly log = developmentLog('APP_LINKS:');
  private started?: Promise<void>;

  initAppLinks({ errorHandler }: { errorHandler?: (error: unknown) => void } = {}): Promise<void> {
    // The start is shared, but the handler is attached per call. Each caller thus learns of a
    // failure, and without a handler the returned promise rejects.
    return (this.started ??= this.start()).catch(errorHandler);
  }

  async handleAppLink(href: string | null | undefined): Promise<void> {
    if (!href || Strings.isNilOrEmpty(href)) return;
    const route = routeOfLink(href, AppConstants.SHORT_LINK_DOMAIN);
    this.log('Link:', href, 'Route:', route);
    if (route !== undefined) await this.router.navigateByUrl(route);
  }

  async getDefaultLandingPage(): Promise<LandingPageName> {
    const name = await (await this.storage.instance()).get(LANDING_PAGE_KEY);
    // Storage may hold a name that is no landing page, since the setter takes any string.
    return isLandingPageName(name) ? name : 'home';
  }

  async setDefaultLandingPage(name: string): Promise<void> {
    await (await this.storage.instance()).set(LANDING_PAGE_KEY, name);
  }

  async getDefaultLandingPageUrl(): Promise<string> {
    return LANDING_PAGES[await this.getDefaultLandingPage()];
  }

  private async start(): Promise<void> {
    await this.platform.ready();
    await (this.platform.isNative() ? this.followShell() : this.followPageUrl());
  }

  private async followShell(): Promise<void> {
    const url = AppConstants.APP_ID_GOOGLE;
    if (url) this.log('Can open url:', (await this.launcher.canOpenUrl({ url })).value);
    try {
      // If this fails, the error still reaches the caller, but only after the listener has been
      // added.
      await this.handleAppLink((await this.app.getLaunchUrl())?.url);
    } finally {
      // A launch URL that leads nowhere is no reason to be deaf to later links.
      await this.app.addListener('appUrlOpen', (event) => {
        this.handleAppLink(event.url).catch((error: unknown) => this.errors.handleError(error));
      });
    }
  }

  /** The router has read a plain URL itself: going there again would undo what came since. */
  private async followPageUrl(): Promise<void> {
    const href = getCurrentHref();
    const { pathname, search } = new URL(href);
    // For /cards?q=elf on an ordinary host both sides are equal, and nothing happens. On the
    // short-link domain /decks/42 becomes /decks/v1/42, which differs, so the router is sent
    // there.
    const isPlain = routeOfLink(href, AppConstants.SHORT_LINK_DOMAIN) === pathname + search;
    if (!isPlain) await this.handleAppLink(href);
  }
}
