/*
 * Adds the page's own chrome to the detail handling it inherits: headers, tabs, footer, back
 * target, document title and scrolling to the top. Inputs, media queries, the route and the
 * keyboard state flow into computed signals that decide which parts appear and which scroll.
 * Whether the frame is enabled comes from DetailHost, and the "enabled" class and the title follow
 * it. The scroll element can be set only after the view exists, and the title and scroll gestures
 * act after a delay, so they look at the state again when they run.
 */
import { AsyncPipe, NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  input,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { Title } from '@angular/platform-browser';
import { ActivatedRoute, Router } from '@angular/router';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonMenuButton } from '@ionic/angular/ion-menu-button';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { map, of, switchMap, timer } from 'rxjs';
import { MenuService, NavMenuItemComponent } from '#shell/menu';
import { PortalContentComponent, PortalOutletComponent } from '#navigation';
import { AppConstants, Environment, inAppUrl, PlatformService } from '#core';
import {
  BackButtonElementDirective,
  BackgroundImageDirective,
  ContentElementDirective,
  hostElement,
  mediaSignal,
  NavFooterComponent,
  ScrollHintComponent,
  StickyHeaderComponent,
  TourStepDirective,
} from '#ui';
import { Timer } from '#util';
import { type BackTarget, backUrlOf, isTopLevelUrl } from '../frame-url';
import { FrameSlotComponent } from '../frame-slot-component';
import { ToolButtonsComponent } from '../header';
import { GESTURE_DELAY } from '../scrolling-frame';
import { SlotHolderDirective } from '../slot-holder-directive';
import { StraySlotsDirective } from '../stray-slots-directive';
import { COLUMN_SIZES, COLUMN_WIDTHS } from './column-grid';
import { ColumnSizeService } from './column-size-service';
import { DetailHost } from './detail-host';
import { EntryFocusDirective } from './entry-focus-directive';
import { PanelFocusDirective } from './panel-focus-directive';

/**
 * Shared by isMobile$ and isMobile, so that the stream and the signal switch at the same widths.
 */
const MOBILE = '<md, <=hsm';
/** The focus may only be on its way from one field to the next. */
const KEYBOARD_CLOSING_TIME = 20;

/**
 * The root of a main page: its content in the master column with headers, toolbars and footers
 * around it, and the detail page beside or above it. The page marks each child with a `slot`.
 */
@Component({
  selector: 'qv-master-detail',
  imports: [
    AsyncPipe,
    BackButtonElementDirective,
    BackgroundImageDirective,
    ContentElementDirective,
    FrameSlotComponent,
    IonBackButton,
    IonButtons,
    IonContent,
    IonFooter,
    IonMenuButton,
    IonRefresher,
    IonRefresherContent,
    IonTitle,
    IonToolbar,
    NavFooterComponent,
    NavMenuItemComponent,
    NgTemplateOutlet,
    EntryFocusDirective,
    PanelFocusDirective,
    PortalContentComponent,
    PortalOutletComponent,
    ScrollHintComponent,
    SlotHolderDirective,
    StickyHeaderComponent,
    StraySlotsDirective,
    ToolButtonsComponent,
    TourStepDirective,
  ],
  templateUrl: './master-detail-component.html',
  styleUrls: ['../frame.css', './master-detail-component.css'],
  encapsulation: ViewEncapsulation.None,
  host: {
    class: 'qv-master-detail ion-page',
    '[class.qv-master-detail--scroll-y]': 'scrollY()',
  },
})
export class MasterDetailComponent extends DetailHost {
  static readonly COLUMN_SIZES = COLUMN_SIZES;
  static readonly COLUMN_WIDTHS = COLUMN_WIDTHS;

  /** Where the back button leads when there is no earlier page and no "backURL" in the query. */
  readonly defaultBackURL = input<BackTarget>('/');
  /** The site's footer: true for desktop browsers only, "force" for everywhere. */
  readonly globalFooter = input<boolean | 'force'>(true);
  readonly globalFooterDisplayMode = input<'default' | 'contact' | 'legal' | 'policy'>('legal');
  readonly globalNav = input(true, { transform: booleanAttribute });
  readonly globalSearch = input(true, { transform: booleanAttribute });
  readonly expandMaster = input(false, { transform: booleanAttribute });
  readonly forceBackButton = input(false, { transform: booleanAttribute });
  /** Counts as top level whatever the URL, for a tab's page with a parameter: /metagame/modern. */
  readonly topLevel = input(false, { transform: booleanAttribute });
  /**
   * Only a request: hasTabs also looks at the keyboard, the URL and the window width.
   */
  readonly mobileTabs = input(false, { transform: booleanAttribute });
  readonly safeAreaTop = input(false, { transform: booleanAttribute });
  readonly safeAreaRight = input(false, { transform: booleanAttribute });
  readonly safeAreaBottom = input(false, { transform: booleanAttribute });
  readonly safeAreaLeft = input(false, { transform: booleanAttribute });
  readonly scrollHintEnabled = input(true, { transform: booleanAttribute });
  readonly scrollLockEnabled = input(true, { transform: booleanAttribute });
  /** False pins the page header; otherwise it scrolls away unless the screen is tall. */
  readonly scrollHeader = input<boolean | null>(null);
  /** False pins the mobile header while the page header scrolls. */
  readonly scrollMobileHeader = input<boolean | null>(null);
  readonly scrollFooter = input(false, { transform: booleanAttribute });
  readonly showTitle = input(true, { transform: booleanAttribute });

  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly platform = inject(PlatformService);
  private readonly navController = inject(NavController);
  private readonly nativeContent = viewChild.required<ElementRef<HTMLElement>>('master');
  /** What the scroll container holds, the page's header included. */
  readonly scrolledContent = viewChild<ElementRef<HTMLElement>>('scrolledContent');
  protected readonly menus = inject(MenuService);
  protected readonly grid = inject(ColumnSizeService).grid;

  readonly mode = this.platform.getMode();
  readonly isMobile$ = this.media.whenMedia(MOBILE);
  readonly isMobile = mediaSignal(MOBILE);
  /**
   * The parameters serve only as a trigger and their value is ignored; the URL is read from the
   * router each time they emit, the first time on subscription.
   */
  readonly isTopLevel$ = this.route.params.pipe(map(() => isTopLevelUrl(this.router.url)));
  private readonly hasTopLevelUrl = toSignal(this.isTopLevel$);
  /**
   * The input can only add to what the URL says: false leaves the decision to the URL and does not
   * deny top level.
   */
  readonly isTopLevel = computed(() => this.topLevel() || this.hasTopLevelUrl());

  /**
   * Null counts as yes here, since only false is compared. Null or true on a screen that is not
   * tall scrolls the header; on a tall screen it stays pinned even with true.
   */
  readonly isHeaderScrolling = computed(() => this.scrollHeader() !== false && !this.isTall());
  /**
   * The mobile header never scrolls while the page header is pinned, so scrollHeader set to false
   * pins both, whatever scrollMobileHeader says.
   */
  readonly isMobileHeaderScrolling = computed(
    () => this.isHeaderScrolling() && this.scrollMobileHeader() !== false,
  );

  private readonly query = toSignal(this.route.queryParamMap);
  /**
   * The first candidate that is neither null nor undefined wins: the query's "backURL" after
   * inAppUrl has judged it, then the page's default, then the root. The query value comes from the
   * address bar, so it must keep passing through inAppUrl.
   */
  readonly backURL = computed(
    () =>
      inAppUrl(this.query()?.get('backURL')) ??
      backUrlOf(this.router, this.defaultBackURL()) ??
      '/',
  );
  /**
   * toObservable emits from an effect, so subscribers hear of a change a little later than readers
   * of the signal, and several changes in a row arrive as one.
   */
  readonly backURL$ = toObservable(this.backURL);

  /**
   * Opening counts at once, closing only after 20 ms. If the keyboard reports closed at 0 ms and
   * open again at 10 ms, switchMap drops the pending timer and the value stays true, so the tabs
   * do not flash up between two fields.
   */
  private readonly isKeyboardOpen = toSignal(
    this.platform.keyboardIsActive$.pipe(
      switchMap((open) => (open ? of(true) : timer(KEYBOARD_CLOSING_TIME).pipe(map(() => false)))),
    ),
  );

  protected readonly hasRoomForNav = mediaSignal('<=md');
  protected readonly hasMobileHeader = computed(() => this.mobileHeader() && this.isMobile());
  /**
   * An undefined keyboard state, before the first report, counts as closed. Detail capability
   * begins at the md width, so tabs belong to narrower windows only.
   */
  protected readonly hasTabs = computed(
    () =>
      this.mobileTabs() && !this.isKeyboardOpen() && this.isTopLevel() && !this.isDetailCapable(),
  );
  /**
   * "force" is settled before the platform is asked. Plain true needs a desktop that is not
   * native, and false gives no footer anywhere.
   */
  protected readonly hasGlobalFooter = computed(() => {
    const wanted = this.globalFooter();
    return wanted === 'force' || (wanted && this.platform.isDesktop() && !this.platform.isNative());
  });

  constructor() {
    super();
    const { classList } = hostElement();
    // Not bound, since the bindings of a page that is leaving are no longer checked.
    this.isEnabled$.subscribe((isEnabled) => classList.toggle('enabled', isEnabled));
    classList.add(...this.platform.platforms().map((name) => `platform--${name}`));
    // Fetched here because inject() would throw inside the effect's callback, which runs outside
    // the injection context.
    const title = inject(Title);
    // Only the enabled frame writes the title, so a page kept alive in the background cannot
    // overwrite it. Being enabled again reruns the effect and brings the page's title back.
    effect(() => {
      if (!this.isEnabled()) return;
      // Dropping empty parts keeps a page without a name from starting its title with the
      // separator.
      const text = [this.name(), AppConstants.SITE_NAME].filter(Boolean).join(' | ');
      title.setTitle(Environment.production ? text : `[DEV] ${text}`);
    });
  }

  override ngAfterViewInit(): void {
    super.ngAfterViewInit();
    // The required view child throws when read before the view is there, so this cannot move to
    // the constructor.
    if (this.native()) this.setScrollElement(this.nativeContent().nativeElement);
  }

  scrollToTop({ delay = 0 } = {}): Promise<void> {
    return Timer.fn(() => {
      const element = this.scrollElement();
      // Checked after the delay, because the page may have been destroyed meanwhile. A missing
      // element or a scrollTop of 0 leaves nothing to do.
      if (this.life.destroyed || !element?.scrollTop) return;
      element.scrollTo({ top: 0, left: 0, behavior: 'smooth' });
    }, delay);
  }

  handleTitlePressed(event: Event): void {
    // A press that relay takes over ends here, without the default action below.
    if (this.relay(this.titlePresses, event)) return;
    void Timer.fn(() => {
      // Name and URL are read after the delay, so they describe the page as it is then. Both must
      // match to go to the root; otherwise the press scrolls to the top.
      const leadsHome = this.name() === 'Quivane' && this.isTopLevel();
      return void (leadsHome ? this.navController.navigateBack('/') : this.scrollToTop());
    }, GESTURE_DELAY);
  }

  protected scrollBack(): void {
    // Waits as long as a title press does before it scrolls.
    void this.scrollToTop({ delay: GESTURE_DELAY });
  }
}
