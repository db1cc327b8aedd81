/*
 * Turns one menu item, given whole or as single inputs, into a link or a button. The values settle
 * in one item, whose fields that may arrive over time are unwrapped into signals; from these
 * follow the target, the href, the active state and the colours. A page URL wins over a detail,
 * and either wins over the action. A click runs through activate, which navigates to the same
 * target that the href shows.
 */
import { LocationStrategy, NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { isActive, type Params, Router, type UrlTree } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import {
  isPlainClick,
  NamedOutletService,
  outletUrlOf,
  PATH_SUBSET,
  type RouteCommands,
  urlTreeToCommands,
} from '#navigation';
import { latestOf } from './latest-of';
import type { Eventual, MenuItem } from './menu-item';
import { MenuService } from './menu-service';

/** Ionic's colour names as colours of a text. Any other takes the colour of the menu. */
const TEXT_COLORS: Record<string, string> = {
  primary: 'var(--q-lamp-text)',
  secondary: 'var(--q-lamp-text)',
  success: 'var(--q-up)',
  warning: 'var(--q-warn)',
  danger: 'var(--q-down)',
  medium: 'var(--q-text-3)',
};

/**
 * The path "/" is part of every URL, so home would always look active if it were matched as a
 * subset.
 */
const HOME_MATCH = { ...PATH_SUBSET, paths: 'exact' } as const;

/** One entry of a side menu or tab bar: a link, a link into a named outlet, or a button. */
@Component({
  selector: 'qv-nav-menu-item',
  imports: [IonIcon, NgTemplateOutlet],
  templateUrl: './nav-menu-item-component.html',
  styleUrl: './nav-menu-item-component.css',
  host: { '[class.condensed]': 'condensed()', '[hidden]': '!isShown()', '[attr.title]': 'null' },
})
export class NavMenuItemComponent {
  readonly title = input<MenuItem['title']>();
  readonly icon = input<MenuItem['icon']>();
  readonly iconMode = input<MenuItem['iconMode']>();
  readonly iconClass = input<string>();
  readonly color = input<MenuItem['color']>();
  readonly labelColor = input<string>();
  readonly class = input<string>();
  readonly url = input<MenuItem['url']>();
  /**
   * Read directly and not through the item, so it also applies when a config is given.
   */
  readonly queryParams = input<Eventual<Params | null | undefined>>();
  /**
   * This default holds for the single inputs only; a config without a direction navigates
   * "forward".
   */
  readonly urlDirection = input<MenuItem['urlDirection']>('root');
  readonly skipLocationChange = input(false, { transform: booleanAttribute });
  readonly detail = input<MenuItem['detail']>();
  readonly detailOutlet = input<MenuItem['detailOutlet']>('detail');
  readonly action = input<MenuItem['action']>();
  readonly disabled = input<MenuItem['disabled']>();
  readonly when = input<MenuItem['when']>();
  /**
   * Counts beside a config as well: the menu stays open if either of the two says false.
   */
  readonly closeMenu = input<boolean | undefined>(true);
  readonly condensed = input(false, { transform: booleanAttribute });
  readonly slot = input<MenuItem['slot']>();
  /** The whole entry at once, in place of the single inputs. */
  readonly config = input<MenuItem | null>();

  private readonly router = inject(Router);
  private readonly location = inject(LocationStrategy);
  private readonly navController = inject(NavController);
  private readonly menus = inject(MenuService);
  private readonly outlets = inject(NamedOutletService);

  /**
   * Keeps the last entry when config turns null, so the display does not fall back to the single
   * inputs. Those count only as long as no config has been given.
   */
  private readonly record = linkedSignal<MenuItem | null | undefined, MenuItem | undefined>({
    source: this.config,
    computation: (config, previous) => config ?? previous?.value,
  });

  /**
   * A config is taken whole: a field it lacks is not filled from the input of the same name.
   */
  protected readonly item = computed<MenuItem>(
    () =>
      this.record() ?? {
        title: this.title(),
        icon: this.icon(),
        iconMode: this.iconMode(),
        iconClass: this.iconClass(),
        color: this.color(),
        labelColor: this.labelColor(),
        class: this.class(),
        url: this.url(),
        urlDirection: this.urlDirection(),
        skipLocationChange: this.skipLocationChange(),
        detail: this.detail(),
        detailOutlet: this.detailOutlet(),
        action: this.action(),
        disabled: this.disabled(),
        when: this.when(),
        closeMenu: this.closeMenu(),
      },
  );

  protected readonly label = latestOf(() => this.item().title);
  protected readonly iconName = latestOf(() => this.item().icon);
  protected readonly isDisabled = latestOf(() => this.item().disabled);
  private readonly colorName = latestOf(() => this.item().color);
  private readonly page = latestOf(() => this.item().url);
  private readonly detailCommands = latestOf(() => this.item().detail);
  private readonly query = latestOf(this.queryParams);
  private readonly isWanted = latestOf(() => this.item().when ?? true);

  /**
   * An entry with neither label nor icon stays hidden, even if its condition holds.
   */
  protected readonly isShown = computed(() => this.isWanted() && (this.label() || this.iconName()));
  protected readonly opensDetail = computed(() => !this.page() && !!this.detailCommands());

  /** A target holds the other outlets as they are, so every navigation changes it. */
  private readonly target = computed(() => {
    // Read for its dependency alone, so that the target is built again after each successful
    // navigation; the value is not used.
    this.router.lastSuccessfulNavigation();
    const page = this.page();
    const detail = this.detailCommands();
    if (page) return this.urlTreeOf(page);
    return detail && this.outlets.createUrlTree(detail, { outlet: this.item().detailOutlet });
  });

  protected readonly href = computed(() => {
    const target = this.target();
    return target && this.location.prepareExternalUrl(this.router.serializeUrl(target));
  });

  protected readonly isActive = computed(() => {
    const target = this.target();
    if (!target) return false;
    // A page stays the current place whatever its side panel shows.
    const wanted = this.opensDetail() ? target : `/${outletUrlOf(target) ?? ''}`;
    return isActive(wanted, this.router, wanted === '/' ? HOME_MATCH : PATH_SUBSET)();
  });

  protected readonly iconColor = computed(() => this.textColor(this.colorName()));
  protected readonly labelTextColor = computed(() => this.textColor(this.item().labelColor));

  protected activate(event: Event): void {
    const target = this.target();
    // A click on a link that is not plain is left to the browser, which handles the href itself;
    // without a target there is nothing to follow.
    if (target && !isPlainClick(event)) return;
    // Comes before the disabled check, so that a plain click on a disabled link does not make the
    // browser follow the href.
    event.preventDefault();
    if (this.isDisabled()) return;

    const { action, closeMenu, skipLocationChange, urlDirection } = this.item();
    if (closeMenu !== false && this.closeMenu() !== false) void this.menus.close('start');
    if (!target) {
      action?.();
      return;
    }
    // Ionic applies the direction to the navigation that follows, so it has to be set first. A
    // detail leaves it alone.
    if (!this.opensDetail()) this.navController.setDirection(urlDirection ?? 'forward');
    void this.router.navigateByUrl(target, { skipLocationChange });
  }

  /**
   * Given parameters replace those of a string URL as a set: "/cards?s=date" with q=elf becomes
   * "/cards?q=elf", while null or undefined keeps s=date. The string is parsed and then rebuilt
   * from commands, so that the tree also holds the other outlets as they are.
   */
  private urlTreeOf(url: RouteCommands | string): UrlTree {
    if (typeof url !== 'string') {
      return this.router.createUrlTree(url, { queryParams: this.query() });
    }
    const tree = this.router.parseUrl(url);
    const queryParams = this.query() ?? tree.queryParams;
    return this.router.createUrlTree(urlTreeToCommands(tree), { queryParams });
  }

  /**
   * While its detail is open, an entry gives up its own colour; a page entry keeps it even when
   * active.
   */
  private textColor(name: string | null | undefined): string | undefined {
    return name && !(this.opensDetail() && this.isActive()) ? TEXT_COLORS[name] : undefined;
  }
}
