import { Component, inject, InjectionToken } from '@angular/core';
import { Router } from '@angular/router';
import { filter, firstValueFrom } from 'rxjs';
import { CardActionsService } from '#cards/components';
import { AuthService, getQueryParam, PlatformService, TrackingService } from '#core';
import { NotificationService } from '#notifications';
import { AppUpdateService, BrowserService, InstallService } from '#shell/services';
import { ModalFactory } from '#platform';
import { OverlayFactory } from '#ui';
import { Timer } from '#util';
import { FirstPage } from '../first-page';
import { AnnouncementPromptService } from './announcements/announcement-prompt-service';
import { AppRateService } from './app-rate-service';
import { InitializerBase } from './initializer-base';
import { SignInWarning } from './sign-in-warning';
import { SizeWarning } from './size-warning';
import { StorageProtection } from './storage-protection';
import { StorageWarning } from './storage-warning';
import { SupportChatService } from './support-chat-service';

/** Outlives the component, which is made anew whenever a URL names the loader outlet. */
const THIS_RUN = new InjectionToken('THIS_RUN', { factory: () => ({ hasStarted: false }) });

/** Starts the services that the first screen can do without. They live on when it has gone. */
@Component({
  selector: 'startup-initializer',
  template: '',
  host: { hidden: '' },
})
export class StartupInitializer extends InitializerBase {
  private readonly run = inject(THIS_RUN);
  private readonly router = inject(Router);
  private readonly auth = inject(AuthService);
  private readonly updates = inject(AppUpdateService);
  private readonly browser = inject(BrowserService);
  private readonly rating = inject(AppRateService);
  private readonly tracking = inject(TrackingService);
  private readonly chat = inject(SupportChatService);
  private readonly install = inject(InstallService);
  private readonly platform = inject(PlatformService);
  private readonly notifications = inject(NotificationService);
  private readonly modals = inject(ModalFactory);
  private readonly overlays = inject(OverlayFactory);
  private readonly announcements = inject(AnnouncementPromptService);
  private readonly storageWarning = inject(StorageWarning);
  private readonly signInWarning = inject(SignInWarning);
  private readonly sizeWarning = inject(SizeWarning);
  private readonly storageProtection = inject(StorageProtection);
  private readonly cardActions = inject(CardActionsService);
  private readonly firstPage = inject(FirstPage);

  async initialize(): Promise<void> {
    if (this.run.hasStarted) return;
    this.run.hasStarted = true;
    await this.auth.ready().catch(this.handleError);
    const steps = [
      () => this.offOverlay(() => this.storageWarning.start()),
      () => this.offOverlay(() => this.signInWarning.start()),
      () => this.offOverlay(() => this.sizeWarning.start()),
      () => this.updates.init(),
      () => this.browser.ready(),
      () => this.offOverlay(() => this.rating.init()),
      () => this.tracking.init(),
      () => this.initializeIntercom(),
      () => this.install.init(),
      () => this.initializeNotifications(),
      () => this.modals.load(),
      () => this.overlays.load(),
      () => this.cardActions.load(),
      () => this.loadListMenus(),
      () => this.storageProtection.start(),
      () => this.offOverlay(() => this.announcements.prompt()),
    ];
    for (const step of steps) void this.attempt(step);
  }

  cleanup(): Promise<void> {
    return Promise.resolve();
  }

  /** A page inside somebody else's gets no chat of ours floating over it. */
  async initializeIntercom(): Promise<void> {
    if (!getQueryParam('embedded')) await this.offOverlay(() => this.chat.ready());
  }

  /** A newcomer gets to look around before being asked for the permission. */
  private async initializeNotifications(): Promise<void> {
    await this.notifications.init();
    const isEstablished = this.platform.isInstalled() || (this.auth.getUser()?.logins ?? 0) > 3;
    const ask = () => this.offOverlay(() => this.notifications.requestPermission());
    await Timer.fn(ask, isEstablished ? 5000 : 30_000);
  }

  /**
   * Loads the menus that lists of cards and decks open. Firefox never tries a failed import() again,
   * so they can't wait for their first use.
   */
  private async loadListMenus(): Promise<void> {
    await this.firstPage.isComplete;
    await Promise.all([import('#collection/actions'), import('#decks/actions')]);
  }

  /** Runs the step once the window shows no desktop overlay: no prompt may appear over the game. */
  private async offOverlay(step: () => unknown): Promise<void> {
    const isOff = () => !this.router.url.startsWith('/desktop/');
    if (!isOff()) await firstValueFrom(this.router.events.pipe(filter(isOff)));
    await step();
  }
}
