/*
 * Shows one announcement in a modal and turns each button into a tracked event, a call on the
 * announcement service and a dismissal. Cancel, later and open all end in leave, which closes the
 * modal with 'cancel', 'later' or 'continue' as its result. The video skips leave, so this class
 * does not dismiss the modal for it.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { addIcons } from 'ionicons';
import { close, logoYoutube } from 'ionicons/icons';
import { TemplateDetailComponent } from '#shell/frame';
import { NamedOutletService } from '#navigation';
import { BackgroundImageDirective, mediaSignal } from '#ui';
import type { Announcement } from './announcement';
import { AnnouncementService } from './announcement-service';

/** An announcement as the page of a modal. */
@Component({
  selector: 'app-modal-announcement-viewer',
  imports: [BackgroundImageDirective, IonButton, IonIcon, TemplateDetailComponent],
  templateUrl: './modal-announcement-viewer-component.html',
  styleUrl: './modal-announcement-viewer-component.css',
})
export class ModalAnnouncementViewerComponent {
  /** The modal assigns this from its `componentProps`. */
  announcement: Announcement = {};

  protected readonly announcements = inject(AnnouncementService);
  private readonly outlets = inject(NamedOutletService);
  private readonly dialog = inject(IonModalToken);

  protected readonly isSmall = mediaSignal('<sm');

  constructor() {
    addIcons({ close, logoYoutube });
  }

  cancel(announcement: Announcement): Promise<unknown> {
    this.announcements.track('cancel', announcement);
    return this.leave('cancel', this.announcements.ignoreAnnouncement(announcement));
  }

  later(announcement: Announcement): Promise<unknown> {
    this.announcements.track('later', announcement);
    // With no active outlet this is plain false, which Promise.all in leave takes as already
    // settled. Otherwise the outlet closes and the query parameters stay in the URL.
    const closing =
      this.outlets.isActive() && this.outlets.close({ queryParamsHandling: 'preserve' });
    return this.leave('later', closing);
  }

  open(announcement: Announcement): Promise<unknown> {
    this.announcements.track('proceed', announcement);
    return this.leave('continue', this.announcements.openAnnouncement(announcement));
  }

  video(announcement: Announcement): Promise<void> {
    this.announcements.track('video', announcement);
    return this.announcements.openAnnouncementVideo(announcement);
  }

  default(announcement: Announcement): Promise<unknown> {
    const isUpdate = this.announcements.isUpdate(announcement);
    return isUpdate ? this.open(announcement) : this.later(announcement);
  }

  /** An announcement may name any icon of the set, so it comes as a file. */
  protected iconFileOf({ icon }: Announcement): string | undefined {
    // Lowercase letters, digits and hyphens pass, so 'logo-youtube' gives
    // 'ionicons/logo-youtube.svg'. A name with a slash or dot, or none at all, gives undefined.
    return icon && /^[a-z\d-]+$/.test(icon) ? `ionicons/${icon}.svg` : undefined;
  }

  /** The modal goes whatever becomes of the work. */
  private leave(result: string, work: unknown): Promise<unknown> {
    // The work has already begun when it is passed in, and the dismissal does not wait for it. If
    // either rejects, so does the result.
    return Promise.all([work, this.dialog.dismiss(result)]);
  }
}
