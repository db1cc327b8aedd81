/*
 * Handles a back press by trying one step after another until one of them has used it up: close an
 * overlay or outlet, ask the registered handlers, go back, go home, and finally open the menu or
 * exit. Each step but the last answers true when the press is spent, so their order is the order
 * of precedence. Between presses the service remembers when the last one counted, when the last
 * one reached the final step, and from which URL going back failed.
 */
import { DestroyRef, ErrorHandler, inject, InjectionToken, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { MenuController } from '@ionic/angular/menu-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import type { Unsubscribable } from 'rxjs';
import { APP_PLUGIN } from '#platform';
import { debugLog, Time } from '#util';
import { NamedOutletService } from '../outlets';
import {
  type BackButtonDecision,
  type BackButtonEvent,
  type BackHandler,
  createBackButtonEvent,
} from './back-button-event';
import { OverlaysService } from './overlays-service';

/** The support chat, which lies over everything and is the first to answer a back press. */
export const FEEDBACK_OVERLAY = new InjectionToken<{ visible(): boolean; hide(): unknown }>(
  'FEEDBACK_OVERLAY',
);

const BACK_DEBUG = false;
const REPEAT_TIME = 200;
const EXIT_TIME = 2000;

/** The only reaction to the hardware back button: each press undoes the one thing that is on top. */
@Service()
export class BackButtonService {
  private readonly log = debugLog(BACK_DEBUG, 'BACK:');
  private readonly router = inject(Router);
  private readonly platform = inject(Platform);
  private readonly navController = inject(NavController);
  private readonly menus = inject(MenuController);
  private readonly outlets = inject(NamedOutletService);
  private readonly overlays = inject(OverlaysService);
  private readonly feedback = inject(FEEDBACK_OVERLAY);
  private readonly app = inject(APP_PLUGIN);
  private readonly errors = inject(ErrorHandler);
  private readonly life = inject(DestroyRef);

  /**
   * A set keeps the order of registration, which is the order in which handlers are asked.
   */
  private readonly handlers = new Set<BackHandler>();
  private readiness?: Promise<void>;
  /**
   * Minus infinity makes the first press infinitely late, so it is neither a repeat nor a second
   * press.
   */
  private lastPress = -Infinity;
  private lastTimeBackPress = -Infinity;
  /** The URL from which going back was tried and led nowhere. */
  private lastUrl: string | null = null;

  init(): Promise<void> {
    return this.ready();
  }

  ready(): Promise<void> {
    // The promise is kept, so however often init and ready are called, the back button is
    // subscribed to once. A second subscription would handle each press twice.
    return (this.readiness ??= this.platform.ready().then(() => this.initBackButton()));
  }

  initBackButton(): void {
    this.platform.backButton.pipe(takeUntilDestroyed(this.life)).subscribe((press) => {
      // Outranks Ionic's own handlers. It returns nothing, since Ionic would ignore
      // all presses for as long as a promise is pending.
      press.register(Number.MAX_SAFE_INTEGER, () => undefined);
      // Nobody awaits this promise, so a failure has to be passed on here or it would end as an
      // unhandled rejection.
      this.handleBackButton().catch((error: unknown) => this.errors.handleError(error));
    });
  }

  async handleBackButton(source?: Event): Promise<void> {
    this.log('pressed at', this.router.url);
    // An ignored press does not move lastPress. With presses at 0, 150 and 210 ms, the second is
    // dropped and the third counts.
    if (Time.ageOf(this.lastPress) < REPEAT_TIME) return this.log('ignored a repeat');
    this.lastPress = Date.now();

    if (await this.closeTopmost()) return this.log('closed what was on top');
    if (await this.isCancelledByHandler(source)) return this.log('cancelled by a handler');
    if (await this.stepBack()) return this.log('went back');
    if (await this.goHome()) return this.log('went home');
    await this.openMenuOrExit();
  }

  registerBackHandler(handler?: BackHandler | null): Unsubscribable {
    // A handler that is already registered gets an empty unsubscribe, so only the first
    // registration can remove it.
    if (!handler || this.handlers.has(handler)) return { unsubscribe: () => undefined };
    this.handlers.add(handler);
    return { unsubscribe: () => void this.handlers.delete(handler) };
  }

  async createDelegateEvent(
    source?: Event | null,
    type?: string,
    callbacks?: Partial<BackButtonDecision>,
  ): Promise<BackButtonEvent> {
    return createBackButtonEvent(source, type, callbacks);
  }

  private async closeTopmost(): Promise<boolean> {
    if (this.feedback.visible()) {
      await this.feedback.hide();
      return true;
    }
    // The tools open above the detail sheet, so they go before it.
    const except = this.outlets.isActive('tools') ? this.outlets.getModalElement() : null;
    if (await this.overlays.closeModals({ incremental: true, except })) return true;
    // Tools come before detail, and only the first active outlet is closed, which leaves the other
    // for the next press.
    const outlet = (['tools', 'detail'] as const).find((name) => this.outlets.isActive(name));
    if (outlet) await this.outlets.close({ outlet });
    return !!outlet;
  }

  private async isCancelledByHandler(source?: Event): Promise<boolean> {
    const event = createBackButtonEvent(source, 'back-button-clicked');
    // Works on a copy, since handlers may come and go while one is awaited; a new one is first
    // asked at the next press.
    for (const handler of [...this.handlers]) {
      // The return value is not read, only whether the event was cancelled by the time the handler
      // is done. All handlers share one event, so once one has called proceed, a later cancel has
      // no effect.
      await handler.handle(event);
      if (event.defaultPrevented) return true;
    }
    return false;
  }

  private async stepBack(): Promise<boolean> {
    const from = this.router.url;
    // Going back has already failed from here, so the press moves on to the next step without
    // trying again.
    if (this.lastUrl === from) return false;
    this.lastUrl = from;
    await this.navController.pop();
    // Whether the step succeeded is judged by the URL alone. If it is unchanged, lastUrl stays set
    // to it.
    if (this.router.url === from) return false;
    this.lastUrl = null;
    return true;
  }

  /** Answers false at home, which is "/" or the page to which "/" leads. */
  private async goHome(): Promise<boolean> {
    // The query is cut off, so "/?a=1" counts as home too.
    const path = () => this.router.url.split('?')[0];
    const from = path();
    if (from === '/') return false;
    const arrived = await this.navController.navigateRoot('/');
    // The path is the same for one of two reasons. If the navigation arrived, "/" leads to this
    // very page, so this is home and the menu's turn. If it did not, leaving was refused, and true
    // ends the press there.
    if (path() === from) return !arrived;
    this.lastUrl = null;
    return true;
  }

  private async openMenuOrExit(): Promise<void> {
    // Compared before the time is overwritten, or every press would look like a second one. Only
    // presses that get this far count: two at 0 and 1200 ms exit, two at 0 and 2000 ms do not.
    const isSecondPress = Time.ageOf(this.lastTimeBackPress) < EXIT_TIME;
    this.lastTimeBackPress = Date.now();
    if (isSecondPress) await this.app.exitApp();
    if (!(await this.menus.isOpen('primary'))) await this.menus.open('primary');
  }
}
