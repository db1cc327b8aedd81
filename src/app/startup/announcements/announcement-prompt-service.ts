/*
 * Shows the announcement for a version some seconds after `prompt`, as an alert or in a modal
 * viewer, once no overlay is open. `check` fetches it, `admit` turns down what is not unified or
 * was already read, and a loop then waits for a free screen. The buttons of the alert track the
 * answer and leave the action to `AnnouncementService`, which keeps the record of what was read.
 * Nobody awaits the delayed check or the button actions, so their errors go to the `ErrorHandler`.
 */
import { ErrorHandler, inject, SecurityContext, Service } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { AlreadyOpenError } from '#core';
import type { AlertButton } from '@ionic/core/components';
import { firstValueFrom, timer } from 'rxjs';
import { ModalSwipeOptions } from '#shell/frame';
import { OverlaysService } from '#navigation';
import { ModalFactory } from '#platform';
import { Markup, OverlayFactory } from '#ui';
import { Timer } from '#util';
import type { Announcement } from './announcement';
import { type AnnouncementEvent, AnnouncementService } from './announcement-service';

const CHECK_AFTER_MS = 5000;
/**
 * A screen that becomes free just after a look is noticed up to this much later.
 */
const RETRY_AFTER_MS = 2000;

/** Shows the current announcement, when it is unread and the screen is free. */
@Service()
export class AnnouncementPromptService {
  private readonly announcements = inject(AnnouncementService);
  private readonly overlays = inject(OverlaysService);
  private readonly factory = inject(OverlayFactory);
  private readonly modals = inject(ModalFactory);
  private readonly sanitizer = inject(DomSanitizer);
  private readonly errors = inject(ErrorHandler);
  private isViewerOpen = false;

  /** Returns at once; the check follows later. */
  prompt(version?: string): void {
    Timer.fn(() => this.check(version), CHECK_AFTER_MS).catch(this.report);
  }

  /** The alert, not yet presented; none for an announcement that is not to be shown. */
  async createAlert(announcement?: Announcement | null): Promise<HTMLIonAlertElement | undefined> {
    // `admit` also tracks "present", so the event is counted here, although presenting is left to
    // the caller.
    return announcement && (await this.admit(announcement))
      ? this.alertOf(announcement)
      : undefined;
  }

  async showAnnouncement(announcement: Announcement, inputs: object = {}): Promise<void> {
    // Stands outside the `try`, so that a refused call does not reset the flag of the viewer that
    // is open. The flag is set before the first `await`, which lets even a call made right after
    // the first one be refused.
    if (this.isViewerOpen) throw new AlreadyOpenError('Announcement picker modal already active.');
    this.isViewerOpen = true;
    try {
      const viewer = await import('./modal-announcement-viewer-component');
      const modal = await this.modals.create({
        ...ModalSwipeOptions.swipeToCloseOpts(),
        component: viewer.ModalAnnouncementViewerComponent,
        componentProps: { announcement, ...inputs },
        htmlAttributes: { 'aria-label': announcement.title || 'Announcement' },
      });
      this.announcements.track('present', announcement);
      // The flag is held until the viewer is dismissed, as `present` resolves while it is still on
      // the screen.
      void modal.onDidDismiss().then(() => (this.isViewerOpen = false));
      await modal.present();
    } catch (error) {
      // No dismissal follows a failed import or creation, and with the flag left on, later calls
      // would all be refused.
      this.isViewerOpen = false;
      throw error;
    }
  }

  /**
   * An arrow function keeps `this` when it is handed to `catch` by reference.
   */
  private readonly report = (error: unknown) => this.errors.handleError(error);

  private async check(version?: string): Promise<void> {
    const announcement = await this.announcements.fetch(version);
    if (!announcement || !(await this.admit(announcement))) return;
    // The wait has no limit. With an overlay found at the first two looks, the announcement
    // appears about 4 s after the first.
    while (await this.overlays.isOverlayActive()) await firstValueFrom(timer(RETRY_AFTER_MS));
    if (announcement.style === 'alert') await (await this.alertOf(announcement)).present();
    else await this.showAnnouncement(announcement);
  }

  private async admit(announcement: Announcement): Promise<boolean> {
    if (!announcement.unified || (await this.announcements.isRead(announcement))) return false;
    this.announcements.track('present', announcement);
    return true;
  }

  private alertOf(announcement: Announcement): Promise<HTMLIonAlertElement> {
    const { announcements } = this;
    // Builds the handler of a button. It does not wait for the action and returns nothing, so the
    // alert closes at once, whatever the action does.
    const answer = (event: AnnouncementEvent, act?: () => Promise<void>) => () => {
      announcements.track(event, announcement);
      act?.().catch(this.report);
    };
    // "Later" has no action: the announcement stays unread and can come back with another check,
    // while "cancel" marks it as read.
    const buttons: AlertButton[] = [
      {
        text: announcements.getLaterLabel(announcement),
        role: 'default',
        handler: answer('later'),
      },
      {
        text: announcements.getCancelLabel(announcement),
        role: 'cancel',
        handler: answer('cancel', () => announcements.ignoreAnnouncement(announcement)),
      },
    ];
    if (announcements.isActionRequired(announcement)) {
      buttons.push({
        text: announcements.getContinueLabel(announcement),
        role: 'confirm',
        handler: answer('proceed', () => announcements.openAnnouncement(announcement)),
      });
    }
    const message = Markup.sanitized(announcement.message ?? '', (source) =>
      this.sanitizer.sanitize(SecurityContext.HTML, source),
    );
    const header = announcement.title;
    // A tap beside the alert does not close it, so the user has to choose a button.
    return this.factory.alert({ header, message, buttons, backdropDismiss: false });
  }
}
