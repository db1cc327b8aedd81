/*
 * Turns the diff of a binder into the rows of the change list. Fields keep the pieces of the diff,
 * but for cards the diff only tells which details changed: their texts are read again from the
 * stored entries of both copies.
 */
import type { Card } from '#cards/core';
import { type Binder, type BinderEntry, findStoredEntry, toCurrentForm } from '#collection/core';
import { type CardChange, type FieldChange, toCardChanges } from '#decks/components';
import type { BinderDiff } from '#decks/core';
import { Diffs, getOwn, type StringDiff } from '#util';

/**
 * The order here is the order of the rows.
 */
const FIELDS = ['name', 'description', 'type', 'tags', 'inventoryEnabled'] as const;

export type ChangedField = (typeof FIELDS)[number];

export function fieldChanges(diff: BinderDiff): FieldChange<ChangedField>[] {
  return FIELDS.flatMap((key) => {
    const pieces = diff[key];
    return pieces && Diffs.hasDifference(pieces) ? { key, pieces } : [];
  });
}

/** The changed entries, each with the finish that it has now or had last. */
export function cardChanges(
  diff: BinderDiff,
  binder: Binder,
  head: Binder,
  cards: ReadonlyMap<string | undefined, Card>,
): CardChange[] {
  return toCardChanges(diff.cards, cards).map(({ entry, card, details }) => {
    const [now, before] = [binder, head].map((copy) =>
      findStoredEntry(copy, entry, { exact: true }),
    );
    // An entry that was removed is no longer in the binder, so its last saved state stands in.
    const held = now ?? before;
    return {
      entry,
      card: { ...card, details: held && toCurrentForm(held).details },
      details: details.map(({ key }) => ({
        key,
        pieces: piecesOf(key, textOf(before, key), textOf(now, key)),
      })),
    };
  });
}

function textOf(entry: BinderEntry | undefined, key: string): string {
  const value = getOwn(
    entry?.details as Record<string, string | number | string[]> | undefined,
    key,
  );
  // A missing value becomes an empty text, and a list such as ['a', 'b'] becomes "a, b".
  const text = [value ?? []].flat().join(', ');
  return key === 'added' ? text.slice(0, 'YYYY-MM-DD'.length) : text;
}

/** Only notes differ in pieces: "12.5" and "13.5" do too, but a piece is no amount to convert. */
function piecesOf(key: string, before: string, now: string): StringDiff {
  if (key === 'notes') return Diffs.diffString(now, before);
  const whole: StringDiff = [
    [-1, before],
    [1, now],
  ];
  // Drops an empty side: a price of 13.5 where none was before gives just [1, '13.5']. An amount
  // of 0 stays, since "0" is a text with content.
  return whole.filter(([, text]) => text);
}
