import { inject, Service } from '@angular/core';
import { TrackingService } from '#core';
import { SimulatorInteractionService, SimulatorService } from '#simulator/core';
import {
  ActionCancelledError,
  type ActionMenu,
  type ActionMenuEntry,
  ActionMenuService,
  ignoreCancel,
} from '#ui';
import { Timer } from '#util';
import { addSheetIcons } from './add-sheet-icons';

const CATEGORY = 'decklist-simulate';
const SHEET_CLOSE_MS = 250;

export interface SheetEntry extends ActionMenuEntry {
  /** Runs the handler within the tap, which browsers demand for writing to the clipboard. */
  immediate?: boolean;
}

export interface TableSheet extends Omit<ActionMenu, 'entries' | 'track' | 'immediate'> {
  entries: readonly SheetEntry[];
  /** The analytics label. Defaults to the deck's format. */
  label?: string;
  cancelEvent?: string;
  /** The entries don't concern the board on screen, so they also act after it has changed. */
  anyDeal?: boolean;
}

/**
 * Shows the table's action sheets, and keeps late answers away from the wrong game: instance
 * numbers repeat in every deal, so an answer counts only for the deal that it was asked about.
 */
@Service()
export class TableSheets {
  private readonly menus = inject(ActionMenuService);
  private readonly simulator = inject(SimulatorService);
  private readonly interaction = inject(SimulatorInteractionService);
  private readonly tracking = inject(TrackingService);

  constructor() {
    addSheetIcons();
  }

  /** Sends an analytics event, labelled with the deck's format unless a label is given. */
  track(event: string, label?: string): void {
    if (label) void this.tracking.track(event, { category: CATEGORY, label });
    else this.simulator.track(event);
  }

  /** Resolves once the sheet is shown. Cards can't be dragged until it starts to close. */
  async show(sheet: TableSheet): Promise<HTMLIonActionSheetElement> {
    const { entries, label, cancelEvent, anyDeal, ...menu } = sheet;
    const buttons = entries.map(({ immediate, handler, ...entry }): ActionMenuEntry => {
      const run = handler && (anyDeal ? handler : this.forThisDeal(handler));
      return { ...entry, handler: run && !immediate ? () => Timer.fn(run, SHEET_CLOSE_MS) : run };
    });
    this.interaction.setDragEnabled(false);
    try {
      return await this.menus.show({
        ...menu,
        entries: buttons,
        immediate: true,
        cancel: { event: cancelEvent },
        track: (event) => this.track(event, label),
        onWillDismiss: () => {
          this.resumeDragging();
          menu.onWillDismiss?.();
        },
      });
    } catch (error) {
      this.resumeDragging();
      throw error;
    }
  }

  /** Goes by the lock and not by an earlier value, since sheets and side menus overlap in time. */
  resumeDragging(): void {
    this.interaction.setDragEnabled(this.interaction.isUnlocked(this.simulator));
  }

  /** Wraps an action so that it does nothing once another deal is on screen. */
  forThisDeal<Result>(action: () => Result): () => Result | undefined {
    const { id } = this.simulator.current;
    return () => (this.simulator.current.id === id ? action() : undefined);
  }

  /** Awaits a dialog. A blank entry, or an answer for an earlier deal, counts as cancelled. */
  async answerOf<Answer>(dialog: Promise<Answer>): Promise<Answer> {
    const isSameDeal = this.forThisDeal(() => true);
    const answer = await dialog.catch((error: unknown) => {
      throw error ?? new ActionCancelledError();
    });
    if (!isSameDeal()) throw new ActionCancelledError();
    return answer;
  }

  /** Starts a flow that nobody awaits. A cancel ends it quietly; other failures are reported. */
  run(flow: Promise<unknown>): void {
    void flow.catch(ignoreCancel);
  }
}
