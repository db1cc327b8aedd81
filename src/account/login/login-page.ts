import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  ElementRef,
  ErrorHandler,
  inject,
  Input,
  type OnInit,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { MasterDetailComponent } from '#shell/frame';
import { LogoComponent } from '#shell/menu';
import { AuthService, inAppUrl, type User } from '#core';
import {
  LegalLinksService,
  LoginController,
  ModalAwareDirective,
  SignupWizardService,
} from '#shell/services';
import { FlipperComponent, mediaSignal } from '#ui';
import {
  AccountFieldComponent,
  FormMessagesComponent,
  PasswordToggleComponent,
  withoutSpaces,
} from '../forms';
import { LoginButtonsSocialComponent } from './login-buttons-social-component';
import { LoginForms } from './login-forms';
import {
  injectSocialProviders,
  messagesOfSocialError,
  type SocialLoginError,
} from './social-providers';

/** The elements that handle Enter themselves. A field does so by submitting its form. */
const OWN_ENTER = 'a, button, input, ion-button';

/** Signs a visitor in: as a page of its own, in the login modal, or as a modal's content. */
@Component({
  selector: 'app-login',
  imports: [
    AccountFieldComponent,
    FlipperComponent,
    FormMessagesComponent,
    IonButton,
    IonIcon,
    LoginButtonsSocialComponent,
    LogoComponent,
    MasterDetailComponent,
    NgTemplateOutlet,
    PasswordToggleComponent,
  ],
  providers: [LoginForms],
  templateUrl: './login-page.html',
  styleUrls: ['../forms/forms.css', './login-page.css'],
  host: { '[class.in-modal]': 'isModal()', '(document:keydown.enter)': 'handleEnterKey($event)' },
})
export class LoginPage extends ModalAwareDirective implements OnInit {
  private readonly controller = inject(LoginController);
  private readonly signup = inject(SignupWizardService);
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly errorHandler = inject(ErrorHandler);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly frame = viewChild.required(MasterDetailComponent);

  /**
   * Whether this page is in the login modal. The route decides, as the modal may cover the routed
   * page.
   */
  private readonly isInLoginModal = this.route.pathFromRoot.some((r) => r.outlet === 'modal');
  private returnURL?: string;
  /** A page that was left lives on, and must not answer a sign-in that was made elsewhere. */
  private isOpen = true;

  /** The controls for creating an account open the sign-up wizard instead of the second side. */
  @Input() useSignupRoute = true;
  @Input() successCallback?: () => unknown;
  @Input() incompleteCallback?: () => unknown;
  @Input() cancelledCallback?: () => unknown;

  readonly forms = inject(LoginForms);
  readonly showPassword = signal(false);

  protected readonly legal = inject(LegalLinksService);
  protected readonly hasSocial = injectSocialProviders().length > 0;
  protected readonly isSocialInFooter = mediaSignal('<md and portrait');
  protected readonly tidyEmail = (text: string) => withoutSpaces(text).toLowerCase();

  constructor() {
    super();
    addIcons({ close });
    inject(AuthService)
      .authenticated$.pipe(takeUntilDestroyed())
      .subscribe((user) => void this.handleLogin(user));
    this.route.queryParamMap.pipe(takeUntilDestroyed()).subscribe((query) => {
      if (query.has('returnURL')) this.returnURL = inAppUrl(query.get('returnURL'));
    });
  }

  ngOnInit(): void {
    const options = this.isInLoginModal ? this.controller.getLoginOptions() : {};
    this.useSignupRoute = options.useSignupRoute ?? this.useSignupRoute;
    const mode = this.useSignupRoute ? undefined : options.mode;
    this.forms.signupFlow.set((this.getModalProperty('mode') ?? mode) === 'signup');
    this.forms.track('begin', this.returnURL ?? '/');
  }

  ionViewDidEnter(): void {
    this.isOpen = true;
    if (!this.isModal()) this.frame().setEnabled(true);
  }

  ionViewWillLeave(): void {
    this.isOpen = false;
    this.frame().setEnabled(false);
  }

  override isModal(): boolean {
    return this.isInLoginModal || super.isModal();
  }

  /** Closes the page once, however many reports of one sign-in arrive. */
  override async dismiss(user?: User): Promise<boolean> {
    if (!this.isOpen) return false;
    this.isOpen = false;
    this.handleCallbacks(user);
    // The controller runs the callbacks of its own options when its modal has closed.
    if (this.isInLoginModal) return this.controller.dismiss();
    return this.modal ? super.dismiss(user) : this.navigateOn();
  }

  handleLogin(user: User): Promise<boolean> {
    return this.dismiss(user);
  }

  handleCallbacks(user?: User): void {
    const isIncomplete = !!user && !user.isAccountComplete();
    const afterSignIn = (isIncomplete && this.incompleteCallback) || this.successCallback;
    const run = async () => (user ? afterSignIn : this.cancelledCallback)?.();
    run().catch((error: unknown) => this.errorHandler.handleError(error));
  }

  toggleSignupFlow(): void {
    const { forms } = this;
    forms.clearMessages();
    if (this.useSignupRoute && !forms.signupFlow()) void this.goToSignup();
    else forms.flip();
    forms.track('login-switch-mode-to', forms.signupFlow() ? 'signup' : 'login');
  }

  async goToSignup(): Promise<void> {
    const isModal = this.isModal();
    // The wizard's navigation is all that a routed page needs in order to close.
    if (isModal) await this.dismiss();
    else this.handleCallbacks();
    await this.signup.goToSignup({ returnURL: this.returnURL ?? (isModal ? null : '/') });
  }

  handleSocialLoginStarted(provider: string): void {
    this.forms.clearMessages();
    this.forms.track('login-social-begin', provider);
  }

  handleSocialLoginError(failure: SocialLoginError): void {
    this.forms.errors.set(messagesOfSocialError(failure));
  }

  /** Submits on Enter, also while nothing has the focus, as after pasting a password. */
  handleEnterKey({ target }: Event): void {
    const isCovered = !this.isInLoginModal && this.controller.getLoginOptions().modalMode;
    if (!this.isOpen || isCovered || !(target instanceof Element)) return;
    const isOurs = target.contains(this.element) || this.element.contains(target);
    if (isOurs && !target.closest(OWN_ENTER)) void this.forms.submit();
  }

  dismissStatusMessages(): void {
    this.forms.statuses.set([]);
  }

  /**
   * Only the router knows which URLs are guarded, some of them in tables not yet loaded. So
   * the return URL is tried, and one that fails or leads back here gives way to the start page.
   */
  private async navigateOn(): Promise<boolean> {
    const goTo = (address: string) => this.navigation.navigateRoot(address, { replaceUrl: true });
    if (await goTo(this.returnURL ?? '/').catch(() => false)) return true;
    const next = untracked(this.router.currentNavigation)?.extractedUrl ?? this.router.url;
    return String(next).startsWith('/login') && goTo('/');
  }
}
