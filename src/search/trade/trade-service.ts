import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { combineLatest, debounceTime, firstValueFrom, map, type Observable } from 'rxjs';
import { convertAmount, CurrencyService, listify } from '#cards/core';
import { CollectionService, CollectionStore, type DetailChanges } from '#collection/core';
import { AuthService } from '#core';
import { transaction } from '#platform';
import type { CardPickerOutcome } from '#search/picker';
import { UndoToastService } from '#ui';
import { type Nil, Numbers, Objects, shareDistinct, Uuids } from '#util';
import { type Trade, TRADE_SIDES, type TradeEntry, type TradeParticipant } from './trade';
import { reduce, type TradedCard } from './trade-rules';
import { TradingQuery } from './trading-query';
import { TradingStore } from './trading-store';

type Side = TradeParticipant | Nil;
type Entry = TradeEntry | Nil;

/** Typed as a price, this clears the custom price. */
const NO_PRICE = -1;

/** Creates trades and edits their entries. A trade stays on the device, and ends when its user signs out. */
@Service()
export class TradeService {
  readonly query = inject(TradingQuery);

  private readonly store = inject(TradingStore);
  private readonly auth = inject(AuthService);
  private readonly collection = inject(CollectionService);
  private readonly binders = inject(CollectionStore);
  private readonly currencies = inject(CurrencyService);
  private readonly undoToasts = inject(UndoToastService);
  private started?: Promise<void>;
  private ensuring?: Promise<void>;

  readonly currency$ = this.currencies.getCurrencyCode$();

  constructor() {
    this.auth.deauthenticated$.pipe(takeUntilDestroyed()).subscribe(() => this.store.removeAll());
  }

  ready(): Promise<void> {
    return (this.started ??= this.auth.ready().then(async () => {
      if (!this.query.getActive()) await this.ensureActiveTradeExists();
    }));
  }

  isDirty(id: string): boolean {
    return this.binderIdsOf(id).some((binderId) => this.collection.isDirty(binderId));
  }

  isDirty$(id: string): Observable<boolean> {
    return combineLatest(this.binderIdsOf(id).map((one) => this.collection.isDirty$(one))).pipe(
      debounceTime(0),
      map((flags) => flags.includes(true)),
      shareDistinct(),
    );
  }

  /** The binders are stored first, so whoever sees the trade finds both. It is not made active. */
  async createNewTrade(seed: Partial<Trade> = {}): Promise<Trade> {
    if (seed.id) throw new Error('Trade already has ID.');
    if (seed.participants?.length) throw new Error('Trade already has Participants.');
    return this.addTrade({ ...Objects.clone(seed), id: Uuids.generateUUID(), participants: [] });
  }

  /** Replaces a trade that has lost a binder. Calls that overlap make one trade between them. */
  async ensureActiveTradeExists(): Promise<void> {
    if (this.hasActiveTrade() && !this.findLeftTradeId()) return;
    await (this.ensuring ??= this.replaceActive().finally(() => (this.ensuring = undefined)));
  }

  hasActiveTrade(): boolean {
    const { participants } = this.query.getActive() ?? {};
    return !!participants?.every(({ targetId }) => this.collection.query.hasEntity(targetId));
  }

  setActive(id: string | Nil): void {
    if (id) this.store.setActive(id);
  }

  /** Empties both sides, and keeps the trade and its binders. */
  clearActive(): void {
    this.binders.update(this.binderIdsOf(this.query.getActiveId()), { cards: {}, totalCards: 0 });
  }

  /** The entry as it is stored now, under whichever printing. */
  findEntry(side: Side, refId: string | undefined): TradeEntry | undefined {
    const binder = this.collection.query.getEntity(side?.targetId);
    return listify(binder?.cards).find((entry) => entry.refId === refId);
  }

  /** Every call makes an entry of its own, also for a printing that is there already. */
  addCardTo(_trade: Trade, side: Side, card: TradedCard): void {
    if (side?.targetId) this.collection.updateBinderCardAdd(side.targetId, reduce(card), 1);
  }

  removeCardFrom(_trade: Trade, side: Side, entry: Entry): void {
    if (side?.targetId && entry) this.collection.updateBinderCardRemove(side.targetId, entry);
  }

  /** Applies what the card picker answered: a deletion, or a quantity, printing and finish. */
  updateTradeEntry(_trade: Trade, side: Side, entry: Entry, result: CardPickerOutcome): void {
    if (!side?.targetId || !entry || !result) return;
    const { selected, quantity, finish } = result;
    if (result.delete) return this.removeWithUndo(side.targetId, entry, selected?.name);
    if (!selected) return;
    transaction(() => {
      if (quantity) this.collection.updateBinderCardQuantity(side.targetId, entry, quantity);
      this.collection.updateBinderCardVersion(side.targetId, entry, selected, {
        finish: finish ?? undefined,
      });
    });
  }

  updateTradeEntryDetails(_trade: Trade, side: Side, entry: Entry, details: DetailChanges): void {
    if (side?.targetId && entry) {
      this.collection.updateBinderCardDetails(side.targetId, entry, details);
    }
  }

  /** The value is in the user's currency; it is stored in US dollars. */
  async updateTradeEntryCustomPrice(
    trade: Trade,
    side: Side,
    entry: Entry,
    value: unknown,
  ): Promise<void> {
    const amount = Numbers.ensureFloat(value, NO_PRICE);
    const customPrice = amount === NO_PRICE ? null : await this.toDollars(amount);
    this.updateTradeEntryDetails(trade, side, entry, { customPrice });
  }

  /** Adds the points to the percentage of the given entry, not to the stored one. */
  updateTradeEntryPercentAdjust(trade: Trade, side: Side, entry: Entry, points: number): void {
    const percentAdjust = (entry?.details?.percentAdjust ?? 0) + points;
    this.updateTradeEntryDetails(trade, side, entry, { percentAdjust });
  }

  private async replaceActive(): Promise<void> {
    const left = this.findLeftTradeId();
    const replaced = this.query.getActiveId();
    if (replaced) {
      this.store.remove(replaced);
      this.binders.remove(({ source, sourceId }) => source === 'trade' && sourceId === replaced);
    }
    const trade = left ? this.addTrade({ id: left, participants: [] }) : this.createNewTrade();
    this.setActive((await trade).id);
  }

  /**
   * After a sign-in has expired, its user finds the edited binders of the trade again, but no trade,
   * or an empty one that was made meanwhile.
   */
  private findLeftTradeId(): string | undefined {
    const filled = this.collection.query
      .getAll()
      .filter(({ source, cards }) => source === 'trade' && listify(cards).length > 0);
    if (filled.some(({ sourceId }) => sourceId === this.query.getActiveId())) return undefined;
    return filled.findLast(({ sourceId }) => !this.query.hasEntity(sourceId))?.sourceId;
  }

  /** Gives the trade its two sides. Binders that were made for it before are its own again. */
  private async addTrade(trade: Trade): Promise<Trade> {
    const sourceId = this.auth.getUserId();
    const binders = this.collection.query.getAll().filter((one) => one.sourceId === trade.id);
    for (const name of TRADE_SIDES) {
      const binder =
        binders.find((one) => one.name === name) ??
        (await this.collection.createTradeBinder(trade.id, { name }));
      trade.participants.push({
        source: 'user',
        ...(sourceId && { sourceId }),
        target: 'binder',
        targetId: binder.id,
      });
    }
    this.store.add(trade);
    return trade;
  }

  private removeWithUndo(binderId: string, entry: TradeEntry, cardName?: string): void {
    const name = cardName ?? (entry.quantity === 1 ? 'card' : 'cards');
    this.collection.updateBinderCardRemove(binderId, entry);
    void this.undoToasts.displayUndo(`Removed ${entry.quantity} ${name} from trade.`, () =>
      this.collection.updateBinderCardAdd(binderId, entry, entry.quantity),
    );
  }

  private async toDollars(amount: number): Promise<number> {
    const [sourceCurrency, config] = await firstValueFrom(
      combineLatest([this.currency$, this.currencies.getConfig$()]),
    );
    return convertAmount(amount, 'USD', { sourceCurrency, config });
  }

  private binderIdsOf(tradeId: string | Nil): string[] {
    return this.query.getEntity(tradeId)?.participants.map(({ targetId }) => targetId) ?? [];
  }
}
