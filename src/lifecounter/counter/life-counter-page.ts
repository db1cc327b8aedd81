/*
 * Hosts a running game and ties the device to it for as long as the page lives. It provides the
 * state services for its gear, seats and overlay, so each visit starts with fresh ones. The
 * seating is computed from the number of players and the screen's orientation. The constructor
 * takes hold of the device first and then watches the game, leaving for the start page once there
 * is none.
 */
import { SwipeGestureService } from '#shell/menu';
import { Component, computed, DestroyRef, DOCUMENT, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { expandOutline } from 'ionicons/icons';
import { first, map, merge, observeOn, asapScheduler, startWith } from 'rxjs';
import { PlatformService } from '#core';
import { Haptics, type Shortcut, ShortcutsComponent, signalOf } from '#platform';
import { TemplateDetailComponent } from '#shell/frame';
import { KeepAwakeService } from '#shell/services';
import { DocumentEvents, MediaService, TooltipDirective } from '#ui';
import { isCommanderDamageDisplayed } from '../game/game-rules';
import { LifeCounterService } from '../game/life-counter-service';
import { LifeCounterNavigation } from '../life-counter-navigation';
import { CentreControlComponent } from './centre-control-component';
import { HelpComponent } from './overlay/help-component';
import { HintDirective } from './overlay/hint-directive';
import { OverlayComponent } from './overlay/overlay-component';
import { SeatComponent } from './seats/seat-component';
import { addingHalf, type Edge, type Orientation, seatingOf } from './seats/seat-layout';
import { ArmedAction } from './state/armed-action';
import { ChangeGroup } from './state/change-group';
import { CounterOverlay } from './state/counter-overlay';
import { GameControls } from './state/game-controls';
import { MinimizeWindow } from './state/minimize-window';
import { SeatControls } from './state/seat-controls';
import { GameTimer } from './timer/game-timer';

/**
 * Turns a rejected promise into a settled one. The browser may refuse fullscreen or wake requests,
 * and the counter works without them.
 */
const ignoreRefusal = () => undefined;

/** The counter itself: the seats, the gear between them, and the overlay. */
@Component({
  selector: 'app-life-counter',
  imports: [
    CentreControlComponent,
    HelpComponent,
    HintDirective,
    IonIcon,
    OverlayComponent,
    SeatComponent,
    ShortcutsComponent,
    TemplateDetailComponent,
    TooltipDirective,
  ],
  providers: [
    ArmedAction,
    ChangeGroup,
    CounterOverlay,
    GameControls,
    GameTimer,
    MinimizeWindow,
    SeatControls,
  ],
  templateUrl: './life-counter-page.html',
  styleUrl: './life-counter-page.css',
})
export class LifeCounterPage {
  private readonly service = inject(LifeCounterService);
  private readonly navigation = inject(LifeCounterNavigation);
  private readonly minimize = inject(MinimizeWindow);
  private readonly platform = inject(PlatformService);
  private readonly document = inject(DOCUMENT);
  private readonly life = inject(DestroyRef);
  /**
   * Lets the page end only a fullscreen mode that it asked for itself, not one that was on before.
   */
  private wentFullscreen = false;

  protected readonly controls = inject(SeatControls);
  protected readonly overlay = inject(CounterOverlay);
  protected readonly game = this.service.game;
  protected readonly closeTools = this.navigation.getCloseToolsFn();
  protected readonly fullscreenSupported =
    this.platform.isFullscreenSupported() && this.document.fullscreenEnabled;
  /**
   * The null stands in for a first resize, so there is an orientation from the start. A screen of
   * 390 by 844 is portrait, and a square one counts as landscape.
   */
  protected readonly orientation = signalOf(
    inject(MediaService)
      .whenResized()
      .pipe(
        startWith(null),
        map((): Orientation => (innerHeight > innerWidth ? 'portrait' : 'landscape')),
      ),
  );
  /**
   * Without a game this is 1, so the seating has a valid count until the page has been left.
   */
  private readonly numPlayers = computed(() => this.game()?.numPlayers ?? 1);
  protected readonly seating = computed(() => seatingOf(this.numPlayers(), this.orientation()));
  protected readonly commanderDamageDisplayed = computed(() => {
    const game = this.game();
    return !!game && isCommanderDamageDisplayed(game, this.service.modes());
  });
  protected readonly shortcuts: Shortcut[] = [
    {
      key: 'esc',
      label: 'Life Counter',
      description: 'Close',
      preventDefault: true,
      command: () => this.minimize.closeLifeCounter(),
    },
  ];

  /**
   * Both helper methods call inject() or takeUntilDestroyed() without arguments, which works only
   * in an injection context. They have to be called from here, not from a later hook or an event
   * handler.
   */
  constructor() {
    addIcons({ expandOutline });
    inject(Haptics).vibrate(500);
    this.holdDevice();
    this.leaveWithGame();
    if (this.game()?.players.length) this.service.track('display');
  }

  protected addingHalfOf(edge: Edge): Edge {
    // A lone player in landscape is a case of its own: at the bottom edge with the horizontal
    // layout, the adding half is then the left one instead of the right.
    const isAloneInLandscape = this.numPlayers() === 1 && this.orientation() === 'landscape';
    return addingHalf(edge, this.service.modes().controlLayout, isAloneInLandscape);
  }

  /** For the whole document: modals, sheets and toasts stand outside this page. */
  protected requestFullscreen(): void {
    // Set before the request is answered, so it may be true although the browser refused. That is
    // why the cleanup also looks at fullscreenElement.
    this.wentFullscreen = true;
    this.platform.requestFullscreen(this.document.documentElement).catch(ignoreRefusal);
  }

  /** Keeps the screen on and the swipe back off, and gives both back with the page. */
  private holdDevice(): void {
    const [keepAwake, swipeBack] = [inject(KeepAwakeService), inject(SwipeGestureService)];
    const events = inject(DocumentEvents);
    swipeBack.enable(false);
    // Asks once at the start and again at each click or touch, so a refused request gets another
    // chance with the user's next tap.
    merge(events.on('click'), events.on('touchstart'))
      .pipe(startWith(null), takeUntilDestroyed())
      .subscribe(() => void keepAwake.enable(false).catch(ignoreRefusal));
    this.life.onDestroy(() => {
      swipeBack.enable();
      keepAwake.enable().catch(ignoreRefusal);
      // The user may have left fullscreen in the meantime, and exitFullscreen() rejects when there
      // is nothing to leave.
      if (this.wentFullscreen && this.document.fullscreenElement) {
        this.document.exitFullscreen().catch(ignoreRefusal);
      }
    });
  }

  /** Goes to the start page once there is no game: from the first, after "RESET" or a sign-out. */
  private leaveWithGame(): void {
    // A null game and one without players both count as no game, and so does a stream that ends
    // without either, through the default value. The scheduler puts the navigation off until the
    // constructor has finished, even if the first value arrives synchronously. As
    // takeUntilDestroyed comes last, a page that is destroyed in between no longer navigates.
    this.service
      .loadGame$()
      .pipe(
        first((game) => !game?.players.length, null),
        observeOn(asapScheduler),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        // The reset comes before the navigation, and replaceUrl keeps the empty counter out of the
        // history, so "back" does not lead to it.
        this.service.reset();
        void this.navigation.toStart({ replaceUrl: true });
      });
  }
}
