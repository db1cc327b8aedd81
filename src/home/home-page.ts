/*
 * Shows the home page in two steps: the first screen is rendered at once, and a short timer begun
 * after that render sets the signal that marks it as drawn. The page owns the article feed and
 * tells it, on each Ionic enter and leave, whether it is in view, as Ionic keeps the page alive in
 * between. The state of the tutorial is read from and written to the content service, and the
 * guided tours are imported only when one is asked for.
 */
import { afterNextRender, Component, computed, inject, Injector, signal } from '@angular/core';
import { IonTitle } from '@ionic/angular/ion-title';
import { AppConstants, AuthService, PlatformService } from '#core';
import { ArticleFeed, ContentService } from '#news/core';
import {
  MasterDetailComponent,
  MasterDetailPage,
  NavHeaderComponent,
  ToolButtonsComponent,
} from '#shell/frame';
import { MenuService } from '#shell/menu';
import { RequestFailedComponent, ScopedTimer } from '#ui';
import { SectionsComponent } from './sections/sections-component';
import { SkeletonComponent } from './sections/skeleton-component';
import { QuickActionsComponent } from './welcome/quick-actions-component';
import { StartBarComponent } from './welcome/start-bar-component';
import { TutorialComponent } from './welcome/tutorial-component';

/** Lets the browser paint the first screen before the sections are fetched. */
const SECTIONS_DELAY = 25;

/** The dashboard that the application opens on. Its first screen waits for no request. */
@Component({
  selector: 'app-home',
  imports: [
    IonTitle,
    MasterDetailComponent,
    NavHeaderComponent,
    QuickActionsComponent,
    RequestFailedComponent,
    SectionsComponent,
    SkeletonComponent,
    StartBarComponent,
    ToolButtonsComponent,
    TutorialComponent,
  ],
  templateUrl: './home-page.html',
  styleUrl: './home-page.css',
})
export class HomePage extends MasterDetailPage {
  private readonly auth = inject(AuthService);
  private readonly content = inject(ContentService);
  private readonly injector = inject(Injector);
  private readonly menus = inject(MenuService);
  private readonly platform = inject(PlatformService);

  /**
   * Ends the text in a full stop whether or not it came with one: "Build decks" and "Build decks."
   * both become "Build decks.".
   */
  protected readonly description = AppConstants.APP_DESC.replace(/\.?$/, '.');
  protected readonly footerMode =
    this.platform.isInstalled() || this.platform.isMobileWeb() ? 'policy' : 'default';
  protected readonly isSignedIn = computed(() => this.auth.isAuthenticated());
  /**
   * Turns true once, SECTIONS_DELAY milliseconds after the first render, and is not set back when
   * the page is left.
   */
  protected readonly isDrawn = signal(false);
  protected readonly tutorialCollapsed = this.content.query.signal(
    ({ ui }) => ui.tutorialCollapsed,
  );
  protected readonly feed = new ArticleFeed();

  constructor() {
    super();
    const timer = new ScopedTimer();
    // Render callbacks run in a browser only, so in a render on a server the timer doesn't start
    // and `isDrawn` stays false.
    afterNextRender(() => timer.start(SECTIONS_DELAY, () => this.isDrawn.set(true)));
  }

  /**
   * Runs on every entry, also when Ionic brings back the living page, so what is done here has to
   * bear repeating.
   */
  override ionViewDidEnter(): void {
    super.ionViewDidEnter();
    void this.menus.enable(true, 'start');
    void this.menus.enable(true, 'end');
    this.feed.setInView(true);
  }

  override ionViewDidLeave(): void {
    super.ionViewDidLeave();
    this.feed.setInView(false);
  }

  collapseTutorial(tutorialCollapsed: boolean): void {
    this.content.updateUI({ tutorialCollapsed });
  }

  protected async explore(tour: 'content' | 'decks' | 'collection'): Promise<void> {
    const { HomeTours } = await import('./tours');
    // After the await there is no injection context left and `inject()` would throw, hence the
    // injector that was kept in a field.
    const tours = this.injector.get(HomeTours);
    if (tour === 'decks') await tours.startTourDecks();
    else if (tour === 'collection') await tours.startTourCollection();
    else await tours.startTourContent();
  }

  /** A browser doesn't fetch a failed script again before the page is loaded anew. */
  protected reload(): void {
    location.reload();
  }
}
