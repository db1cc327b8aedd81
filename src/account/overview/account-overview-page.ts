/*
 * Decides which account sections to show and feeds them from the core and shell services.
 * AccountForms and AccountActions are provided by the component itself, so each page instance gets
 * its own pair and form state isn't shared between instances. Observables of the access, install
 * and feedback services are turned into signals. On init the session is refreshed and the result
 * of a Firebase account link is checked. Section names pass through keyOf before they are looked
 * up in showOnly or hideByDefault.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { addIcons } from 'ionicons';
import { alertCircle, chevronForward, person } from 'ionicons/icons';
import { MasterDetailComponent, MasterDetailPage, NavHeaderComponent } from '#shell/frame';
import { NamedRouterLinkWithHref } from '#navigation';
import { AccessService, AuthService, Environment } from '#core';
import { FeedbackService, InstallService } from '#shell/services';
import { DayPipe, DebouncedClickDirective, NotificationBlockComponent } from '#ui';
import { AccountFieldComponent, FormMessagesComponent, oneAttempt } from '../forms';
import { injectSocialProviders } from '../login/social-providers';
import { AccountActions } from './account-actions';
import { AccountCredentialsComponent } from './account-credentials-component';
import { AccountForms } from './account-forms';
import { avatarOf } from './avatar-of';
import { PREFERENCE_LINKS } from './preference-links';

/**
 * Serves as the chat message and, URL-encoded, as the body of the mail, so both ways ask in the
 * same words.
 */
const DELETION_REQUEST = 'Hi, I need to delete this account. Can you take care of that for me?';

/** The signed-in user's own page: profile, ways of signing in, and what becomes of their data. */
@Component({
  selector: 'app-account-overview',
  imports: [
    AccountCredentialsComponent,
    AccountFieldComponent,
    DayPipe,
    DebouncedClickDirective,
    FormMessagesComponent,
    IonBadge,
    IonButton,
    IonIcon,
    IonTitle,
    MasterDetailComponent,
    NamedRouterLinkWithHref,
    NavHeaderComponent,
    NgTemplateOutlet,
    NotificationBlockComponent,
    RouterLink,
  ],
  providers: [AccountActions, AccountForms],
  templateUrl: './account-overview-page.html',
  styleUrls: ['../forms/forms.css', './account-section.css', './account-overview-page.css'],
})
export class AccountOverviewPage extends MasterDetailPage implements OnInit {
  /**
   * Section keys must stay upper case without outer spaces: keyOf normalises only the name asked
   * for, not the entries of the list it is looked up in.
   */
  static readonly SECTION_CREDENTIALS = 'SECTION_CREDENTIALS';
  static readonly SECTION_FULL_NAME = 'SECTION_FULL_NAME';
  static readonly SECTION_PROFILE = 'SECTION_PROFILE';
  static readonly SECTION_SOCIAL = 'SECTION_SOCIAL';
  static readonly SECTION_LOGOUT = 'SECTION_LOGOUT';

  /** Restricts the page to these sections. */
  readonly showOnly = input<readonly string[]>();
  /**
   * Left out of the unrestricted page. This list isn't consulted once showOnly has entries, so
   * naming such a section there brings it up.
   */
  readonly hideByDefault: readonly string[] = [AccountOverviewPage.SECTION_FULL_NAME];

  readonly forms = inject(AccountForms);
  readonly actions = inject(AccountActions);

  private readonly auth = inject(AuthService);
  private readonly access = inject(AccessService);

  protected readonly feedback = inject(FeedbackService);
  protected readonly installer = inject(InstallService);
  protected readonly user = this.auth.user;
  protected readonly providers = injectSocialProviders();
  protected readonly avatarOf = avatarOf;
  protected readonly updateProfile = oneAttempt(() => this.actions.updateProfile());
  protected readonly updateFullName = oneAttempt(() => this.actions.updateFullName());

  /**
   * Undefined until can$ first emits, which the filter below treats as no beta access.
   */
  protected readonly isBetaTester = toSignal(
    this.access.can$(this.access.actions.general.ACCESS_BETA),
  );
  protected readonly installOffer = toSignal(this.installer.installAvailable$);
  protected readonly isInstalled = toSignal(this.installer.appInstalled$);
  protected readonly hasChat = toSignal(this.feedback.enabled$);
  /** Takes the chat's place in a build that has none. Without either, the page itself deletes. */
  protected readonly deletionMail =
    Environment.SUPPORT_EMAIL &&
    `mailto:${Environment.SUPPORT_EMAIL}?body=${encodeURIComponent(DELETION_REQUEST)}`;

  /**
   * Recomputed when the permission changes. Without beta access the "storage" entry drops out, so
   * four of the five links remain.
   */
  protected readonly preferenceLinks = computed(() =>
    PREFERENCE_LINKS.filter(({ betaOnly }) => !betaOnly || this.isBetaTester()),
  );

  constructor() {
    super();
    addIcons({ alertCircle, chevronForward, person });
  }

  ngOnInit(): void {
    // Neither call is awaited, so the first rendering doesn't wait for them.
    void this.auth.refresh();
    void this.actions.checkFirebaseLinkAccountResult();
  }

  /**
   * An empty showOnly counts as none. With ['SECTION_LOGOUT'], " section_logout " is visible and
   * SECTION_PROFILE isn't; with no restriction, a name is visible unless it is blank or hidden by
   * default.
   */
  sectionIsVisible(section?: string): boolean {
    const key = keyOf(section);
    if (this.showOnly()?.length) return this.sectionIsRequested(key);
    return !!key && !this.hideByDefault.includes(key);
  }

  /**
   * Stays false for every name while showOnly is unset. The key from sectionIsVisible is
   * normalised a second time here, which doesn't change it.
   */
  sectionIsRequested(section?: string): boolean {
    return !!this.showOnly()?.includes(keyOf(section));
  }

  protected requestDeletion(): Promise<void> {
    return this.feedback.show({ message: DELETION_REQUEST });
  }
}

/**
 * An undefined name becomes the empty key.
 */
function keyOf(section = ''): string {
  return section.trim().toUpperCase();
}
