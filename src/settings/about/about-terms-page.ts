/*
 * Shows the terms document in the master-detail frame, giving its template router links and the
 * OPERATOR details, in which a notice already fills any missing value, and registering the heart
 * icon by name.
 */
import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { addIcons } from 'ionicons';
import { heartOutline } from 'ionicons/icons';
import { MasterDetailPage } from '#shell/frame';
import { DOCUMENT_IMPORTS } from './document-imports';
import { OPERATOR } from './operator';

@Component({
  selector: 'app-about-terms',
  imports: [DOCUMENT_IMPORTS, RouterLink],
  templateUrl: './about-terms-page.html',
  styleUrl: './document.css',
})
export class AboutTermsPage extends MasterDetailPage {
  protected readonly operator = OPERATOR;

  constructor() {
    super();
    addIcons({ heartOutline });
  }
}
