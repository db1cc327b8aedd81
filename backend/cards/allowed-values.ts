/*
 * Collects the choices that the search filters offer. Most come from the values that occur in the
 * index's columns, while colors and yes-or-no filters have fixed lists. Each call walks all rows
 * of every column it reads.
 */
import { RARITIES } from '#cards/core/pure';
import type { CardIndex } from '../search/card-index';

/** The filters that offer whatever occurs in a field, by their keys. */
const FIELDS = {
  artists: 'card_faces.artist',
  border_color: 'border_color',
  cmc: 'card_faces.cmc',
  finishes: 'finishes',
  frame: 'frame',
  frame_effects: 'frame_effects',
  games: 'games',
  keywords: 'keywords',
  lang: 'lang',
  layout: 'layout',
  promo_types: 'promo_types',
  subtypes: 'card_faces.subtypes',
  supertypes: 'card_faces.supertypes',
  types: 'card_faces.types',
  watermark: 'card_faces.watermark',
};

/**
 * Kept in this order, as these lists don't pass through the sorting of valuesOf.
 */
const COLORS = ['W', 'U', 'B', 'R', 'G'];
const YES_NO = ['true', 'false'];

/** What the search filters offer, by filter key. */
export function allowedValues(index: CardIndex): Record<string, string[]> {
  // Numeric comparison puts "2" before "10", which matters for mana values.
  const { compare } = new Intl.Collator('en', { numeric: true });
  // Duplicates are dropped before splitting to save work, and again after it, since different
  // values can share a part: "{2}{R}" and "{R}" both give "R".
  const valuesOf = (path: string, split = (value: string) => [value]) => {
    const column = index.column(path);
    const values = new Set(index.rows.flatMap((row) => column.entryAt(row)));
    return [...new Set([...values].flatMap(split))].sort(compare);
  };
  // A legality such as "modern@legal" is cut to "modern". The known rarities come first in their
  // own order, followed by others that occur.
  return {
    ...Object.fromEntries(Object.entries(FIELDS).map(([key, path]) => [key, valuesOf(path)])),
    colors: COLORS,
    color_identity: COLORS,
    legalities: valuesOf('legalities', (status) => status.split('@', 1)),
    mana_cost: valuesOf('mana_cost', (cost) => cost.match(/(?<=\{)[^}]+/g) ?? []),
    rarities: [...new Set([...RARITIES, ...valuesOf('rarity')])],
    promo: YES_NO,
    reprint: YES_NO,
    reserved: YES_NO,
  };
}
