/*
 * Presents the benefits of an account and leads on to the "account" step. Enter runs continue, the
 * same path that a component outside can call, so tracking and navigation stay together. Display
 * is tracked on init, while an open named outlet is closed on each entry of the view.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  desktopOutline,
  laptopOutline,
  lockClosed,
  phonePortraitOutline,
  shieldCheckmark,
  sync,
  tabletPortraitOutline,
} from 'ionicons/icons';
import { NamedOutletService } from '#navigation';
import { type Shortcut, ShortcutsComponent } from '#platform';
import { oneAttempt } from '../forms';
import { injectSocialProviders } from '../login/social-providers';
import { SignupFrameComponent } from './signup-frame-component';
import { SignupStep } from './signup-step';

/** Tells someone without an account what one is good for. */
@Component({
  selector: 'app-register-overview',
  imports: [IonButton, IonIcon, ShortcutsComponent, SignupFrameComponent],
  templateUrl: './register-overview-page.html',
  styleUrls: ['../forms/forms.css', './signup-step.css', './register-overview-page.css'],
})
export class RegisterOverviewPage extends SignupStep implements OnInit {
  private readonly outlets = inject(NamedOutletService);
  /**
   * Read once at construction; the text of the page depends on it.
   */
  protected readonly hasSocial = injectSocialProviders().length > 0;

  readonly continue = oneAttempt(async () => {
    this.track('register-overview-continue');
    await this.goToStep('account');
  });

  /** Enter leads through the whole wizard. One held down since the step before must not skip this. */
  protected readonly shortcuts: Shortcut[] = [
    {
      key: 'enter',
      preventDefault: true,
      // Browsers mark the keydown events of a held key as repeats. Those do nothing, so the key
      // must be released and pressed again.
      command: ({ repeat }) => (repeat ? undefined : this.continue()),
    },
  ];

  constructor() {
    super();
    addIcons({ desktopOutline, laptopOutline, phonePortraitOutline, tabletPortraitOutline });
    addIcons({ lockClosed, shieldCheckmark, sync });
  }

  ngOnInit(): void {
    // Angular calls this once per instance, so entering the same instance again isn't tracked as
    // another display.
    this.track('register-overview-display');
  }

  override ionViewDidEnter(): void {
    super.ionViewDidEnter();
    // Runs on every entry, as the outlet may have been opened since the last one. The closing
    // isn't waited for.
    if (this.outlets.isActive()) void this.outlets.close();
  }
}
