/*
 * Shows a start button, a changing phrase and a sign-up button in one bar. The click on "Start
 * here" depends on the frame: in mobile mode it opens the start menu, otherwise it calls login()
 * on the bar's own login button through the #signup reference. The phrases come from a timed
 * stream that is turned into a signal, and each new value replaces the phrase's element.
 */
import { booleanAttribute, Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronForward, rocket } from 'ionicons/icons';
import { MenuService } from '#shell/menu';
import { LoginButtonComponent } from '#shell/services';
import { NavFiltersComponent } from '#ui';
import { introText$ } from './intro-phrases';

/** The sticky bar that invites a visitor to sign up. */
@Component({
  selector: 'app-start-bar',
  imports: [IonIcon, LoginButtonComponent, NavFiltersComponent],
  template: `
    <qv-nav-filters [lines]="false" [background]="false">
      <button slot="start" type="button" (click)="mobile() ? menus.open('start') : signup.login()">
        <ion-icon name="rocket" aria-hidden="true" />
        Start here
        <ion-icon class="q-dim" name="chevron-forward" aria-hidden="true" />
      </button>
      <!-- Each phrase gets an element of its own, which fades in. -->
      @for (phrase of [introText()]; track phrase) {
        <span class="phrase">{{ phrase }}</span>
      }
      <qv-login-button #signup slot="end" initialMode="signup" />
    </qv-nav-filters>
  `,
  styles: `
    :host {
      display: block;
    }
    button {
      display: flex;
      align-items: center;
      gap: 6px;
      height: var(--q-control-touch);
      padding: 0;
      border-radius: var(--q-round-m);
      background: none;
      color: var(--q-text);
      font: inherit;
      font-size: var(--q-type-control);
      font-weight: var(--q-weight-strong);
    }
    .phrase {
      color: var(--q-text-2);
      font-size: clamp(var(--q-type-small), 2vw, var(--q-type-control));
      line-height: 1.2;
    }
    /* Large text leaves room for one button. This one only opens the menu. */
    @media (max-width: 16em) {
      button {
        display: none;
      }
    }
    @media (prefers-reduced-motion: no-preference) {
      .phrase {
        animation: q-fade-in 500ms;
      }
    }
  `,
})
export class StartBarComponent {
  /** Whether the frame is in its mobile mode, in which "Start here" opens the menu. */
  readonly mobile = input(false, { transform: booleanAttribute });

  protected readonly menus = inject(MenuService);
  /**
   * The first phrase arrives during the subscription, so the signal has a text before the first
   * render. The other six follow 5 seconds apart, which makes a run 30 seconds long. After three
   * runs, at 90 seconds, the stream completes and the signal keeps the last phrase. Destroying the
   * bar earlier ends the subscription and its timer.
   */
  protected readonly introText = toSignal(introText$());

  constructor() {
    addIcons({ chevronForward, rocket });
  }
}
