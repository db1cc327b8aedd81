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
import { DebouncedClickDirective } from '#ui';
import { SignupFrameComponent } from './signup-frame-component';
import { SignupStep } from './signup-step';

/** Tells someone without an account what one is good for. */
@Component({
  selector: 'app-register-overview',
  imports: [DebouncedClickDirective, IonButton, IonIcon, SignupFrameComponent],
  templateUrl: './register-overview-page.html',
  styleUrls: ['../forms/forms.css', './signup-step.css', './register-overview-page.css'],
})
export class RegisterOverviewPage extends SignupStep implements OnInit {
  private readonly outlets = inject(NamedOutletService);

  constructor() {
    super();
    addIcons({ desktopOutline, laptopOutline, phonePortraitOutline, tabletPortraitOutline });
    addIcons({ lockClosed, shieldCheckmark, sync });
  }

  ngOnInit(): void {
    this.track('register-overview-display');
  }

  override ionViewDidEnter(): void {
    super.ionViewDidEnter();
    if (this.outlets.isActive()) void this.outlets.close();
  }

  continue(): Promise<boolean> {
    this.track('register-overview-continue');
    return this.goToStep('account');
  }
}
