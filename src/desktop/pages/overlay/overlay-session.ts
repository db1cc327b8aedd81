/*
 * Passes log events from the feed to the tracker, whose calls to `controls` come back as changes
 * to the list and the window. Whether such a call gets through depends on `replay`, which is set
 * while an old log is read, and for some calls on whether the feed is paused. The tracker is kept
 * in the list and replaced by `restart()`, so it has to be looked up there at each use.
 */
import { inject, Injectable, signal } from '@angular/core';
import { DesktopBridgeService } from '#core';
import {
  ArenaCardDatabase,
  ArenaDataService,
  type ArenaLogEvent,
  GameStateProcessor,
  type OverlayControls,
} from '#desktop/core';
import { equal, Time } from '#util';
import { LogFeed } from './log-feed';
import { OverlayList } from './overlay-list';
import { OverlayWindow } from './overlay-window';

export interface PriorityClock {
  /** Such as "1:30". */
  text: string;
  hasPriority: boolean;
}

/** Feeds the log to the tracker, and passes its wishes on to the list unless an old log replays. */
@Injectable()
export class OverlaySession {
  private readonly bridge = inject(DesktopBridgeService);
  private readonly data = inject(ArenaDataService);
  private readonly list = inject(OverlayList);
  private readonly window = inject(OverlayWindow);
  private replay = false;
  private shouldShow = false;

  private readonly controls: OverlayControls = {
    requestOverlayAction: (request) => {
      // Held back even while stepping, unlike the calls that ask `isRacing()`: each action that
      // shows a side occupies the queue for 1.5 s, so those of a replay would pile up.
      if (!this.replay) this.list.requestOverlayAction(request);
    },
    resetOverlay: () => this.list.resetOverlay(),
    setPinned: (pin) => {
      if (!this.isRacing()) this.list.setPinned(pin);
    },
    showOverlay: (show) => {
      // Noted even while racing, so that `endReplay()` can apply the last wish once.
      this.shouldShow = show;
      if (!this.isRacing()) this.window.setVisible(show);
    },
    setDraftPackCards: (picked = [], pack = [], options) => {
      if (!this.isRacing()) void this.list.setDraftPackCards(picked, pack, options);
    },
  };

  readonly feed = new LogFeed((event) => this.handle(event));
  readonly deckName = signal<string | undefined>(undefined);
  /** Null unless a game has started. */
  readonly clocks = signal<{ player: PriorityClock; opponent: PriorityClock } | null>(null, {
    equal,
  });
  /** The payload of the last "client.connected" event. */
  connection: unknown;

  constructor() {
    // The list needs a tracker from the start. This one works on a fresh database until the page
    // has initialized the data service and restarts.
    this.restart(new ArenaCardDatabase());
  }

  /** Begins anew, with a tracker that knows nothing. */
  restart(database = this.data.getArenaDatabase()): void {
    this.list.tracker = new GameStateProcessor(database, this.data, this.controls);
    // The reset also makes the list listen for actions, which it doesn't do before its first one.
    this.list.resetOverlay();
  }

  /** Reads the clocks and the deck's name. The page redraws only if one of them has changed. */
  refresh(): void {
    const { tracker } = this.list;
    const clockOf = (seat: number) => ({
      text: Time.dhms(tracker.getPriorityTime(seat, !this.feed.paused) / 1000),
      hasPriority: seat > 0 && tracker.getPrioritySeat() === seat,
    });
    this.deckName.set(tracker.getDeckName());
    this.clocks.set(
      tracker.currentGame?.isStarted()
        ? { player: clockOf(tracker.getPlayerSeat()), opponent: clockOf(tracker.getOppSeat()) }
        : null,
    );
  }

  /** Whether an old log is rushing by. One that is stepped through may show its states. */
  private isRacing(): boolean {
    // Live events never count as racing, paused or not.
    return this.replay && !this.feed.paused;
  }

  private handle(event: ArenaLogEvent): void {
    const { type, payload } = event;
    if (type === 'log-read-started') {
      console.log('REPLAY LOG');
      this.replay = true;
      this.shouldShow = false;
      // The feed isn't dropped here, because the events waiting behind this one belong to the log
      // that is starting. The marker itself doesn't reach the tracker.
      return this.restart();
    }
    if (type === 'log-read-complete') return this.endReplay();
    // Comes before the tracker handles the event, so the printed turn and match are those that the
    // event finds.
    if (this.feed.paused) this.describe(event);
    if (type === 'client.connected' && payload) {
      this.connection = payload;
      // Stored so that the page can restore the connection when it starts next, without waiting
      // for another such event.
      void this.bridge.store()?.set('client.connection', payload);
    }
    if (type === 'user.collection') this.list.tracker.setCollection(payload);
    this.list.tracker.mtgaEventReceived(this.replay, event);
    if (!this.replay && type === 'event.game-state-messages') this.list.onGameChanged();
  }

  private endReplay(): void {
    // A completion without a start, or a second one, leaves the window as it is.
    if (!this.replay) return;
    console.log('REPLAY COMPLETE');
    this.replay = false;
    this.window.setVisible(this.shouldShow);
  }

  private describe({ number, type, label, timestamp, payload }: ArenaLogEvent): void {
    const { tracker } = this.list;
    console.groupCollapsed('MTGA Event', number, type, label);
    console.log('[Game time:', tracker.getSecondsInGame(), ']', timestamp?.date);
    console.log(JSON.stringify(payload));
    console.log('Match', tracker.currentMatch.id, 'turn', tracker.currentGame?.turnNumber);
    console.groupEnd();
  }
}
