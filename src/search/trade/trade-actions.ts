/*
 * Connects the trade screen's controls to the card picker, the prompts and TradeService, which
 * does the storing. Adding waits for a card record and an active trade. Editing opens the picker
 * with an EntryEdit in the template context, so price edits are stored while the dialog is open,
 * and the picker's own answer is applied after it closes.
 */
import { inject, Service, type TemplateRef } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type Card, CardPopulater, getSupportedFinish } from '#cards/core';
import { CardPickerService } from '#search/picker';
import { ignoreCancel, PromptsService } from '#ui';
import type { Nil } from '#util';
import { EntryEdit } from './entry-edit';
import type { Trade, TradeEntry, TradeParticipant, TradeSide } from './trade';
import { sideOfTap } from './trade-rules';
import { TradeService } from './trade-service';

/** What the controls of the trade tool do. */
@Service()
export class TradeActions {
  private readonly trades = inject(TradeService);
  private readonly picker = inject(CardPickerService);
  private readonly populater = inject(CardPopulater);
  private readonly prompts = inject(PromptsService);
  /**
   * Blocks a second tap while an entry is being edited; the finally block frees it again even
   * after an error.
   */
  private isEditing = false;

  readonly sideOfTap = sideOfTap;

  /** Adds one copy once the card's record is there: without a printing it could not be listed. */
  async addToTrade(record: Promise<Card | Nil>, side: TradeSide): Promise<void> {
    const card = await record;
    if (!card) {
      const message = 'The card could not be loaded, so it was not added to the trade.';
      await this.prompts.notifyMessage({ message, color: 'danger' });
      return;
    }
    await this.trades.ensureActiveTradeExists();
    // Read only after the wait above, which may have replaced the active trade.
    const trade = this.trades.query.getActive();
    const finish = getSupportedFinish(card, { default: 'nonfoil' });
    const { id, oracle_id } = card;
    if (trade) this.trades.addCardTo(trade, trade.participants[side], { id, oracle_id, finish });
  }

  /** Opens the entry in the card picker. The template gets an `EntryEdit` as `edit`. */
  async tradeItemClicked(
    trade: Trade,
    side: TradeParticipant,
    entry: TradeEntry,
    templateDetailsEdit?: TemplateRef<unknown>,
  ): Promise<void> {
    if (this.isEditing) return;
    this.isEditing = true;
    try {
      const edit = new EntryEdit(this.trades, trade, side, entry);
      const result = await this.showPicker(edit, templateDetailsEdit);
      // A price typed less than 500 ms before closing is still waiting. It is stored first, and
      // current() then reads the entry afresh, so the answer is not applied to the outdated entry
      // from the tap.
      await edit.flush();
      this.trades.updateTradeEntry(trade, side, edit.current(), result);
    } finally {
      this.isEditing = false;
    }
  }

  clearTrade(): Promise<void> {
    // As the second argument of then, ignoreCancel sees only a rejected prompt, not an error
    // thrown by clearActive.
    return this.prompts
      .verifyProceed({ header: 'Clear trade and start over?', message: 'This cannot be un-done.' })
      .then(() => this.trades.clearActive(), ignoreCancel);
  }

  private async showPicker(edit: EntryEdit, templateDetailsEdit?: TemplateRef<unknown>) {
    const { id, oracle_id, quantity, details } = edit.opened;
    const card = await firstValueFrom(this.populater.get(id));
    return this.picker.chooseCardVersion(oracle_id, {
      templateDetailsEdit,
      templateDetailsEditContext: { edit },
      allowDeselect: false,
      initialSelection: card,
      initialFinish: details?.finish,
      initialQuantity: quantity,
      showDelete: true,
      showFinishSelect: true,
      showIndicators: true,
      showPrices: true,
      showQuantitySelect: true,
      title: card?.name ?? 'Edit Trade Entry',
    });
  }
}
