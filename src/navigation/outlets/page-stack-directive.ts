import { DestroyRef, Directive, inject, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  ActivatedRoute,
  type ActivatedRouteSnapshot,
  createUrlTreeFromSnapshot,
  NavigationEnd,
  NavigationSkipped,
  PRIMARY_OUTLET,
  ResolveEnd,
  Router,
  type UrlTree,
} from '@angular/router';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { outletUrlOf, withoutOutlets } from './outlet-url';

type KeptPage = NonNullable<IonRouterOutlet['activatedView']>;

/** The outlets that belong to a page, and come back with it. */
const PAGE_OUTLETS = [PRIMARY_OUTLET, 'detail'];

function pageRouteOf(route: ActivatedRouteSnapshot): ActivatedRouteSnapshot {
  const child = route.children.find(({ outlet }) => outlet === PRIMARY_OUTLET);
  return child ? pageRouteOf(child) : route;
}

/**
 * Makes Ionic's page stack work beside named outlets and reused pages.
 *
 * The stack knows a page by the whole URL at which it was built, other outlets included. Left
 * alone, going back would rebuild a page whose detail has changed since, or return to the first
 * deck that a page showed instead of the last. This leans on the stack's inner workings, which is
 * why Ionic's version is pinned and the browser tests cover every case here.
 */
@Directive({ selector: 'ion-router-outlet[qvPageStack]' })
export class PageStackDirective {
  private readonly outlet = inject(IonRouterOutlet, { self: true });
  private readonly router = inject(Router);
  private readonly navController = inject(NavController);
  private readonly pages = new Set<KeptPage>();

  constructor() {
    this.outlet.stackWillChange.subscribe(({ enteringView }) => {
      this.keep(enteringView);
      this.keepPageBehindReplacedDetail();
    });
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (event instanceof ResolveEnd) this.expectReturnTo(pageRouteOf(event.state.root));
      if (event instanceof NavigationEnd) this.updateActivePage();
      // Only a change of page uses up the direction. A "root" that was left over would make the
      // next navigation drop every kept page.
      if (event instanceof NavigationEnd || event instanceof NavigationSkipped) {
        this.navController.consumeTransition();
      }
    });
    this.undoCancelledSwipes();
  }

  private keep(page: KeptPage): void {
    if (this.pages.has(page)) return;
    this.pages.add(page);
    page.ref.onDestroy(() => this.pages.delete(page));
  }

  /**
   * A page that takes the place of a form in the detail outlet replaces the form's URL. The stack
   * would drop the page that the form was opened on as well, and going back would pass over it. The
   * browser's history is written by now, so the stack alone reads the changed option.
   */
  private keepPageBehindReplacedDetail(): void {
    const navigation = untracked(this.router.currentNavigation);
    const left = navigation?.previousNavigation?.finalUrl;
    if (!navigation?.extras.replaceUrl || !left?.root.children['detail']) return;
    navigation.extras.replaceUrl = false;
    for (const page of this.pagesAt(left)) {
      page.url = this.router.serializeUrl(withoutOutlets(this.router.parseUrl(page.url), 'detail'));
    }
  }

  /** Gives the kept page of that path, if there is one, the URL that the stack will look for. */
  private expectReturnTo(route: ActivatedRouteSnapshot): void {
    const target = createUrlTreeFromSnapshot(route, ['.']);
    for (const page of this.pagesAt(target)) page.url = this.router.serializeUrl(target);
  }

  /** The kept pages with the path of that URL, whatever stands beside them. */
  private pagesAt(url: UrlTree): KeptPage[] {
    const path = outletUrlOf(url);
    return [...this.pages].filter((page) => outletUrlOf(this.router.parseUrl(page.url)) === path);
  }

  private updateActivePage(): void {
    const page = this.outlet.activatedView;
    if (!page) return;
    const { snapshot } = this.outlet.activatedRoute;
    const url = createUrlTreeFromSnapshot(snapshot, ['.']);
    for (const name of Object.keys(url.root.children)) {
      if (!PAGE_OUTLETS.includes(name)) delete url.root.children[name];
    }
    page.url = this.router.serializeUrl(url);
    // The page holds a copy of its route. Its links are built on the copy's snapshot, and with an
    // old one they would bring back the outlets of that time.
    page.ref.injector.get(ActivatedRoute).snapshot = snapshot;
  }

  /** A swipe back that is given up tells the page that it will leave, and never that it stayed. */
  private undoCancelledSwipes(): void {
    const listening = new AbortController();
    inject(DestroyRef).onDestroy(() => listening.abort());
    const on = (name: string, listener: (target: EventTarget | null) => void) =>
      this.outlet.nativeEl.addEventListener(name, ({ target }) => listener(target), {
        capture: true,
        signal: listening.signal,
      });

    let leaving: EventTarget | null = null;
    on('ionViewWillLeave', (page) => (leaving = page));
    on('ionViewDidLeave', () => (leaving = null));
    on('ionNavDidChange', () => {
      const stayed = leaving;
      leaving = null;
      if (stayed !== this.outlet.activatedView?.element) return;
      stayed.dispatchEvent(new CustomEvent('ionViewWillEnter'));
      stayed.dispatchEvent(new CustomEvent('ionViewDidEnter'));
    });
  }
}
