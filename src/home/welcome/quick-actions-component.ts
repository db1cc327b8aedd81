/*
 * Renders a row of six links from plain data, so a new tool is one more entry in quickActions. The
 * list is computed from the sign-in state, and the template gives an entry with an outlet a named
 * router link and the others an ordinary one. Both kinds of link draw the same "face" template,
 * icon and label. The frame's modes come in as inputs: mobile picks the direction of the page
 * transition, and narrow decides which layout class the bar gets.
 */
import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRouterLinkWithHref } from '@ionic/angular/ion-router-link';
import { addIcons } from 'ionicons';
import {
  gridOutline,
  newspaperOutline,
  podium,
  searchOutline,
  swapHorizontalOutline,
  timerOutline,
  trophyOutline,
} from 'ionicons/icons';
import { AuthService, PlatformService } from '#core';
import { type NamedOutlet, NamedRouterLinkWithHref } from '#navigation';

interface QuickAction {
  label: string;
  icon: string;
  /**
   * Go to namedRouterLink when there is an outlet and to routerLink when there is none. In the
   * second case the leading slash makes the path absolute, whatever page the bar stands on.
   */
  commands: string[];
  /** Without one the action leads to a page of the primary outlet. */
  outlet?: NamedOutlet;
  /**
   * Merged into the query parameters already in the address. Without it the handling is null, the
   * router's default.
   */
  query?: { segment: string };
}

/**
 * Each search tool opens the same commands in the same outlet, so the segment alone tells them
 * apart.
 */
function searchTool(label: string, icon: string, segment: string): QuickAction {
  return { label, icon, outlet: 'tools', commands: ['tools', 'search'], query: { segment } };
}

/**
 * Labels are the track keys of the template's loop, so they must stay unique. Signing in swaps
 * "Search" for "Recent" in the same place, which keeps the count at six for the two rows of three.
 */
function quickActions(isSignedIn: boolean): QuickAction[] {
  return [
    { label: 'Counter', icon: 'grid-outline', outlet: 'tools', commands: ['tools', 'life'] },
    isSignedIn
      ? searchTool('Recent', 'timer-outline', 'recent')
      : { label: 'Search', icon: 'search-outline', commands: ['/cards'] },
    searchTool('Trade', 'swap-horizontal-outline', 'trade'),
    searchTool('Rules', 'newspaper-outline', 'rules'),
    { label: 'Top-8', icon: 'podium', outlet: 'detail', commands: ['metagame', 'results-list'] },
    { label: 'Compete', icon: 'trophy-outline', commands: ['/tourneys'] },
  ];
}

/** The row of links to the tools. The class "tiles" gives each link a surface. */
@Component({
  selector: 'app-quick-actions',
  imports: [IonIcon, IonRouterLinkWithHref, NamedRouterLinkWithHref, NgTemplateOutlet, RouterLink],
  template: `
    <nav
      aria-label="Quick actions"
      [class]="layout()"
      [class.broken]="breakable() && narrow()"
      [class.ios]="isIos"
    >
      @for (action of actions(); track action.label) {
        <ng-template #face>
          <ion-icon aria-hidden="true" [name]="action.icon" />
          <span [class.q-screen-reader]="layout() === 'icon-only'">{{ action.label }}</span>
        </ng-template>
        @if (action.outlet) {
          <a
            [outlet]="action.outlet"
            [namedRouterLink]="action.commands"
            [queryParams]="action.query"
            [queryParamsHandling]="action.query ? 'merge' : null"
          >
            <ng-container [ngTemplateOutlet]="face" />
          </a>
        } @else {
          <a [routerLink]="action.commands" [routerDirection]="mobile() ? 'root' : 'forward'">
            <ng-container [ngTemplateOutlet]="face" />
          </a>
        }
      }
    </nav>
  `,
  styleUrl: './quick-actions-component.css',
})
export class QuickActionsComponent {
  /** These two are the frame's modes. */
  readonly mobile = input(false, { transform: booleanAttribute });
  readonly narrow = input(false, { transform: booleanAttribute });
  /**
   * Has an effect only while narrow is set. With "icon-only" the label stays in the page for
   * screen readers.
   */
  readonly narrowLayout = input<'icon-top' | 'icon-only'>('icon-only');
  /** Whether a narrow bar has two rows of three. */
  readonly breakable = input(false, { transform: booleanAttribute });

  private readonly auth = inject(AuthService);

  protected readonly isIos = inject(PlatformService).is('ios');
  protected readonly actions = computed(() => quickActions(this.auth.isAuthenticated()));
  /**
   * Doubles as the nav's CSS class. A wide bar gets "icon-start" whatever narrowLayout says, and a
   * narrow one with the default gets "icon-only".
   */
  protected readonly layout = computed(() => (this.narrow() ? this.narrowLayout() : 'icon-start'));

  constructor() {
    // Ionicons registers gridOutline as "grid-outline" too, the form the actions use. An icon that
    // is new in the list has to be added here as well.
    addIcons({ gridOutline, newspaperOutline, podium, searchOutline });
    addIcons({ swapHorizontalOutline, timerOutline, trophyOutline });
  }
}
