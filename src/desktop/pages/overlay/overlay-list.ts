import { computed, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { concatMap, EMPTY, ignoreElements, Subject, switchMap, timer } from 'rxjs';
import type {
  ArenaCardEntry,
  ArenaGame,
  GameStateProcessor,
  OverlayActionRequest,
  OverlayListOptions,
} from '#desktop/core';
import { ScopedTimer } from '#ui';
import {
  chanceLabels,
  countLabels,
  DRAFT_LABELS,
  hasType,
  type LabelRow,
  NON_LIBRARY_LABELS,
} from './overlay-labels';
import { type CardRow, OverlayRows } from './overlay-rows';
import { OverlayWindow } from './overlay-window';

export type Side = 'player' | 'opponent';

const ACTION_TIME = 1500;
const SHOW_TIME = 3500;
const HIGHLIGHT_TIME = 2000;
/** How long an open list may lag behind the game. */
const LAG = 1000;
/** A draft pack's quantities are the copies owned minus 4. */
const NOT_OWNED = -4;

interface Shown {
  cards: CardRow[];
  labels: LabelRow[];
  /** A draft pack counts as the opponent's side: it shows `quantity`, not `remaining`. */
  side: Side;
}

const NOTHING: Shown = { cards: [], labels: [], side: 'player' };

/** What the overlay lists, and whether it is open, pinned or flashing. */
@Injectable()
export class OverlayList {
  private readonly rows = inject(OverlayRows);
  private readonly window = inject(OverlayWindow);
  private readonly resets = new Subject<void>();
  private readonly actions = new Subject<OverlayActionRequest>();
  private readonly collapseState = new ScopedTimer();
  private readonly collapseRequest = new ScopedTimer();
  private readonly highlightEnd = new ScopedTimer();
  private readonly gameChange = new ScopedTimer();
  private readonly collapsed = signal(true);
  private readonly forceShow = signal(false);
  /** Rows are fetched, so an older request may finish after a newer one; only the newest shows. */
  private newestRequest = 0;
  private isBuilding = false;
  private focused = false;
  private collapseOnMouseLeave = false;

  /** Set by the session, anew for each reading of the log. */
  tracker!: GameStateProcessor;
  readonly shown = signal(NOTHING);
  readonly decklistHeader = signal<string | null>(null);
  readonly pinned = signal<Side | null>(null);
  /** The user's lock. */
  readonly forceCollapsed = signal(false);
  /** When each flashing card id stops flashing. */
  readonly highlighted = signal<ReadonlyMap<number, number>>(new Map());
  readonly isEmpty = computed(() => !this.shown().cards.length && !this.shown().labels.length);
  readonly isCollapsed = computed(
    () => this.isEmpty() || ((this.forceCollapsed() || this.collapsed()) && !this.forceShow()),
  );

  constructor() {
    // A reset drops the waiting actions: they would collapse the next match's list, or a draft's.
    this.resets
      .pipe(
        switchMap(() => this.actions.pipe(concatMap((request) => this.perform(request)))),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  requestOverlayAction(request: OverlayActionRequest): void {
    this.decklistHeader.set(null);
    this.actions.next(request);
  }

  resetOverlay(): void {
    this.newestRequest++;
    this.isBuilding = false;
    this.resets.next();
    this.collapseRequest.cancel();
    this.shown.set(NOTHING);
    this.decklistHeader.set(null);
    this.highlighted.set(new Map());
    this.pinned.set(null);
    this.window.hideCard();
  }

  setPinned({ pinned, seat }: { pinned: boolean; seat?: number }): void {
    this.pinned.set(pinned ? this.sideOf(seat) : null);
  }

  togglePinned(side: Side): void {
    this.pinned.update((pinned) => (pinned === side ? null : side));
  }

  toggleCollapsed(): void {
    this.forceCollapsed.update((locked) => !locked);
    // A list that was opened from a clock would otherwise stay open in spite of the lock.
    this.forceShow.set(false);
    this.setCollapsed(this.forceCollapsed());
  }

  onMouseEnterOverlay(): void {
    this.focused = true;
    this.collapseRequest.cancel();
  }

  onMouseLeaveOverlay(): void {
    this.focused = false;
    if (this.collapseOnMouseLeave) this.collapseIn(500);
  }

  /** Shows a side for as long as the pointer stays, even while locked. */
  async peek(side: Side): Promise<void> {
    if (!(await this.showSide(side, true)) || this.isEmpty()) return;
    this.collapseOnMouseLeave = true;
    this.setCollapsed(false);
  }

  async setDraftPackCards(
    picked: ArenaCardEntry[],
    pack: ArenaCardEntry[],
    options: OverlayListOptions,
  ): Promise<void> {
    this.decklistHeader.set('Your Collection:');
    await this.present(options, async () => {
      const pickedRows = await this.rows.build(picked);
      const cards = (await this.rows.build(pack, { showRemaining: true })).filter(
        (row) => row.quantity !== 0 && !(hasType(row, 'Basic') && row.quantity > NOT_OWNED),
      );
      const labels = options.labels ? countLabels(pickedRows, DRAFT_LABELS) : [];
      return { cards, labels, side: 'opponent' };
    });
  }

  /** Shows any list as the player's. */
  async setNonLibraryCards(list: ArenaCardEntry[], options: OverlayListOptions): Promise<void> {
    this.decklistHeader.set(null);
    if (!list.length) return;
    await this.present(options, async () => {
      const cards = await this.rows.build(list);
      const labels = options.labels ? countLabels(cards, NON_LIBRARY_LABELS) : [];
      return { cards: options.labelsOnly ? [] : cards, labels, side: 'player' };
    });
  }

  /** Follows the game in a list that stays open: no action asks for it when cards are milled. */
  onGameChanged(): void {
    if (this.isCollapsed() || this.gameChange.pending) return;
    this.gameChange.start(LAG, () => {
      const game = this.tracker.currentGame;
      if (!game || this.isCollapsed()) return;
      if (this.isBuilding) this.onGameChanged();
      else void this.show(() => this.listSide(this.shown().side, game));
    });
  }

  private perform({ collapse, collapseTimeout, seat, highlightIds }: OverlayActionRequest) {
    if (collapse) {
      this.collapseIn(collapseTimeout ?? 0);
      return EMPTY;
    }
    void this.showSide(this.sideOf(seat)).then((isShown) => {
      if (!isShown) return;
      this.setCollapsed(false);
      this.collapseIn(collapseTimeout ?? SHOW_TIME);
    });
    this.highlight(highlightIds);
    return timer(ACTION_TIME).pipe(ignoreElements());
  }

  private async showSide(side: Side, forceShow = false): Promise<boolean> {
    const game = this.tracker.currentGame;
    if (!game) return false;
    const isShown = await this.show(() => this.listSide(side, game));
    if (isShown) this.forceShow.set(forceShow);
    return isShown;
  }

  private async listSide(side: Side, game: ArenaGame): Promise<Shown> {
    const { tracker } = this;
    if (side === 'opponent') {
      return { cards: await this.rows.build(tracker.getOppDeck(game).main), labels: [], side };
    }
    const cards = await this.rows.build(game.deck.main, { byName: true });
    if (!tracker.currentGame?.isStarted()) return { cards, labels: [], side };
    tracker.updateProbabilities(cards);
    const library = game.getLibraryFor(tracker.getPlayerSeat());
    return { cards, labels: chanceLabels(cards, library.length), side };
  }

  private async present(options: OverlayListOptions, build: () => Promise<Shown>): Promise<void> {
    if (!(await this.show(build))) return;
    this.setCollapsed(!!options.collapse);
    this.highlight(options.highlightIds);
  }

  private async show(build: () => Promise<Shown>): Promise<boolean> {
    const request = ++this.newestRequest;
    this.isBuilding = true;
    try {
      const shown = await build();
      if (request !== this.newestRequest) return false;
      this.shown.set(shown);
      return true;
    } catch (error) {
      console.error('Error populating overlay', String(error));
      return false;
    } finally {
      if (request === this.newestRequest) this.isBuilding = false;
    }
  }

  /** A pinned side doesn't collapse, but is shown again. */
  private setCollapsed(collapsed: boolean): void {
    this.collapseState.start(50, () => {
      const pinned = this.pinned();
      if (collapsed && pinned) void this.showSide(pinned);
      else this.collapsed.set(collapsed);
      this.window.resize();
    });
  }

  private collapseIn(ms: number): void {
    this.collapseRequest.start(ms, () => {
      if (this.focused) return;
      this.forceShow.set(false);
      this.setCollapsed(true);
      if (this.highlighted().size) this.highlighted.set(new Map());
    });
  }

  /** Adds the ids, and drops those whose time is up. */
  private highlight(ids: readonly number[] = []): void {
    const now = Date.now();
    const ends = new Map([...this.highlighted()].filter(([, end]) => end > now));
    if (!ids.length && ends.size === this.highlighted().size && this.highlightEnd.pending) return;
    for (const id of ids) ends.set(Number(id), now + HIGHLIGHT_TIME);
    if (ends.size || this.highlighted().size) this.highlighted.set(ends);
    if (ends.size)
      this.highlightEnd.start(Math.min(...ends.values()) - now, () => this.highlight());
  }

  private sideOf(seat = 0): Side {
    return seat > 0 && seat === this.tracker.getOppSeat() ? 'opponent' : 'player';
  }
}
