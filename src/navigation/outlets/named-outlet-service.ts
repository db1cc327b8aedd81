import {
  computed,
  type ElementRef,
  inject,
  Service,
  type Signal,
  signal,
  untracked,
} from '@angular/core';
import {
  type ActivatedRoute,
  isActive,
  NavigationEnd,
  type NavigationExtras,
  Router,
  type UrlTree,
} from '@angular/router';
import {
  BehaviorSubject,
  distinctUntilChanged,
  filter,
  map,
  merge,
  type Observable,
  startWith,
  Subject,
} from 'rxjs';
import { debugLog } from '#util';
import { isPlainClick } from './is-plain-click';
import {
  getOutletUrl,
  NAMED_OUTLET_DEBUG,
  type NamedOutlet,
  namedOutletCommands,
  outletUrlOf,
  PATH_SUBSET,
  type RouteCommands,
} from './outlet-url';
import { whenIdle } from './when-idle';

export interface NamedOutletOptions extends NavigationExtras {
  outlet?: NamedOutlet | null;
}

type CompleteOptions = NamedOutletOptions & { outlet: NamedOutlet; relativeTo: ActivatedRoute };
type ByOutlet<T> = Partial<Record<NamedOutlet, T>>;

const DETAIL = 'detail';

/** Clears what the tools read in the query. */
const NO_TOOLS_QUERY = { focus: null, route: null, segment: null, term: null };

/** Opens and closes the outlets beside the main one, and knows which of them hold a page. */
@Service()
export class NamedOutletService {
  static readonly DETAIL_OUTLET_NAME = DETAIL;

  private readonly log = debugLog(NAMED_OUTLET_DEBUG, 'NOS:');
  private readonly router = inject(Router);
  private readonly updated = new BehaviorSubject(null);
  private readonly opened = new Subject<NamedOutlet>();
  private readonly states = signal<ByOutlet<boolean>>({});
  private readonly roots: ByOutlet<ElementRef<Element>> = {};
  private readonly modals = new BehaviorSubject<ByOutlet<HTMLIonModalElement | null>>({});
  private readonly surroundings: ByOutlet<Signal<string>> = {};
  private readonly pendingCloses = new Map<NamedOutlet, Promise<boolean>>();

  /** Fires at once, and then whenever an outlet gains or loses a page. */
  readonly updated$ = this.updated.asObservable();

  /** Names the outlet that shows what `navigate` asked for, also if it did so before. */
  readonly opened$ = this.opened.asObservable();

  /** Shows a route in an outlet; no commands clear it. The other outlets stay as they are. */
  async navigate(commands?: RouteCommands | null, options?: NamedOutletOptions): Promise<boolean> {
    const { outlet, relativeTo, queryParams, fragment, ...behaviour } = this.mergeDefaults(options);
    this.log('navigate', outlet, commands);
    const target = this.createUrlTree(commands, options);
    const hasNavigated = await this.router.navigateByUrl(target, behaviour);
    const url = outletUrlOf(target, outlet);
    if (url && url === getOutletUrl(this.router, outlet)) this.opened.next(outlet);
    return hasNavigated;
  }

  /** Lets the outlet's modal slide away, if it has one, and then empties the outlet. */
  close(options?: NamedOutletOptions): Promise<boolean> {
    const complete = this.mergeDefaults(options);
    this.log('close', complete.outlet);
    const pending = this.pendingCloses.get(complete.outlet) ?? this.dismissAndClear(complete);
    this.pendingCloses.set(complete.outlet, pending);
    return pending;
  }

  /**
   * For links of a side page that lead to the main outlet: call it along with the navigation. As a
   * sheet, the side page would cover what they show. A panel beside the main outlet stays.
   */
  uncoverMain(event?: Event): void {
    if (event && !isPlainClick(event)) return;
    const options = { replaceUrl: true, queryParamsHandling: 'preserve' } as const;
    if (this.getModalElement()) void this.close(options);
  }

  /** Reactive: a template or a computed value that calls this follows the outlet. */
  isActive(outlet: NamedOutlet = DETAIL): boolean {
    return this.states()[outlet] ?? false;
  }

  isActive$(outlet?: NamedOutlet): Observable<boolean> {
    return this.updated$.pipe(map(() => this.isActive(outlet)));
  }

  isInOutlet(element: ElementRef<Node> | null | undefined, outlet: NamedOutlet = DETAIL): boolean {
    return !!element && !!this.roots[outlet]?.nativeElement.contains(element.nativeElement);
  }

  getActiveRouteUrl(): string {
    return this.router.url;
  }

  isRouteActive(commands: RouteCommands, options?: NamedOutletOptions): boolean {
    return untracked(isActive(this.createUrlTree(commands, options), this.router, PATH_SUBSET));
  }

  isRouteActive$(commands: RouteCommands, options?: NamedOutletOptions): Observable<boolean> {
    // The outlet itself stays active while one page of an area follows another.
    const navigated$ = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
    return merge(this.updated$, navigated$).pipe(
      map(() => this.isRouteActive(commands, options)),
      startWith(false),
    );
  }

  /** The URL that `navigate` would go to from where the router is now. */
  createUrlTree(commands?: RouteCommands | null, options?: NamedOutletOptions): UrlTree {
    const { outlet, ...extras } = this.mergeDefaults(options);
    const target = namedOutletCommands(extras.relativeTo, outlet, commands);
    // The page below the tools keeps the rest of the query, which may hold its open entry.
    if (outlet === 'tools' && !extras.queryParamsHandling) {
      extras.queryParams = { ...NO_TOOLS_QUERY, ...extras.queryParams };
      extras.queryParamsHandling = 'merge';
    }
    return this.router.createUrlTree(target, extras);
  }

  /** Reactive: all of the URL that a page opened in this outlet leaves as it is. */
  getSurroundings(outlet?: NamedOutlet | null): string {
    const url = (this.surroundings[outlet || DETAIL] ??= computed(() => {
      this.router.lastSuccessfulNavigation();
      return this.router.serializeUrl(this.createUrlTree([], { outlet }));
    }));
    return url();
  }

  getRootRoute(): ActivatedRoute {
    return this.router.routerState.root;
  }

  mergeDefaults(options: NamedOutletOptions = {}): CompleteOptions {
    return {
      ...options,
      outlet: options.outlet || DETAIL,
      relativeTo: options.relativeTo ?? this.getRootRoute(),
    };
  }

  _setActive(active: boolean, outlet: NamedOutlet, element?: ElementRef<Element>): void {
    this.log(active ? 'activated' : 'deactivated', outlet);
    this.setRootElement(outlet, element);
    this.states.update((states) => ({ ...states, [outlet]: active }));
    this.updated.next(null);
  }

  setRootElement(outlet: NamedOutlet, element?: ElementRef<Element>): void {
    this.roots[outlet] = element;
  }

  getModalElement(outlet: NamedOutlet = DETAIL): HTMLIonModalElement | null {
    return this.modals.value[outlet] ?? null;
  }

  setModalElement(outlet: NamedOutlet, modal: HTMLIonModalElement | null = null): void {
    this.modals.next({ ...this.modals.value, [outlet]: modal });
  }

  isModal$(outlet: NamedOutlet = DETAIL): Observable<boolean> {
    return this.modals.pipe(
      map((modals) => !!modals[outlet]),
      distinctUntilChanged(),
    );
  }

  isDetailModal(modal: Element): boolean {
    return Object.values(this.modals.value).some((registered) => registered === modal);
  }

  private async dismissAndClear(options: CompleteOptions): Promise<boolean> {
    const { outlet } = options;
    const closed = this.getPageUrls(outlet);
    await Promise.resolve();
    const modal = this.getModalElement(outlet);
    if (modal) {
      await modal.dismiss().catch(() => false);
      // What was tapped in the modal or, while it slid away, on the page below may still be loading.
      await whenIdle(this.router);
    }
    this.pendingCloses.delete(outlet);
    if (modal && !closed.includes(getOutletUrl(this.router, outlet))) return true;
    return this.navigate([], options);
  }

  /** The page that the outlet shows, and the one that a running navigation brings to it. */
  private getPageUrls(outlet: NamedOutlet): (string | undefined)[] {
    const shown = getOutletUrl(this.router, outlet);
    const target = untracked(this.router.currentNavigation)?.extractedUrl;
    return [shown, (target && outletUrlOf(target, outlet)) ?? shown];
  }
}
