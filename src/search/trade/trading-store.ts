/*
 * Keeps the trades, with a UI record for each that starts with editing off, and offers partial
 * updates of the store's ui value and of one trade's UI record.
 */
import { Service } from '@angular/core';
import type { SyncState } from '#core';
import { EntityStoreWithUI, type EntityUI } from '#platform';
import type { Trade } from './trade';

export interface TradeUIState extends EntityUI {
  head?: Trade;
  editing: boolean;
  /** Trades stay on the device, so none has one so far. */
  syncState?: SyncState;
}

export interface TradingState {
  ui: Record<string, unknown>;
}

@Service()
export class TradingStore extends EntityStoreWithUI<Trade, TradeUIState, TradingState> {
  constructor() {
    super({ ui: {} }, { name: 'trading', uiDefaults: { editing: false }, shared: ['active'] });
  }

  override sharesEntity(): boolean {
    return true;
  }

  updateUI(ui: TradingState['ui']): void {
    // Merges one level deep: keys not named in the argument stay as they are.
    this.update({ ui: { ...this.getValue().ui, ...ui } });
  }

  updateBinderUI(tradeId: string, ui: Partial<TradeUIState>): void {
    this.ui.update(tradeId, ui);
  }
}
