/*
 * Gives the wizard's steps a common frame, built on the master-detail page. A step hands over its
 * main button as a template and switches the terms and the global footer through inputs, while the
 * user and the return URL come from shared services.
 */
import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, inject, input, type TemplateRef } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { MasterDetailComponent, MasterDetailPage, NavHeaderComponent } from '#shell/frame';
import { LogoComponent } from '#shell/menu';
import { PortalContentComponent } from '#navigation';
import { AuthService } from '#core';
import { LoginButtonComponent, SignupWizardService } from '#shell/services';

/** The frame around every step of the sign-up wizard. */
@Component({
  selector: 'qv-signup-frame',
  imports: [
    LoginButtonComponent,
    LogoComponent,
    MasterDetailComponent,
    NavHeaderComponent,
    NgTemplateOutlet,
    PortalContentComponent,
    RouterLink,
  ],
  templateUrl: './signup-frame-component.html',
  styleUrl: './signup-frame-component.css',
  host: { class: 'ion-page' },
})
export class SignupFrameComponent extends MasterDetailPage {
  /** The step's main button: under the content, or in the footer of a narrow screen. */
  readonly action = input.required<TemplateRef<unknown>>();
  /**
   * With booleanAttribute the bare attribute is enough to turn this on, and the string "false"
   * turns it off.
   */
  readonly showTerms = input(false, { transform: booleanAttribute });
  /**
   * On by default, so a step has to pass false to be without it.
   */
  readonly globalFooter = input(true, { transform: booleanAttribute });

  protected readonly user = inject(AuthService).user;
  /**
   * Undefined until the wizard's stream first emits.
   */
  protected readonly returnURL = toSignal(inject(SignupWizardService).returnURL$);
}
