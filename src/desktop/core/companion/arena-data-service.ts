/*
 * Takes the tracker's log events and played records and sees that they are saved for the right
 * account and in the right order. processMTGAEvent looks up an event's type in two tables: the
 * types in one wait until their burst is over, those in the other are handled at once. Events,
 * draft picks, games and matches sent to the back end go through a queue instead. Log handlers and
 * queued saves carry the abort signal of their time, which clear() triggers at sign-out.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import type { Observable } from 'rxjs';
import { DesktopBridgeService, getQueryParam } from '#core';
import { MenuService } from '#shell/menu';
import { ThemeService } from '#ui';
import { TaskQueue } from '#util';
import { ArenaController } from '../arena-controller';
import {
  accountOf,
  ArenaCardDatabase,
  type ArenaDraftPick,
  type ArenaEvent,
  type ArenaGameRecord,
  type ArenaLogEvent,
  type ArenaMatchRecord,
  type ArenaTables,
  type TrackerStorage,
} from '../tracker';
import { ArenaEventService } from './arena-event-service';
import { CompanionSaves, type SaveContext } from './companion-saves';
import { assertMatchId, CompanionStores } from './companion-stores';

/** Arena repeats its data in bursts, of which only the last event is saved. */
const QUIET_TIME = 5000;

/**
 * The payload is typed never so that handlers with different payloads fit into one map. The
 * event's type is thus all that ties a payload to its handler; the compiler does not check it.
 */
type Handler = (saves: CompanionSaves, payload: never, context: SaveContext) => unknown;

/**
 * Only the last payload of a burst reaches these handlers, so a type belongs here only if its
 * newest event makes the earlier ones superfluous.
 */
const DEBOUNCED = new Map<string, Handler>([
  ['client.detailed-logs', (saves, status) => saves.handleDetailedLogs(status)],
  ['user.account', (saves, _, context) => saves.associateAccount(context)],
  ['user.decks', (saves, decks, context) => saves.saveUserDecks(decks, context)],
  ['user.deck-updated', (saves, deck, context) => saves.saveUserDeck(deck, context)],
  ['user.collection', (saves, cards, context) => saves.saveUserCollection(cards, context)],
  ['user.inventory', (saves, inventory, context) => saves.saveUserInventory(inventory, context)],
  ['user.rank', (saves, info, context) => saves.saveUserRankInfo(info, context)],
  ['user.rank-detail', (saves, detail, context) => saves.saveUserRankDetail(detail, context)],
]);

const saveDeltas: Handler = (saves, list, context) => saves.saveUserInventoryDeltas(list, context);

/**
 * Each of these events counts by itself. Two deltas within five seconds must both be saved, and
 * the debounce would drop the first.
 */
const IMMEDIATE = new Map<string, Handler>([
  ['user.inventory.postmatch', saveDeltas],
  ['user.inventory-delta', saveDeltas],
  ['code.redeem.success', (saves, code, context) => saves.saveRedeemedCode(code, context)],
  ['user.wildcard.redeem', (saves, cards, context) => saves.saveRedeemedWildcards(cards, context)],
]);

/**
 * Keeps what Arena's log says about the user. A window that shows the overlay without "embedded"
 * is the main window: only it saves the user's data, follows navigation requests and offers "Quit".
 */
@Service()
export class ArenaDataService implements TrackerStorage {
  private readonly bridge = inject(DesktopBridgeService);
  private readonly controller = inject(ArenaController);
  private readonly stores = inject(CompanionStores);
  private readonly saves = inject(CompanionSaves);
  private readonly events = inject(ArenaEventService);
  private readonly menus = inject(MenuService);
  private readonly themes = inject(ThemeService);
  private readonly router = inject(Router);
  private readonly life = inject(DestroyRef);
  /** In the log's order, or an event that had to wait would replace its newer state. */
  private readonly played = new TaskQueue();
  private readonly timers = new Map<string, ReturnType<typeof setTimeout>>();
  /**
   * Replaced after each abort, because an aborted controller can't be reset and would stop the
   * next account's saves as well.
   */
  private untilSignOut = new AbortController();
  private initialized?: Promise<void>;
  private database?: ArenaCardDatabase;
  /**
   * The account that the log named last. Events that name none are saved for it.
   */
  private account?: string;

  constructor() {
    this.life.onDestroy(() => this.cancelWaiting());
  }

  /** Acts once per window. */
  initializeDesktop(): Promise<void> {
    // Read at the call and not after the wait, so that a navigation in between can't change the
    // answer.
    const isEmbedded = !!getQueryParam('embedded');
    // The promise itself is kept, so a second call during start-up gets the same one and no stream
    // is subscribed to twice.
    return (this.initialized ??= this.bridge.ready().then(() => {
      if (!this.bridge.isDesktopShell()) return;
      this.themes.addTheme('electron');
      if (isEmbedded) return;
      this.initMainWindow();
      this.menus.registerQuitHandler(this);
    }));
  }

  /** Empty outside the desktop shell. The first call blocks until the shell has answered. */
  getArenaDatabase(): ArenaCardDatabase {
    if (this.database) return this.database;
    const start = performance.now();
    const tables = this.bridge.sendToMainSync<ArenaTables | null>('get-arena-db');
    console.log('Loaded ArenaDB in', (performance.now() - start) / 1000, 'seconds');
    return (this.database = new ArenaCardDatabase(tables ?? {}));
  }

  processMTGAEvent(event: ArenaLogEvent): void {
    if (!event?.payload) return;
    const { type } = event;
    const handler = DEBOUNCED.get(type) ?? IMMEDIATE.get(type);
    if (!handler) return;
    // Comes before the account is read below, so that an event which names an account is saved for
    // that one and not for its predecessor.
    this.setArenaAccount(accountOf(event));
    // Copied now, because a sign-in or sign-out may replace both fields before a timer fires. The
    // handler must keep the account and the signal under which its event arrived.
    const { account, untilSignOut } = this;
    const [database, date] = [this.getArenaDatabase(), event.timestamp?.date];
    const context = { account, database, date, signal: untilSignOut.signal };
    const run = () => handler(this.saves, event.payload as never, context);
    if (IMMEDIATE.has(type)) return void this.attempt(type, run);
    // The id gives each deck a timer of its own; without it an update of deck "b" would cancel
    // that of deck "a". The account in the key keeps two users' bursts apart in the same way.
    const deckId = type === 'user.deck-updated' ? (event.payload as { id?: string }).id : '';
    this.debounce(`${type} ${account} ${deckId}`, run);
  }

  async quit(): Promise<void> {
    await this.bridge.ready();
    this.bridge.sendToMain('app-quit');
  }

  /** For a sign-out: drops what waits to be saved, and empties the desktop shell's stores. */
  async clear(): Promise<void> {
    // Runs before the first await, so no timer can fire while the bridge or the stores keep this
    // method waiting.
    this.cancelWaiting();
    this.account = undefined;
    await this.bridge.ready();
    if (!this.bridge.isDesktopShell()) return;
    console.log('Deauthenticated: CLEARING STORAGE');
    await this.stores.clear();
  }

  getArenaAccount() {
    return this.stores.getAccount();
  }

  getUserRank() {
    return this.stores.get('rank');
  }

  getUserMatch(id: string) {
    return this.stores.getMatch(id);
  }

  getMatchHistory() {
    return this.stores.getMatchHistory();
  }

  getUserCollection() {
    return this.stores.follow('collection');
  }

  getUserInventory() {
    return this.stores.follow('inventory');
  }

  getUserDecks() {
    return this.stores.follow('decks');
  }

  onMyArenaUpdate(): Observable<unknown> {
    return this.bridge.on('update-my-arena');
  }

  saveEvent(event: ArenaEvent, account?: string): Promise<void> {
    // The request takes its account from the callback, since the argument may be undefined.
    return this.save(account, (id) => this.events.saveEvent(id, event));
  }

  saveDraftPick(event: ArenaEvent, pick: ArenaDraftPick, account?: string): Promise<void> {
    // The pick is copied to carry the account in its body too, which leaves the caller's object as
    // it was.
    return this.save(account, (arenaUserId) =>
      this.events.saveDraftPick(arenaUserId, event.id, { ...pick, arenaUserId }),
    );
  }

  saveGame(eventId: string, matchId: string, game: ArenaGameRecord, account?: string) {
    return this.save(account, (id) => this.events.saveGame(id, eventId, matchId, game));
  }

  saveMatch(eventId: string, match: ArenaMatchRecord, account?: string): Promise<void> {
    return this.save(account, (id) => this.events.saveMatch(id, eventId, match));
  }

  /** Keeps a match on the desktop shell's disk. */
  saveUserMatch(match: ArenaMatchRecord): void {
    // Checked here and not in the timer, where the error would only be logged and the caller would
    // not learn of it.
    assertMatchId(match.id);
    this.debounce(`match ${match.id}`, () => this.stores.saveMatch(match));
  }

  private initMainWindow(): void {
    const { controller } = this;
    // Ends each subscription with this service. The DestroyRef is passed in because this runs
    // after an asynchronous wait, when there is no injection context to take it from.
    const follow = <T>(stream: Observable<T>, handle: (value: T) => void) =>
      stream.pipe(takeUntilDestroyed(this.life)).subscribe(handle);
    // Makes the blocking call at start-up, so that the first log event doesn't have to wait for
    // it.
    this.getArenaDatabase();
    follow(controller.onLogEventReceived(), (event) => this.processMTGAEvent(event));
    follow(controller.onMainNavigation(), ({ path }) => void this.router.navigateByUrl(path));
    follow(controller.onUpdateAvailable(), () => console.log('Update available'));
    follow(controller.onUpdateProgress(), ({ percent }) => console.log('Update progress', percent));
    follow(controller.onUpdateDownloaded(), () => console.log('Update downloaded'));
  }

  /** At once, since the events that follow it in the log belong to this account. */
  private setArenaAccount(arenaUserId: string | undefined): void {
    if (!arenaUserId) return;
    this.account = arenaUserId;
    void this.stores.setSetting('user.account', { arenaUserId });
  }

  private save(account: string | undefined, request: (account: string) => Observable<unknown>) {
    // Taken before the save is queued. If it were read when the save's turn comes, a save queued
    // before a sign-out would get the new controller's signal and still go out.
    const { signal } = this.untilSignOut;
    return this.played.run(() => this.saves.save({ account, signal }, request));
  }

  private debounce(key: string, run: () => unknown): void {
    // Each repetition starts the wait anew, so the save comes five seconds after the last event of
    // a burst. As the delay is the same for all keys, timers fire in the order in which they were
    // last set: a deck list is saved before a deck that was updated after it.
    clearTimeout(this.timers.get(key));
    const whenQuiet = () => {
      // Removed before the handler runs, so the map holds only timers that are still to fire.
      this.timers.delete(key);
      void this.attempt(key, run);
    };
    this.timers.set(key, setTimeout(whenQuiet, QUIET_TIME));
  }

  /** The log may hold anything, so a handler's failure is no error of the application. */
  private async attempt(what: string, run: () => unknown): Promise<void> {
    try {
      // The await brings a rejected promise into the catch as well; without it only a direct throw
      // would be caught.
      await run();
    } catch (error) {
      console.error('Could not save', what, String(error));
    }
  }

  private cancelWaiting(): void {
    for (const timer of this.timers.values()) clearTimeout(timer);
    this.timers.clear();
    // Reaches the saves that clearing timers can't: handlers already running and records still in
    // the queue.
    this.untilSignOut.abort();
    this.untilSignOut = new AbortController();
  }
}
