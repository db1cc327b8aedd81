/*
 * Backs the page for the start screen, screen sleep and push notifications. The chosen start
 * screen is read through the links service into a resource, and a change goes to that service
 * first, then to the row and last to the account's preferences. The push state is a live signal
 * from the notification service.
 */
import { Component, inject, resource } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PlatformService } from '#core';
import { NotificationService } from '#notifications';
import { AppLinksService, LANDING_PAGES, type LandingPageName } from '#shell/services';
import { ChoiceRowComponent, NotificationBlockComponent, ToggleRowComponent } from '#ui';
import { DeviceNoticeComponent } from '../device-notice-component';
import { PreferencesFrameComponent } from '../preferences-frame-component';
import { PreferencesPage } from '../preferences-page';
import { getLandingPageTitle } from './landing-page-title';

/** The start screen, whether the screen stays awake, and push notifications. */
@Component({
  selector: 'app-preferences-notifications',
  imports: [
    ChoiceRowComponent,
    DeviceNoticeComponent,
    NotificationBlockComponent,
    PreferencesFrameComponent,
    ToggleRowComponent,
  ],
  templateUrl: './preferences-notifications-page.html',
  styleUrl: '../preferences-page.css',
})
export class PreferencesNotificationsPage extends PreferencesPage {
  protected readonly event = 'notifications-prefs-updated';

  private readonly links = inject(AppLinksService);
  protected readonly notifications = inject(NotificationService);

  /**
   * Undefined until the service emits its first state.
   */
  protected readonly state = toSignal(this.notifications.state$);
  protected readonly platformName = inject(PlatformService).getPlatformName();
  protected readonly landingPages = Object.keys(LANDING_PAGES) as LandingPageName[];
  /**
   * A template reaches just the members of its class, so the imported function is handed on here.
   */
  protected readonly getLandingPageTitle = getLandingPageTitle;
  /**
   * Shows 'home' until the stored choice has been read.
   */
  protected readonly landingPage = resource({
    loader: () => this.links.getDefaultLandingPage(),
    defaultValue: 'home',
  });

  /** The start reads the device's copy. That in the preferences only goes to the server. */
  protected async setDefaultLandingPage(name: LandingPageName): Promise<void> {
    // Awaited first: if this fails, neither the row nor the account's preference changes.
    await this.links.setDefaultLandingPage(name);
    // Sets the resource's value in place, so the row follows without running the loader again.
    this.landingPage.set(name);
    this.savePrefs('filters.general.defaultLandingPage', name);
  }
}
