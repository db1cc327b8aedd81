/*
 * Shows the privacy document in the master-detail frame, giving its template the OPERATOR details,
 * in which a notice already fills any missing value, and registering the shield icon by name.
 */
import { Component } from '@angular/core';
import { addIcons } from 'ionicons';
import { shieldOutline } from 'ionicons/icons';
import { MasterDetailPage } from '#shell/frame';
import { DOCUMENT_IMPORTS } from './document-imports';
import { OPERATOR } from './operator';

@Component({
  selector: 'app-about-privacy',
  imports: [DOCUMENT_IMPORTS],
  templateUrl: './about-privacy-page.html',
  styleUrl: './document.css',
})
export class AboutPrivacyPage extends MasterDetailPage {
  protected readonly operator = OPERATOR;

  constructor() {
    super();
    addIcons({ shieldOutline });
  }
}
