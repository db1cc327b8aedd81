/*
 * Takes the user data that Arena's log reports, completes its cards from the card database and
 * passes it on. Requests for an account go through `send`, which finds the account and stops at a
 * sign-out; `save` adds a message to the main window. Collection, inventory, rank and the full
 * deck list are stored locally first, whereas a single deck is sent first. Rank changes meet in
 * `changeRank`, because two different events each bring a part of the rank.
 */
import { inject, Service } from '@angular/core';
import { firstValueFrom, fromEvent, type Observable, takeUntil } from 'rxjs';
import { AuthService, DesktopBridgeService } from '#core';
import {
  ArenaAccountService,
  ArenaCollectionService,
  ArenaDecksService,
  type ArenaPlayerStats,
  newArenaPlayerStats,
} from '#decks/core';
import { TaskQueue } from '#util';
import { type ArenaCardDatabase, type ArenaCardEntry, type ArenaDeck, listOf } from '../tracker';
import { ArenaInventoryService } from './arena-inventory-service';
import { ArenaProvider } from './arena-provider';
import { ArenaRankService } from './arena-rank-service';
import { ArenaStoreService } from './arena-store-service';
import { CompanionStores } from './companion-stores';
import { populateArenaCardList, populateDecks } from './complete-cards';
import { type RankDetail, type RankInfo, seasonOf, withRankInfo, withRankSteps } from './ranks';

/** What held when a log event came, which may be some seconds before it is saved. */
export interface SaveContext {
  /** The Arena account that the log had last named. */
  account?: string;
  database: ArenaCardDatabase;
  /** The log time of the event. */
  date?: string;
  /** Aborted by a sign-out. */
  signal: AbortSignal;
}

/**
 * The part of the context that a request needs, so that `send` and `save` also serve callers
 * without a card database.
 */
type Sender = Pick<SaveContext, 'account' | 'signal'>;
type CardList = { cards?: ArenaCardEntry[] };

/** Writes each kind of the user's data to the desktop shell's store, and then to the back end. */
@Service()
export class CompanionSaves {
  private readonly auth = inject(AuthService);
  private readonly bridge = inject(DesktopBridgeService);
  private readonly stores = inject(CompanionStores);
  private readonly provider = inject(ArenaProvider);
  private readonly accounts = inject(ArenaAccountService);
  private readonly collections = inject(ArenaCollectionService);
  private readonly decks = inject(ArenaDecksService);
  private readonly inventory = inject(ArenaInventoryService);
  private readonly ranks = inject(ArenaRankService);
  private readonly shop = inject(ArenaStoreService);
  /** Decks are saved in the log's order, or an older list would replace a deck updated since. */
  private readonly deckSaves = new TaskQueue();

  /** Sends a request for the account, and says whether there was one to send it for. */
  async send(sender: Sender, request: (account: string) => Observable<unknown>): Promise<boolean> {
    // The stored account steps in only if the log had named none when the event came.
    const account = sender.account ?? (await this.stores.getAccount())?.arenaUserId;
    // The signal has to be checked after the wait above: one that is already aborted fires no
    // further "abort" event, so `takeUntil` alone would let the request go out.
    if (!account || sender.signal.aborted) return false;
    const signOut = fromEvent(sender.signal, 'abort');
    // Takes the first answer only. The default covers a request that ends without one, as it does
    // on a sign-out; a request that fails still rejects.
    await firstValueFrom(request(account).pipe(takeUntil(signOut)), { defaultValue: null });
    // False if the sign-out came during the request, so that `save` doesn't announce it.
    return !sender.signal.aborted;
  }

  /** Like `send`, and then tells the main window. */
  async save(sender: Sender, request: (account: string) => Observable<unknown>): Promise<void> {
    if (await this.send(sender, request)) this.updateMyArena();
  }

  updateMyArena(...args: unknown[]): void {
    this.bridge.send('mainwindow', 'update-my-arena', ...args);
  }

  handleDetailedLogs({ enabled }: { enabled?: boolean }): void {
    console.log('Updating detailed logs status', enabled);
    this.provider.updateDetailedLoggingEnabled(!!enabled);
  }

  async associateAccount(context: SaveContext): Promise<void> {
    if (!this.auth.getUserId()) return console.log('not associating arena account.');
    await this.send(context, (id) => this.accounts.associateArenaAccount(id));
  }

  async saveUserDecks(received: ArenaDeck[], context: SaveContext): Promise<void> {
    if (!Array.isArray(received)) throw new Error('The decks are no list.');
    const decks = populateDecks(context.database, received);
    await this.deckSaves.run(async () => {
      // Checked when the turn comes, as earlier deck saves may have held this one up past a
      // sign-out. Without it, the old user's decks would be written to disk again.
      if (context.signal.aborted) return;
      // Arena's list may be empty by mistake, but never lacks a single deck.
      await this.stores.update('decks', () => (decks.length ? decks : undefined));
      await this.save(context, (id) => this.decks.saveDecks(id, { arenaUserId: id, decks }));
    });
  }

  /**
   * Works in the opposite order to `saveUserDecks`: the stored list changes only after the back
   * end was reached, so a failed request leaves it as it was.
   */
  saveUserDeck(deck: ArenaDeck & { id: string }, context: SaveContext): Promise<void> {
    return this.deckSaves.run(async () => {
      const wasSent = await this.send(context, (id) => this.decks.saveDeck(id, deck));
      if (!wasSent || context.signal.aborted) return;
      await this.stores.update('decks', (stored) => {
        // A deck that isn't in the stored list is not added to it; `undefined` makes `update`
        // write nothing.
        if (!stored?.some(({ id }) => id === deck.id)) return undefined;
        // Fields that the new deck lacks keep their stored values: if only `main` comes with the
        // id, the stored name stays.
        const merged = stored.map((one) => (one.id === deck.id ? { ...one, ...deck } : one));
        return populateDecks(context.database, merged);
      });
      // Called here and not through `save`, because the window should hear of the deck only once
      // the stored list has it.
      this.updateMyArena();
    });
  }

  async saveUserCollection(received: ArenaCardEntry[], context: SaveContext): Promise<void> {
    if (!Array.isArray(received)) throw new Error('The collection is no list.');
    const cards = populateArenaCardList(context.database, received);
    // Stored before sending, so the collection is on disk even if the request then fails.
    await this.stores.update('collection', () => cards);
    await this.save(context, (id) =>
      this.collections.saveCollection(id, { arenaUserId: id, cards }),
    );
  }

  async saveUserInventory(inventory: object, context: SaveContext): Promise<void> {
    await this.stores.update('inventory', () => inventory);
    await this.save(context, (id) => this.inventory.saveInventory(id, inventory));
  }

  async saveUserInventoryDeltas(
    changes: { added?: CardList; aetherized?: CardList }[],
    context: SaveContext,
  ): Promise<void> {
    // A change without such a list keeps it undefined instead of getting an empty one.
    const complete = (list?: CardList) =>
      list && { ...list, cards: populateArenaCardList(context.database, list.cards) };
    // Deltas have no local record and go to the back end only. `recorded` is the log time, not the
    // time of sending, which may be later.
    const deltas = listOf(changes).map((change) => ({
      ...change,
      recorded: context.date,
      added: complete(change.added),
      aetherized: complete(change.aetherized),
    }));
    await this.save(context, (id) => this.inventory.saveInventoryDeltas(id, deltas));
  }

  saveUserRankInfo(info: RankInfo, context: SaveContext): Promise<void> {
    return this.changeRank(context, (stats) => withRankInfo(stats, info));
  }

  /**
   * The season must be saved before the rank, since its reply gives the `seasonId` that the rank
   * refers to.
   */
  async saveUserRankDetail(detail: RankDetail, context: SaveContext): Promise<void> {
    const season = seasonOf(detail);
    const [start, end] = [new Date(season.begin), new Date(season.end)];
    await this.stores.setSetting('arena.season', { start, end });
    // This request needs no account and isn't cut off by a sign-out; `changeRank` checks for one
    // before it touches the rank.
    const { doc } = await firstValueFrom(this.ranks.saveRankedSeason(season));
    // Without a `doc` in the reply, the rank keeps the `seasonId` it had.
    await this.changeRank(context, (stats) =>
      withRankSteps({ ...stats, ...(doc && { seasonId: doc.id }) }, detail),
    );
  }

  /**
   * Uses `send` alone: nothing is stored locally and the main window isn't told.
   */
  async saveRedeemedCode({ code }: { code?: string }, context: SaveContext): Promise<void> {
    if (!code) return console.error('Invalid code redemption event');
    await this.send(context, (id) => this.shop.saveRedeemedCode(id, code));
  }

  async saveRedeemedWildcards(cards: unknown, context: SaveContext): Promise<void> {
    if (!Array.isArray(cards) || !cards.length) {
      return console.error('Invalid wildcard redemption event');
    }
    await this.send(context, (id) => this.inventory.saveRedeemedWildcards(id, cards));
  }

  /**
   * Applies `change` to the stored rank within one turn of the store's queue, so two rank events
   * in quick succession can't undo each other. The full result is then sent, not just the change.
   */
  private async changeRank(
    context: SaveContext,
    change: (stats: ArenaPlayerStats) => ArenaPlayerStats,
  ): Promise<void> {
    if (context.signal.aborted) return;
    const rank = await this.stores.update('rank', (stats) =>
      change(stats ?? newArenaPlayerStats()),
    );
    // The account is put into the sent copy only, as it is known for certain only inside the
    // request.
    await this.save(context, (id) => this.ranks.saveRank(id, { ...rank, arenaUserId: id }));
  }
}
