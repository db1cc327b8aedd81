import { type DiffOptions, Diffs, type Nil, Numbers, Objects, removeCommon } from '#util';
import { type DeckCard, type DeckLike, type DeckZone, zoneOf } from '../records';
import { type CardCoordinate, requireCoordinate } from './card-coordinate';
import type { CardDiffEntry, DeckDiff } from './card-list-diffs';
import { CardListUpdates } from './card-list-updates';
import { CardPatch } from './card-patch';
import { DECK_ENTRY_KEY, DECK_VALUES } from './compared-content';
import {
  diffEntries,
  diffsToReplay,
  type EntryChange,
  type History,
  patchEntryDetails,
  replayField,
  type ReplayOptions,
} from './replay';
import type { EntryIdOptions } from './unmatched-entries';

/** The members of a deck's diff that are no zones. */
export type DeckDiffField = Exclude<keyof DeckDiff, DeckZone>;

export interface DeckEntryPatchOptions extends ReplayOptions {
  keepZeroQuantity?: boolean;
}

export interface DeckZonesPatchOptions extends DeckEntryPatchOptions {
  zones?: readonly DeckZone[];
  /**
   * Whether to replay details. If not, only quantities are replayed, by card rather than by entry.
   */
  patchDetails?: boolean;
}

export interface DeckPatchOptions extends Omit<DeckZonesPatchOptions, 'patchDetails'> {
  patchCards?: boolean;
  /** The fields to replay, or `false` for none. */
  patchDetails?: boolean | readonly DeckDiffField[];
}

const REPLAYED_ZONES = ['main', 'sb', 'maybe', 'command'] as const;
const REPLAYED_FIELDS = ['name', 'description', 'tags', 'rating', 'notes', 'tier'] as const;

type DeckDiffOptions = EntryIdOptions & DiffOptions;

/** The diff that turns deck b into deck a. */
function diff(a: DeckLike | Nil, b: DeckLike | Nil, options?: DeckDiffOptions): DeckDiff {
  const value = (field: keyof typeof DECK_VALUES) =>
    Diffs.diffProp(a ?? {}, b ?? {}, DECK_VALUES[field], options);
  const icon = (deck: DeckLike | Nil) =>
    deck?.featuredCard ? [{ ...deck.featuredCard, quantity: 1 }] : [];
  const members: DeckDiff = {
    main: diffZone(a, b, 'main', options),
    sb: diffZone(a, b, 'sb', options),
    command: diffZone(a, b, 'command', options),
    featuredCard: CardPatch.diffCardArray(icon(a), icon(b), options),
    maybe: diffZone(a, b, 'maybe', options),
    name: value('name'),
    description: value('description'),
    format: value('format'),
    notes: value('notes'),
    rating: value('rating'),
    tier: value('tier'),
    tags: Diffs.diffArray(a?.tags, b?.tags),
    inventoryEnabled: value('inventoryEnabled'),
  };
  removeCommon(members);
  return members;
}

function diffZone(
  a: DeckLike | Nil,
  b: DeckLike | Nil,
  zone: DeckZone,
  options?: DeckDiffOptions,
): CardDiffEntry[] {
  return diffEntries(a?.[zone], b?.[zone], { ...DECK_ENTRY_KEY, ...options });
}

/** Applies the change of one entry to a zone. `quantity` is the diff's, in either direction. */
function patchEntry(
  list: readonly DeckCard[] | Nil,
  coordinate: Partial<CardCoordinate>,
  change: EntryChange,
  quantity: number,
  options: DeckEntryPatchOptions = {},
): DeckCard[] {
  const at = requireCoordinate(coordinate);
  const entries = [...(list ?? [])];
  const position = positionOf(entries, at);
  const found = entries[position];
  const before = Numbers.ensureInteger(found?.quantity);
  const after = before + Numbers.ensureInteger(quantity) * (options.reverse ? -1 : 1);

  if (found && before !== 0) {
    const entry = { ...at, ...found, quantity: after };
    // The details in the diff of a vanishing entry describe it, and are no change to apply to it.
    entries[position] = after > 0 ? patchEntryDetails(entry, change, options) : entry;
  } else {
    const rebuilt = patchEntryDetails({ ...at, quantity: after }, change, {
      ...options,
      reverse: false,
    });
    entries[found ? position : entries.length] = rebuilt;
  }
  return options.keepZeroQuantity ? entries : entries.filter((entry) => entry.quantity);
}

/** A change of printing keeps the `refId`, so that alone does not tell the old entry from the new. */
function positionOf(entries: readonly DeckCard[], { id, refId }: CardCoordinate): number {
  const exact = entries.findIndex(
    (entry) => entry.id === id && (entry.refId ?? id) === (refId ?? id),
  );
  // A change from before the entry was given its `refId`.
  return exact < 0 && !refId ? entries.findIndex((entry) => entry.id === id) : exact;
}

/** Replays the zones of the changes from position `from` up to, but without, position `to`. */
function patchZones<D extends DeckLike>(
  deck: D,
  changes: History<DeckDiff>,
  from: number,
  to: number,
  options: DeckZonesPatchOptions = {},
): D {
  let patched = deck;
  for (const step of diffsToReplay(changes, from, to, options)) {
    for (const zone of options.zones ?? REPLAYED_ZONES) {
      for (const change of step[zone] ?? []) {
        const { quantity } = change;
        patched = options.patchDetails
          ? {
              ...patched,
              [zone]: patchEntry(zoneOf(patched, zone), change, change, quantity, options),
            }
          : CardListUpdates.updateDeckCardQuantityDifference(
              patched,
              zone,
              change,
              options.reverse ? -quantity : quantity,
            );
      }
    }
  }
  return patched;
}

/** A deep copy of the deck with the zones and the fields of those changes replayed. */
function patch<D extends DeckLike>(
  deck: D,
  changes: History<DeckDiff>,
  from: number,
  to: number,
  options: DeckPatchOptions = {},
): D {
  const { patchCards = true, patchDetails = true } = options;
  const copy = Objects.clone(deck);
  const patched = patchCards
    ? patchZones(copy, changes, from, to, { ...options, patchDetails: true })
    : copy;
  const fields = patchDetails === true ? REPLAYED_FIELDS : patchDetails || [];
  for (const step of diffsToReplay(changes, from, to, options)) {
    for (const field of fields)
      Object.assign(patched, replayDeckField(patched, step, field, options));
  }
  return patched;
}

function replayDeckField(
  deck: DeckLike,
  step: DeckDiff,
  field: DeckDiffField,
  options: ReplayOptions,
): DeckLike | Nil {
  const replayed = replayField<DeckLike, keyof typeof DECK_VALUES>(
    deck,
    step,
    field,
    DECK_VALUES,
    options,
  );
  if (!replayed) return null;
  const value = replayed[field];
  if (field === 'rating' || field === 'tier') {
    return { details: { ...deck.details, [field]: Numbers.ensureInteger(value) } };
  }
  // The empty text only stood in for a flag that was never set.
  return field === 'inventoryEnabled' && value === '' ? { inventoryEnabled: undefined } : replayed;
}

/** The diff of two decks, and the replay of a deck's history in either direction. */
export const DeckPatch = { diff, diffZone, patchEntry, patchZones, patch } as const;
