/*
 * Joins the overlay's services to the desktop's streams: log events go into the session's feed,
 * settings into the window, and the list's state comes back as the rows and highlights that the
 * page offers its template. The services are provided by the component, so each page instance has
 * its own set. In `start()` the tracker and list are renewed before any log event is followed, and
 * readiness is broadcast last.
 */
import { Component, computed, type ElementRef, inject, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown, chevronUp, lockClosed, settings } from 'ionicons/icons';
import { filter, interval, map, type Observable } from 'rxjs';
import { CardPanelComponent } from '#cards/components';
import { ArenaController, ArenaDataService } from '#desktop/core';
import { LogoComponent } from '#shell/menu';
import { Numbers } from '#util';
import { TransparentPage } from '../transparent-page';
import { hasType } from './overlay-labels';
import { OverlayList } from './overlay-list';
import { type CardRow, OverlayRows } from './overlay-rows';
import { OverlaySession } from './overlay-session';
import { OverlayWindow } from './overlay-window';

const CLOCK_INTERVAL = 150;

/** A setting in percent as a factor of at least 0.1. One that is not set is passed over. */
function factorOf(setting$: Observable<number | undefined>): Observable<number> {
  // An undefined setting becomes the text "undefined", parses to NaN and is dropped, so the factor
  // in use stays. 85 gives 0.85, while 5 is raised to 10 and gives 0.1.
  return setting$.pipe(
    map((value) => parseFloat(String(value))),
    filter((percent) => !Number.isNaN(percent)),
    map((percent) => Math.max(percent, 10) / 100),
  );
}

/** The deck tracker that lies over Arena. */
@Component({
  selector: 'app-arena-overlay',
  imports: [CardPanelComponent, IonIcon, LogoComponent],
  providers: [OverlayList, OverlayRows, OverlaySession, OverlayWindow],
  templateUrl: './arena-overlay-page.html',
  styleUrl: './arena-overlay-page.css',
})
export class ArenaOverlayPage extends TransparentPage {
  private readonly controller = inject(ArenaController);
  private readonly data = inject(ArenaDataService);
  private readonly content = viewChild.required<ElementRef<HTMLElement>>('content');

  protected readonly session = inject(OverlaySession);
  protected readonly list = inject(OverlayList);
  protected readonly window = inject(OverlayWindow);
  protected readonly sides = [
    { side: 'player', label: 'You:' },
    { side: 'opponent', label: 'Opp:' },
  ] as const;
  /**
   * A player's card disappears once `remaining` is 0. Only zero is left out, not negative counts:
   * in a draft pack -4 stands for a card of which no copy is owned.
   */
  protected readonly rows = computed(() => {
    const { cards, side } = this.list.shown();
    return cards
      .map((card) => ({ card, count: side === 'player' ? card.remaining : card.quantity }))
      .filter(({ count }) => count !== 0);
  });

  constructor() {
    super();
    addIcons({ chevronDown, chevronUp, lockClosed, settings });
  }

  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    this.session.feed.drop();
  }

  protected async start(): Promise<void> {
    const { bridge, controller, session, window } = this;
    await this.data.initializeDesktop();
    session.connection = await bridge.store()?.get('client.connection');
    // The page may have been left during the awaits above, and then nothing may be followed any
    // more.
    if (!this.isShown) return;
    session.restart();
    window.content = this.content().nativeElement;
    const resizing = <T>(stream: Observable<T>, apply: (value: T) => void) =>
      this.follow(stream, (value) => {
        apply(value);
        window.resize();
      });
    resizing(
      controller.onMaxBoundsChanged(),
      (max) => (window.height = max?.height || window.height),
    );
    resizing(factorOf(controller.onOverlayOpacityChanged()), window.opacity.set);
    resizing(factorOf(controller.onOverlayZoomChanged()), window.zoom.set);
    this.follow(interval(CLOCK_INTERVAL), () => session.refresh());
    this.follow(controller.onOverlayPaused(), (paused) => session.feed.setPaused(!!paused));
    this.follow(bridge.on('mtga-show-overlay-demo'), () => this.showDemo());
    // Events still held belong to the earlier reading, so they are dropped before the new tracker
    // takes over.
    this.follow(bridge.on('mtga-overlay-restarted'), () => {
      session.feed.drop();
      session.restart();
    });
    // A message without a quantity steps by one event.
    this.follow(bridge.on<{ quantity?: number }>('mtga-overlay-next-event'), (step) =>
      session.feed.step(Numbers.ensureInteger(step?.quantity, 1)),
    );
    this.follow(controller.onLogEventReceived(), (event) => session.feed.add(event));
    bridge.broadcast('mtga-overlay-ready');
  }

  protected isHighlighted({ arenaIds }: CardRow): boolean {
    // A row may stand for several printings, and one flashing id is enough to light it.
    return arenaIds.some((id) => this.list.highlighted().has(id));
  }

  protected colorFieldOf(card: CardRow): string {
    // Lands have no colours of their own under the game's rules, so their `colors` couldn't tell a
    // Forest from an Island.
    return hasType(card, 'Land') ? 'color_identity' : 'colors';
  }

  private showDemo(): void {
    const { list } = this;
    // The demo must not replace the cards of a running game or a list that already shows
    // something.
    if (list.tracker.currentGame?.isStarted() || !list.isEmpty()) return;
    void list.setNonLibraryCards(this.data.getArenaDatabase().getRandomCards(), {});
  }
}
