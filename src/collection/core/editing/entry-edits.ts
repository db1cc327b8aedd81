import { type CardLike, type CardRef, type Finish, getSupportedFinish } from '#cards/core/pure';
import { Dates, type Nil, Numbers, Objects, Uuids } from '#util';
import type { BinderEntry, BinderEntryDetails, Listed } from '../records';
import { hasSameRefId, sumQuantities } from '../rules/pure';
import type { BinderDraft } from './edit-binder';

/** A card or an entry in flat form. Its `refId` says which entry of the printing is meant. */
export type EntryRef = CardRef & Pick<BinderEntry, 'refId' | 'details'>;

export type AddedEntry = Listed & { refId: string };

/** A detail that is null or undefined is one to be cleared. */
export type DetailChanges = { [K in keyof BinderEntryDetails]?: BinderEntryDetails[K] | null };

export interface QuantityChange {
  /** The change that was made, which may be smaller than the one asked for. */
  delta: number;
  refId: string | undefined;
  /** The quantity before. */
  original: number;
}

export interface RemovedTotals {
  totalCardsRemoved: number;
  totalEntriesRemoved: number;
}

/** An entry with the card's `refId` that is there already stays as it is. */
export function addEntry(draft: BinderDraft, card: EntryRef, quantity: number): AddedEntry | null {
  if (Numbers.ensureInteger(quantity) <= 0) return null;
  const entry = {
    refId: card.refId || Uuids.generateUUID(),
    quantity: Numbers.ensureInteger(quantity),
    details: { added: Dates.localNow().toISOString(), ...Objects.clone(card.details) },
  };
  const entries = draft.entriesAt(card);
  if (!entries.some(({ refId }) => refId === entry.refId)) {
    draft.setEntries(card, [...entries, entry]);
  }
  return { ...entry, id: card.id, oracle_id: card.oracle_id };
}

/** Gives the quantity removed. */
export function removeEntry(draft: BinderDraft, card: EntryRef): number {
  const entry = findEntry(draft, card);
  if (!entry) return 0;
  replaceEntry(draft, card, entry, null);
  return Numbers.ensureInteger(entry.quantity);
}

/** A card with a `refId` is looked for in every printing; one without only in its own. */
export function removeEntries(draft: BinderDraft, cards: readonly EntryRef[]): RemovedTotals {
  const removed: BinderEntry[] = [];
  for (const card of cards) {
    const entry = !card.refId && findEntry(draft, card);
    if (!entry) continue;
    replaceEntry(draft, card, entry, null);
    removed.push(entry);
  }

  const refIds = new Set(cards.map(({ refId }) => refId));
  const goes = ({ refId }: BinderEntry) => !!refId && refIds.has(refId);
  for (const [oracle_id, printings] of Object.entries(draft.cards)) {
    for (const [id, entries] of Object.entries(printings)) {
      if (entries.every((entry) => entry.refId && !goes(entry))) continue;
      removed.push(...entries.filter(goes));
      draft.setEntries({ oracle_id, id }, entries.filter((entry) => !goes(entry)).map(withRefId));
    }
  }
  return { totalCardsRemoved: sumQuantities(removed), totalEntriesRemoved: removed.length };
}

/** Gives the change in quantity. At 0 or below the entry goes. */
export function setQuantity(draft: BinderDraft, card: EntryRef, quantity: number): number {
  const entry = findEntry(draft, card);
  if (!entry) return 0;
  const next = Math.max(Numbers.ensureInteger(quantity), 0);
  if (!next) replaceEntry(draft, card, entry, null);
  else if (next !== entry.quantity) replaceEntry(draft, card, entry, { ...entry, quantity: next });
  return next - Numbers.ensureInteger(entry.quantity);
}

/** Adds an entry where there is none to raise. */
export function changeQuantity(draft: BinderDraft, card: EntryRef, delta: number): QuantityChange {
  const entry = findEntry(draft, card);
  if (!entry) {
    const added = addEntry(draft, card, delta);
    return { delta: added?.quantity ?? 0, refId: added?.refId ?? card.refId, original: 0 };
  }
  const original = Numbers.ensureInteger(entry.quantity);
  const quantity = original + Numbers.ensureInteger(delta);
  return { delta: setQuantity(draft, card, quantity), refId: entry.refId, original };
}

/** Changes an entry's details. Without any changes the entry loses all its details. */
export function changeDetails(
  draft: BinderDraft,
  card: EntryRef,
  changes: DetailChanges | Nil,
  { deleteNils }: { deleteNils?: boolean } = {},
): void {
  const entry = findEntry(draft, card);
  if (!entry) return;
  const { details, ...bare } = entry;
  const merged = { ...details, ...changes };
  // As the back end will hold them: dates as text, and nothing for what is undefined.
  const next = Objects.clone(
    deleteNils ? Objects.deleteNils(merged) : merged,
  ) as BinderEntryDetails;
  replaceEntry(draft, card, entry, changes ? { ...bare, details: next } : bare);
}

/** Moves the entry to another printing, in a finish that this one has. */
export function changePrinting<Card extends EntryRef>(
  draft: BinderDraft,
  card: Card,
  next: CardLike & CardRef,
  { finish }: { finish?: Finish } = {},
): (Card & AddedEntry) | undefined {
  const entry = findEntry(draft, card);
  if (!entry) return undefined;
  const { finish: held = entry.foil ? 'foil' : undefined, ...details } = entry.details ?? {};
  const supported = getSupportedFinish(next, { finish: finish ?? held, default: finish });
  const moved = withRefId({
    refId: entry.refId,
    quantity: entry.quantity,
    details: { ...details, ...(supported && { finish: supported }) },
  });
  replaceEntry(draft, card, entry, null);
  draft.setEntries(next, [...draft.entriesAt(next), moved]);
  return { ...card, ...moved, oracle_id: next.oracle_id, id: next.id };
}

/** Among entries that lack a `refId`, the finish is the best hint at which one is meant. */
function findEntry(draft: BinderDraft, card: EntryRef): BinderEntry | undefined {
  const matches = draft.entriesAt(card).filter((entry) => hasSameRefId(entry, card));
  return matches.find(({ details }) => details?.finish === card.details?.finish) ?? matches[0];
}

function replaceEntry(
  draft: BinderDraft,
  printing: CardRef,
  entry: BinderEntry,
  next: BinderEntry | null,
): void {
  const entries = draft.entriesAt(printing);
  const position = entries.indexOf(entry);
  draft.setEntries(printing, next ? entries.with(position, next) : entries.toSpliced(position, 1));
}

function withRefId(entry: BinderEntry): BinderEntry & { refId: string } {
  return { ...entry, refId: entry.refId || Uuids.generateUUID() };
}
