import { Directive, inject, viewChild } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TrackingService } from '#core';
import { SignupWizardService } from '#shell/services';
import { SignupFrameComponent } from './signup-frame-component';

/** The base of the wizard's pages, whose templates have `qv-signup-frame` as their root. */
@Directive()
export abstract class SignupStep {
  protected readonly signup = inject(SignupWizardService);
  protected readonly navigation = inject(NavController);
  private readonly tracking = inject(TrackingService);
  private readonly frame = viewChild(SignupFrameComponent);

  /** A step that was left lives on, and a late reply must not make it navigate. */
  protected isLeft = false;

  ionViewWillEnter(): void {
    this.isLeft = false;
    this.frame()?.ionViewWillEnter();
  }

  ionViewDidEnter(): void {
    this.frame()?.ionViewDidEnter();
  }

  ionViewWillLeave(): void {
    this.isLeft = true;
    this.frame()?.ionViewWillLeave();
  }

  protected goToStep(step: 'register' | 'account'): Promise<boolean> {
    return this.navigation.navigateForward([...SignupWizardService.ROUTE, step]);
  }

  protected track(event: string): void {
    const label = this.signup.getStatusCode();
    void this.tracking.track(event, { category: 'signup-wizard', label });
  }
}
