import { randomUUID } from 'node:crypto';
import { createEmptyDeck, type Deck, type DeckCard } from '#decks/core/pure';
import { Dates, isPlainRecord, Numbers } from '#util';
import type { Catalogue } from '../catalogue/catalogue';
import type { TimeLimit } from '../search/time-limit';

/** A deck as an earlier version of the application stored it. */
export type OldDeck = Record<string, unknown> & { id: string };

const text = (value: unknown) => (typeof value === 'string' ? value : undefined);
const flag = (value: unknown) => (typeof value === 'boolean' ? value : undefined);
const record = (value: unknown) => (isPlainRecord(value) ? value : undefined);
const list = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** Keeps what fits a deck. The result has never been saved, so it has no owner and no version. */
export function convertDeck(old: OldDeck, catalogue: Catalogue, limit: TimeLimit): Deck {
  const zone = (key: string) =>
    list(old[key]).flatMap((entry) => {
      limit.check();
      return toEntry(entry, catalogue) ?? [];
    });
  const icon = identify(record(old['featuredCard']) ?? {}, catalogue);
  return createEmptyDeck({
    id: old.id,
    name: text(old['name']),
    description: text(old['description']),
    format: text(old['format'])?.trim().toLowerCase(),
    notes: text(old['notes']),
    private: flag(old['private']),
    inventoryEnabled: flag(old['inventoryEnabled']),
    featuredCard: icon,
    tags: list(old['tags']).flatMap((tag) => text(tag) ?? []),
    main: zone('main'),
    sb: zone('sb'),
    command: zone('command'),
    maybe: zone('maybe'),
    tokens: zone('tokens'),
    archetypes: list(old['archetypes']),
    sideboardPlans: list(old['sideboardPlans']),
    details: record(old['details']) ?? {},
    created: Dates.ensureDate(old['created'], new Date()),
    updated: Dates.ensureDate(old['updated'], new Date()),
  });
}

function toEntry(value: unknown, catalogue: Catalogue): DeckCard | undefined {
  const old = record(value) ?? {};
  const ids = identify(old, catalogue);
  const quantity = Numbers.ensureInteger(old['quantity'], 1);
  if (!ids || quantity <= 0) return undefined;
  const refId = text(old['refId']) ?? randomUUID();
  return { ...ids, refId, quantity, details: record(old['details']), foil: flag(old['foil']) };
}

/** Fills in an entry's missing printing id or oracle id from the catalogue. */
function identify(old: Record<string, unknown>, { index }: Catalogue) {
  const [id = '', oracle_id = '', name = ''] = [old['id'], old['oracle_id'], old['name']].map(text);
  if (id && oracle_id) return { id, oracle_id };
  // By the index alone: a request may name a hundred thousand cards.
  const row =
    (id ? index.rowsOfIds([id])[0] : undefined) ??
    index.rowsWith('oracle_id', oracle_id)[0] ??
    index.rowsWith('name', name)[0];
  if (row === undefined) return undefined;
  return { id: index.valueAt('id', row), oracle_id: index.valueAt('oracle_id', row) };
}
