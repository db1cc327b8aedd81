import { computed, inject, Injectable, signal } from '@angular/core';
import type { Card } from '#cards/core';
import { UndoToastService } from '#ui';
import {
  getCardSlot,
  getFilledSlotCount,
  getNextActiveSlot,
  MAX_RATING,
  MAX_SLOTS,
  MIN_RATING,
  type Slots,
  withSlot,
} from './slot-rules';

interface Draft {
  slots: Slots;
  rating: number;
  /** The slot that the next picked card fills. */
  activeSlot: number;
  /** The slots and rating have been saved, and not changed since. */
  saved: boolean;
}

/** The rating that is being edited: its cards and its score. */
@Injectable()
export class SynergyDraft {
  private readonly undoToasts = inject(UndoToastService);
  private readonly draft = signal<Draft>({ slots: [], rating: 0, activeSlot: 0, saved: false });

  /** The route names the subject, so slot 0 is locked. */
  readonly disableFirst = signal(false);

  readonly slots = computed(() => this.draft().slots);
  readonly rating = computed(() => this.draft().rating);
  readonly activeSlot = computed(() => this.draft().activeSlot);
  readonly saved = computed(() => this.draft().saved);
  readonly cards = computed(() => this.slots().filter((card) => !!card));
  readonly isComplete = computed(() => !!this.slots()[0] && this.cards().length > 1);
  readonly canReset = computed(() => this.rating() !== 0 || getFilledSlotCount(this.slots()) > 1);

  readonly isSelectionDisabled = (card: Card): boolean =>
    this.disableFirst() && card.oracle_id === this.slots()[0]?.oracle_id;

  /** Puts the subject into slot 0. It leaves any other slot that it was in. */
  setSubject(subject: Card | undefined): void {
    const others = this.slots().map((card) =>
      card?.oracle_id === subject?.oracle_id ? undefined : card,
    );
    this.change({ slots: withSlot(others, 0, subject), activeSlot: subject ? 1 : 0 });
  }

  /** Starts over with the given cards beside the subject. Without any, only a locked subject stays. */
  reset(cards: readonly Card[] = [], score = 0): void {
    const subject = this.disableFirst() || cards.length ? this.slots()[0] : undefined;
    const slots = [subject, ...cards]
      .filter((card) => !!card)
      .filter((card, index, all) => getCardSlot(all, card) === index);
    const rating = Math.min(Math.max(score, MIN_RATING), MAX_RATING);
    this.change({ slots, rating, activeSlot: getNextActiveSlot(slots) });
  }

  onCardSelected(card: Card): void {
    if (getCardSlot(this.slots(), card) >= 0) return;
    const replaced = this.slots()[this.activeSlot()];
    this.fill(this.activeSlot(), card, replaced && `Replaced ${replaced.name} with ${card.name}`);
  }

  onCardUnselected(card: Card | undefined): void {
    const slot = card ? getCardSlot(this.slots(), card) : -1;
    if (!card || slot < 0 || this.isLocked(slot)) return;
    this.fill(slot, undefined, `Removed ${card.name} from Synergy`);
  }

  /** Selecting the active slot again takes its card out. */
  slotSelected(index: number): void {
    if (index >= MAX_SLOTS) return;
    if (index === this.activeSlot()) this.onCardUnselected(this.slots()[index]);
    else if (!this.isLocked(index)) this.draft.update((draft) => ({ ...draft, activeSlot: index }));
  }

  setRating(rating: number): void {
    if (rating >= MIN_RATING && rating <= MAX_RATING) this.change({ rating });
  }

  /** Marks the draft as saved, unless it was changed while the request was under way. */
  markSaved(slots: Slots, rating: number): void {
    if (slots === this.slots() && rating === this.rating()) this.change({ saved: true });
  }

  private isLocked(slot: number): boolean {
    return slot === 0 && this.disableFirst();
  }

  private fill(slot: number, card: Card | undefined, undoMessage?: string): void {
    const before = this.draft();
    const slots = withSlot(before.slots, slot, card);
    this.change({ slots, activeSlot: getNextActiveSlot(slots) });
    if (undoMessage) void this.undoToasts.displayUndo(undoMessage, () => this.draft.set(before));
  }

  private change(fields: Partial<Draft>): void {
    this.draft.update((draft) => ({ ...draft, saved: false, ...fields }));
  }
}
