/*
 * Watches whether the visitor is signed in and admitted to the beta, and acts on it while the page
 * is in view. Entering subscribes to `state$`; an admitted user starts two timers in a row that
 * end in a navigation, and a waiting one has a request tag sent. Leaving, destroying or entering
 * again goes through `stop`, which ends the subscription, the timer and the progress bar together.
 */
import { Component, computed, inject, type OnDestroy } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { NavController } from '@ionic/angular/nav-controller';
import { combineLatest, debounceTime, distinctUntilChanged, map, type Subscription } from 'rxjs';
import { MasterDetailComponent, MasterDetailPage } from '#shell/frame';
import { EnableMenusGuard, LogoComponent } from '#shell/menu';
import { type CanComponentDeactivate, RequestProgress } from '#navigation';
import {
  AccessService,
  AuthService,
  getQueryParam,
  inAppUrl,
  TrackingService,
  UsersClient,
} from '#core';
import { LoginButtonComponent, LoginController } from '#shell/services';
import { ignoreCancel, NavFooterComponent, ScopedTimer } from '#ui';

const REQUEST_TAG = 'request-2020-beta-site';
const QUIET_MS = 100;
const WELCOME_MS = 2000;
/** Lets the progress bar run out. */
const FAREWELL_MS = 300;

/** The door to a closed beta: lets testers through, and notes everybody else's request. */
@Component({
  selector: 'app-splash',
  imports: [
    IonButton,
    LoginButtonComponent,
    LogoComponent,
    MasterDetailComponent,
    NavFooterComponent,
  ],
  templateUrl: './splash-page.html',
  styleUrl: './splash-page.css',
})
export class SplashPage extends MasterDetailPage implements CanComponentDeactivate, OnDestroy {
  private readonly auth = inject(AuthService);
  private readonly login = inject(LoginController);
  private readonly access = inject(AccessService);
  private readonly users = inject(UsersClient);
  private readonly tracking = inject(TrackingService);
  private readonly progress = inject(RequestProgress);
  private readonly menus = inject(EnableMenusGuard);
  private readonly router = inject(Router);
  private readonly redirect = new ScopedTimer();
  private following?: Subscription;
  private finishProgress?: () => void;

  /**
   * Emits nothing until both sources have a value. Without a sign-in the result is `visitor`,
   * whatever the access check says.
   */
  private readonly state$ = combineLatest([
    this.auth.isAuthenticated$,
    this.access.can$(this.access.actions.general.ACCESS_BETA),
  ]).pipe(
    map(([signedIn, admitted]) => (signedIn ? (admitted ? 'admitted' : 'waiting') : 'visitor')),
  );

  protected readonly navigation = inject(NavController);
  protected readonly state = toSignal(this.state$);
  protected readonly email = computed(() => this.auth.user()?.local.email);

  constructor() {
    super();
    this.preventEnable();
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // A page can be entered again without having been destroyed, so an earlier subscription has to
    // go before a new one is made.
    this.stop();
    // Sign-in and access can change one after the other, so a tester may pass through `waiting` on
    // the way to `admitted`. Only a state that holds for 100 ms counts, which keeps such a tester
    // from being noted as a request.
    this.following = this.state$
      .pipe(debounceTime(QUIET_MS), distinctUntilChanged())
      .subscribe((state) => {
        if (state === 'admitted') this.letThrough();
        if (state === 'waiting') this.noteRequest();
      });
  }

  /** A page that was left lives on, and must not pull the user away from the next one. */
  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    this.stop();
  }

  ngOnDestroy(): void {
    this.stop();
  }

  canDeactivate(): Promise<boolean> {
    return this.menus.canDeactivate();
  }

  async logout(): Promise<void> {
    // Read before the logout, after which there may be no user left to take the role from.
    const role = this.auth.getUser()?.role;
    await this.login
      .confirmLogout()
      .then(() => this.auth.logout())
      .then(() => this.track('logout', role), ignoreCancel);
  }

  private letThrough(): void {
    // Going from `admitted` to `visitor` and back gets past `distinctUntilChanged`. The welcome
    // under way then goes on, since signing out does not cancel it.
    if (this.redirect.pending) return;
    // The target is fixed now, while the URL still has its query; anything `inAppUrl` turns down
    // becomes `/`.
    const origin = inAppUrl(getQueryParam('originURL', this.router.url)) ?? '/';
    this.finishProgress = this.progress.start();
    this.redirect.start(WELCOME_MS, () => {
      this.finishProgress?.();
      this.redirect.start(FAREWELL_MS, () => {
        this.stop();
        void this.navigation.navigateRoot(origin);
      });
    });
  }

  private noteRequest(): void {
    const user = this.auth.getUser();
    // The state is up to 100 ms old by now, so the user is looked up afresh.
    if (!user) return;
    this.users.tagUserIfRequired(user, REQUEST_TAG).subscribe();
    this.track('requested', user.role);
  }

  /**
   * Also runs before anything was started, and again after the progress bar has been finished, so
   * each step here must bear being repeated.
   */
  private stop(): void {
    this.following?.unsubscribe();
    this.redirect.cancel();
    this.finishProgress?.();
  }

  private track(event: string, role?: string): void {
    void this.tracking.track(event, { category: 'beta-access', label: role });
  }
}
