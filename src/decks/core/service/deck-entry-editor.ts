import { inject, Service } from '@angular/core';
import { type CardEntryFields, type CardRef, isSamePrintingRef, isSameRef } from '#cards/core';
import { transaction } from '#platform';
import { Dates, equal, Numbers, Objects, Uuids } from '#util';
import { CardListUpdates, type EntryMatchOptions } from '../card-lists';
import { type DeckCard, type DeckCardDetails, type DeckZoneKey, zoneOf } from '../records';
import { isCurrentCommander, isCurrentCompanion } from '../rules';
import { DecksQuery, DecksStore } from '../store';

/** An entry, stored or populated. Edits of one entry need its `refId`. */
export type EditedEntry = CardRef & CardEntryFields;

/** Details to lay over the present ones. A nil value clears one, and with `deleteNils` drops it. */
export type DeckCardDetailsChange = {
  [Key in keyof DeckCardDetails]?: DeckCardDetails[Key] | null;
};

export interface DeckCardEditOptions extends EntryMatchOptions {
  /** Keeps the deck marked as showing a step of its history, which any other edit ends. */
  preview?: boolean;
  details?: DeckCardDetailsChange;
  deleteNils?: boolean;
}

export interface DeckQuantityChange {
  /** The change that was made, which is less than was asked for where the copies ran out. */
  delta: number;
  /** The `refId` for the entry, if a new one is made. */
  refId: string | null;
}

/** The part of `DecksService` that edits single entries. Each edit touches one list of one deck. */
@Service()
export class DeckEntryEditor {
  private readonly query = inject(DecksQuery);
  private readonly store = inject(DecksStore);

  /** Gives the number of copies that went. */
  readonly updateDeckCardRemove = (
    deckId: string,
    zone: DeckZoneKey,
    entry: EditedEntry,
    options: DeckCardEditOptions = {},
  ): number => {
    const match = matchOf(entry, options);
    const removed = this.matching(deckId, zone, entry, match).at(-1);
    this.edit(deckId, zone, options, (list) =>
      CardListUpdates.updateListCardRemove(list, entry, match),
    );
    return removed ? Numbers.ensureInteger(removed.quantity, 1) : 0;
  };

  /** Sets an entry's quantity. At 0 or below the entry is removed. */
  readonly updateDeckCardQuantity = (
    deckId: string,
    zone: DeckZoneKey,
    entry: EditedEntry,
    quantity: number,
    options: DeckCardEditOptions = {},
  ): void => {
    const match = matchOf(entry, options);
    this.edit(deckId, zone, options, (list) =>
      CardListUpdates.updateListCardQuantity(list, entry, Numbers.ensureInteger(quantity), match),
    );
  };

  readonly updateDeckCardQuantityDifference = (
    deckId: string,
    zone: DeckZoneKey,
    entry: EditedEntry,
    difference: number,
    options: DeckCardEditOptions = {},
  ): DeckQuantityChange => {
    const [stored] = this.matching(deckId, zone, entry, matchOf(entry, options));
    const delta = Numbers.ensureInteger(difference);
    if (!stored) {
      if (delta <= 0 || !this.query.hasEntity(deckId)) return { delta: 0, refId: null };
      return {
        delta,
        refId: this.updateDeckCardAdd(deckId, zone, entry, delta, { preview: options.preview })
          .refId,
      };
    }
    const quantity = Numbers.ensureInteger(stored.quantity) + delta;
    if (quantity <= 0)
      return { delta: -this.updateDeckCardRemove(deckId, zone, entry, options), refId: null };
    this.updateDeckCardQuantity(deckId, zone, entry, quantity, options);
    return { delta, refId: null };
  };

  /** Updates an entry's details. Null removes them all. */
  readonly updateDeckCardDetails = (
    deckId: string,
    zone: DeckZoneKey,
    entry: EditedEntry,
    details: DeckCardDetailsChange | null,
    options: DeckCardEditOptions = {},
  ): void => {
    const { comparator } = matchOf(entry, options);
    const change = ({ details: present, ...rest }: DeckCard): DeckCard =>
      details === null ? rest : { ...rest, details: mergeDetails(present, details, options) };
    this.edit(deckId, zone, { preview: true }, (list) =>
      list.map((other) => (comparator(other, entry) ? change(other) : other)),
    );
  };

  /** `entry` has the `refId` of the entry to change, and the `id` of its new printing. */
  readonly updateDeckCardVersion = (
    deckId: string,
    zone: DeckZoneKey,
    entry: EditedEntry,
    options: DeckCardEditOptions = {},
  ): void => {
    const match = matchOf(entry, options, isSameRef);
    this.edit(deckId, zone, options, (list) =>
      CardListUpdates.updateListVersion(list, entry, entry.id, match),
    );
  };

  /** Appends an entry and gives it. It keeps the card's `refId` unless the zone has that already. */
  readonly updateDeckCardAdd = (
    deckId: string,
    zone: DeckZoneKey,
    card: EditedEntry,
    quantity: number,
    options: DeckCardEditOptions = {},
  ): DeckCard & { refId: string } => {
    const isTaken = zoneOf(this.query.getEntity(deckId), zone).some(
      ({ refId }) => refId === card.refId,
    );
    const entry = {
      id: card.id,
      oracle_id: card.oracle_id,
      refId: (!isTaken && card.refId) || Uuids.generateUUID(),
      quantity: Numbers.ensureInteger(quantity),
      details: mergeDetails({ added: Dates.localNow() }, options.details, options),
    };
    this.edit(deckId, zone, options, (list) => [...list, entry]);
    return entry;
  };

  /** Changes an entry's printing and details; for a commander or companion, in both its zones. */
  readonly updateDeckCardMetadata = (
    deckId: string,
    entry: EditedEntry & { zone: DeckZoneKey },
    options: DeckCardEditOptions = {},
  ): void => {
    const byRef = { ...options, ...matchOf(entry, {}, isSameRef) };
    transaction(() => {
      for (const zone of this.zonesHolding(deckId, entry)) {
        // Details first: an entry without a `refId` goes by its printing, which is about to change.
        if (options.details)
          this.updateDeckCardDetails(deckId, zone, entry, options.details, byRef);
        this.updateDeckCardVersion(deckId, zone, entry, byRef);
      }
    });
  };

  private zonesHolding(
    deckId: string,
    entry: EditedEntry & { zone: DeckZoneKey },
  ): Set<DeckZoneKey> {
    const deck = this.query.getEntity(deckId);
    const pairs: DeckZoneKey[][] = [
      isCurrentCommander(deck, entry) ? ['command', 'main'] : [],
      isCurrentCompanion(deck, entry) ? ['command', 'sb'] : [],
    ];
    return new Set([entry.zone, ...pairs.filter((pair) => pair.includes(entry.zone)).flat()]);
  }

  private matching(
    deckId: string,
    zone: DeckZoneKey,
    entry: EditedEntry,
    { comparator }: Required<EntryMatchOptions>,
  ): DeckCard[] {
    return zoneOf(this.query.getEntity(deckId), zone).filter((other) => comparator(other, entry));
  }

  private edit(
    deckId: string,
    zone: DeckZoneKey,
    { preview }: DeckCardEditOptions,
    update: (list: DeckCard[]) => DeckCard[],
  ): void {
    transaction(() => {
      this.store.update(deckId, (deck) => {
        const before = zoneOf(deck, zone);
        const after = update(before);
        return equal(before, after) ? {} : { [zone]: after };
      });
      if (!preview) this.store.updateDeckUI(deckId, { previewChangeId: null });
    });
  }
}

function matchOf(
  entry: EditedEntry,
  options: EntryMatchOptions,
  byDefault = isSamePrintingRef,
): Required<EntryMatchOptions> {
  if (!entry?.refId) throw new Error('Ref ID is required.');
  return { comparator: options.comparator ?? byDefault };
}

function mergeDetails(
  present: DeckCardDetails | undefined,
  change: DeckCardDetailsChange | undefined,
  { deleteNils }: DeckCardEditOptions,
): DeckCardDetails {
  // Readers of details take null as they take a missing value.
  const merged = { ...present, ...change } as DeckCardDetails;
  return deleteNils ? Objects.deleteNils(merged) : merged;
}
