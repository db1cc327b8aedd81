/*
 * Drives the about page inside the shared master-detail frame, handing its template the installer,
 * the operator's name, the support address and two flags. The flags come from streams of
 * InstallService and FeedbackService.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { heartOutline } from 'ionicons/icons';
import { AppConstants, Environment } from '#core';
import { MasterDetailPage } from '#shell/frame';
import { FeedbackService, InstallService, LoginButtonComponent } from '#shell/services';
import { DOCUMENT_IMPORTS } from './document-imports';

/** How to install Quivane, what it is, and where to turn for help. */
@Component({
  selector: 'app-about',
  imports: [DOCUMENT_IMPORTS, IonButton, LoginButtonComponent],
  templateUrl: './about-page.html',
  styleUrl: './document.css',
})
export class AboutPage extends MasterDetailPage {
  protected readonly installer = inject(InstallService);
  /**
   * Undefined until the stream emits, which a template condition treats like false.
   */
  protected readonly installAvailable = toSignal(this.installer.installAvailable$);
  protected readonly hasFeedback = toSignal(inject(FeedbackService).offered$);
  protected readonly operator = AppConstants.OPERATOR_NAME;
  protected readonly supportEmail = Environment.SUPPORT_EMAIL;

  constructor() {
    super();
    // Makes heart-outline available by name before the page first renders.
    addIcons({ heartOutline });
  }
}
