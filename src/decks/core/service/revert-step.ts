import { equal, Uuids } from '#util';
import { ALL_ZONES, type Deck, type DeckCard, type DeckCardDetails, zoneOf } from '../records';

/**
 * Takes the step that turned `before` into `after` out of `current`, which may hold later edits.
 * Quantities and card tags go back as differences. Any other value goes back only if nobody has
 * changed it again since.
 */
export function revertStep(current: Deck, before: Deck, after: Deck): Deck {
  const reverted = revertFields(current, before, after);
  for (const zone of [...ALL_ZONES, 'tokens'] as const) {
    if (before[zone] === after[zone] || equal(current[zone], after[zone])) continue;
    reverted[zone] = revertZone(zoneOf(current, zone), zoneOf(before, zone), zoneOf(after, zone));
  }
  return reverted;
}

function revertZone(current: DeckCard[], before: DeckCard[], after: DeckCard[]): DeckCard[] {
  const [entries, earlier, later] = [byRef(current), byRef(before), byRef(after)];
  for (const [ref, added] of later) {
    const entry = earlier.has(ref) ? undefined : entries.get(ref);
    if (entry) entries.set(ref, { ...entry, quantity: entry.quantity - added.quantity });
  }

  // An entry that comes back stands behind the one that it followed before.
  const leading: DeckCard[] = [];
  const followers = new Map<string, DeckCard[]>();
  let place = leading;
  for (const [ref, was] of earlier) {
    const [became, entry] = [later.get(ref), entries.get(ref)];
    const lost = was.quantity - (became?.quantity ?? 0);
    if (entry && (became || entry.id === was.id)) {
      if (was !== became) entries.set(ref, revertEntry(entry, was, became, lost));
      followers.set(ref, (place = []));
    } else if (lost > 0) {
      // Another printing may have taken the `refId` meanwhile.
      place.push({ ...was, ...(entry && { refId: Uuids.generateUUID() }), quantity: lost });
    }
  }
  const rest = [...entries].flatMap(([ref, entry]) => [entry, ...(followers.get(ref) ?? [])]);
  return [...leading, ...rest].filter(({ quantity }) => quantity > 0);
}

/** `became` is missing where the step removed the entry and the user has added it again. */
function revertEntry(
  entry: DeckCard,
  was: DeckCard,
  became: DeckCard | undefined,
  lost: number,
): DeckCard {
  const quantity = entry.quantity + lost;
  if (!became) return { ...entry, quantity, details: { ...was.details, ...entry.details } };
  const reverted = { ...revertFields(entry, was, became), quantity };
  if (equal(was.details, became.details) || equal(entry.details, became.details)) return reverted;
  return { ...reverted, details: revertDetails(entry.details, was.details, became.details) };
}

function revertDetails(
  current: DeckCardDetails = {},
  before: DeckCardDetails = {},
  after: DeckCardDetails = {},
): DeckCardDetails {
  const reverted = revertFields(current, before, after);
  if (equal(before.tags, after.tags) || equal(current.tags, after.tags)) return reverted;
  const [had, got] = [before.tags ?? [], after.tags ?? []];
  const kept = (current.tags ?? []).filter((tag) => had.includes(tag) || !got.includes(tag));
  return { ...reverted, tags: [...new Set([...kept, ...had.filter((tag) => !got.includes(tag))])] };
}

function revertFields<T extends object>(current: T, before: T, after: T): T {
  const reverted = { ...current };
  for (const key of Object.keys({ ...before, ...after }) as (keyof T)[]) {
    if (equal(before[key], after[key]) || !equal(current[key], after[key])) continue;
    if (key in before) reverted[key] = before[key];
    else delete reverted[key];
  }
  return reverted;
}

/** Decks of earlier versions may repeat a `refId`; those entries go by their order. */
function byRef(entries: readonly DeckCard[]): Map<string, DeckCard> {
  const found = new Map<string, DeckCard>();
  for (const entry of entries) {
    let ref = entry.refId ?? entry.id;
    while (found.has(ref)) ref += '+';
    found.set(ref, entry);
  }
  return found;
}
