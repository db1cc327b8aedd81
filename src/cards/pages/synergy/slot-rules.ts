import type { Card } from '#cards/core';

/** The cards of a synergy. Slot 0 holds the subject, and any slot may be empty. */
export type Slots = readonly (Card | undefined)[];

export const MAX_SLOTS = 4;
export const MIN_RATING = -5;
export const MAX_RATING = 5;

/** The first empty slot. When all are filled, picking goes on at the first after the subject. */
export function getNextActiveSlot(slots: Slots): number {
  const empty = slots.findIndex((card) => !card);
  if (empty >= 0) return empty;
  return slots.length < MAX_SLOTS ? slots.length : 1;
}

export function getNextSlot(active: number, slots: Slots): number {
  return Math.min(active + 1, isFull(slots) ? MAX_SLOTS : getNextActiveSlot(slots));
}

export function getPrevSlot(active: number): number {
  return Math.max(active - 1, 0);
}

export function getFilledSlotCount(slots: Slots): number {
  return slots.filter(Boolean).length;
}

/** The slot that holds any printing of the card, or -1. */
export function getCardSlot(slots: Slots, card: Pick<Card, 'oracle_id'>): number {
  return slots.findIndex((slotted) => slotted?.oracle_id === card.oracle_id);
}

/** Whether a tap on the slot does something: it is filled, or the next to be filled. */
export function isSlotClickable(slots: Slots, index: number): boolean {
  return !!slots[index] || index === getNextActiveSlot(slots);
}

export function withSlot(slots: Slots, index: number, card: Card | undefined): Slots {
  const length = Math.max(slots.length, index + 1);
  return Array.from({ length }, (_, at) => (at === index ? card : slots[at]));
}

export function getRatingName(rating: number): string {
  if (rating < 0) return rating <= -4 ? 'Nonbo' : 'Anti-synergy';
  if (rating > 0) return rating >= 4 ? 'Combo' : 'Synergy';
  return 'Neutral';
}

/** From cold to hot, in colours that read in both themes. */
export function getRatingColor(rating: number): string {
  if (rating <= -2) return rating <= -4 ? 'var(--q-rarity-special)' : 'var(--q-rarity-uncommon)';
  if (rating >= 2) return rating >= 4 ? 'var(--q-warn)' : 'var(--q-text)';
  return 'var(--q-text-2)';
}

function isFull(slots: Slots): boolean {
  return slots.every(Boolean);
}
