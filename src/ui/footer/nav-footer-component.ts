/*
 * Supplies the footer's template with the chosen mode, the sign-in state, the screen width and
 * fixed links. What can change arrives as signals, so the template follows a sign-in or a resize
 * by itself.
 */
import { booleanAttribute, Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { AppConstants, AuthService } from '#core';
import { DebouncedClickDirective } from '../directives';
import { mediaSignal } from '../media';
import { FOOTER_ACTIONS } from './footer-actions';

export type FooterDisplayMode = 'default' | 'contact' | 'legal' | 'policy';

/** The foot of a page: contact, links and small print, or some of them. */
@Component({
  selector: 'qv-nav-footer',
  imports: [DebouncedClickDirective, RouterLink],
  templateUrl: './nav-footer-component.html',
  styleUrl: './nav-footer-component.css',
  host: { class: 'qv-nav-footer' },
})
export class NavFooterComponent {
  /**
   * Other strings compile too; `string & {}` keeps the known modes in editor suggestions, which a
   * plain `string` would swallow.
   */
  readonly displayMode = input<FooterDisplayMode | (string & {})>('default');
  readonly showWizardsDisclaimer = input(true, { transform: booleanAttribute });
  readonly legalName = input(AppConstants.LEGAL_NAME);

  /**
   * Null where the token is not provided, so a use must allow for that as well as for a missing
   * `showNewMessage`.
   */
  protected readonly actions = inject(FOOTER_ACTIONS, { optional: true });
  protected readonly signedIn = toSignal(inject(AuthService).isAuthenticated$);
  protected readonly wide = mediaSignal('>md');
  protected readonly year = new Date().getFullYear();
  protected readonly articlesUrl = AppConstants.ARTICLES_URL;
  protected readonly shopUrl = AppConstants.SHOP_URL;
  /**
   * Fills two router outlets in one navigation, 'primary' and 'detail'.
   */
  protected readonly socialRoute = [
    '/',
    { outlets: { primary: ['account'], detail: ['preferences', 'social'] } },
  ];
}
