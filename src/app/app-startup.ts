import { DestroyRef, ErrorHandler, inject, Injector, Service, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { delay, exhaustMap, tap } from 'rxjs';
import { SwipeGestureService } from '#shell/menu';
import { BackButtonService } from '#navigation';
import {
  AuthService,
  DesktopBridgeService,
  PlatformService,
  PreferencesService,
  StorageService,
  TabSharing,
  TabSignIn,
} from '#core';
import { AppLinksService } from '#shell/services';
import { SPLASH_SCREEN_PLUGIN } from '#platform';
import { ThemeService } from '#ui';
import { Threads } from '#util';
import { AppRouter } from './app-router';
import type { InitializationOptions } from './initialization-options';
import { LoaderOutlet } from './loader-outlet';
import { NavigationRecovery } from './navigation-recovery';

const SIGN_OUT_DELAY = 500;

/** The steps by which the application comes to life, in their order. */
@Service()
export class AppStartup {
  private readonly router = inject(Router);
  private readonly themes = inject(ThemeService);
  private readonly platform = inject(PlatformService);
  private readonly storage = inject(StorageService);
  private readonly auth = inject(AuthService);
  private readonly backButton = inject(BackButtonService);
  private readonly swipeGesture = inject(SwipeGestureService);
  private readonly recovery = inject(NavigationRecovery);
  private readonly appLinks = inject(AppLinksService);
  private readonly loader = inject(LoaderOutlet);
  private readonly splashScreen = inject(SPLASH_SCREEN_PLUGIN);
  private readonly errors = inject(ErrorHandler);
  private readonly injector = inject(Injector);
  private readonly life = inject(DestroyRef);
  private appReady?: Promise<void>;

  readonly isDesktop = signal(false);
  readonly isMobileApp = signal(false);

  start(options: InitializationOptions): void {
    this.initializeTheme(options);
    this.initializeAuth();
    // These services start working when they are created, so they are injected eagerly.
    this.injector.get(PreferencesService);
    this.injector.get(TabSharing);
    this.injector.get(TabSignIn);
    // Neither waits for the other, and a failure of one leaves the other running.
    for (const step of [this.initializeApp(), this.initializeNavigation(options)]) {
      step.catch((error: unknown) => this.errors.handleError(error));
    }
  }

  /** Runs the start-up work that waits until the first page is on screen. Runs once. */
  qvAppReady(): Promise<void> {
    return (this.appReady ??= this.finishStart());
  }

  private initializeTheme({ theme, embedded }: InitializationOptions): void {
    this.themes.setTheme(theme && this.themes.findTheme(theme) ? theme : 'night');
    if (embedded) this.themes.addTheme('embedded');
    void this.platform.initKeyboardStyles();
    this.platform.initDocumentScrollListener();
    void this.platform.initIosSafariResizeFixForPWA();
  }

  private initializeAuth(): void {
    this.auth.deauthenticated$
      .pipe(
        tap((user) => {
          void this.storage.clear(this.auth.hasExpired() ? user.id : undefined);
          void this.clearDesktopStores();
        }),
        delay(SIGN_OUT_DELAY),
        takeUntilDestroyed(this.life),
      )
      .subscribe(() => void this.router.navigateByUrl('/'));
  }

  /** Also in a window that has never shown the overlay: the other windows only reload. */
  private async clearDesktopStores(): Promise<void> {
    if (!this.injector.get(DesktopBridgeService).isDesktopShell()) return;
    const { ArenaDataService } = await import('#desktop/core');
    await this.injector.get(ArenaDataService).clear();
  }

  private async initializeApp(): Promise<void> {
    await this.storage.ready();
    void this.auth.ready();
    await this.platform.ready();
    await Promise.all([this.backButton.init(), this.swipeGesture.init()]);
    this.isDesktop.set(this.platform.is('desktop'));
    this.isMobileApp.set(this.platform.is('mobile'));
    if (this.platform.is('pwa', 'ios')) AppRouter.enableHistory(false);
  }

  private async initializeNavigation({ deeplinkURL }: InitializationOptions): Promise<void> {
    this.recovery.start();
    // Replacing, or the browser's back would only lead to the same link again.
    if (deeplinkURL) await this.router.navigateByUrl(deeplinkURL, { replaceUrl: true });
    await this.loader.initializeLazy();
  }

  /** Visitors are spared this code until a page needs it. A failed download is tried again at the next renewal. */
  private initializeSync(): void {
    const start = async () => {
      const { startUserData } = await import('./user-data');
      // The stores must have been read, and whatever was set aside must be back in them.
      await this.storage.ready();
      await this.auth.settled();
      if (!this.life.destroyed) await startUserData(this.injector);
    };
    this.auth.authenticatedUser$
      .pipe(
        exhaustMap(() => start().catch((error: unknown) => this.errors.handleError(error))),
        takeUntilDestroyed(this.life),
      )
      .subscribe();
  }

  private async finishStart(): Promise<void> {
    await this.platform.ready();
    this.initializeSync();
    void this.appLinks.initAppLinks({ errorHandler: () => undefined });
    if (this.platform.is('capacitor')) {
      const { NativeSetup } = await import('./native-setup');
      await this.injector.get(NativeSetup).run();
    }
    await Threads.yield();
    await this.splashScreen.hide().catch(() => undefined);
  }
}
