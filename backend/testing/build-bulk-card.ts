import type { BulkCard } from '../catalogue/bulk-card';

export type { BulkCard };

/** A UUID that follows from a text. */
function uuidOf(text: string): string {
  const hex = process.getBuiltinModule('node:crypto').hash('sha256', text);
  return hex.replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12}).*/, '$1-$2-4$3-8$4-$5');
}

/** A record in the bulk format, for a catalogue of one's own. Ids follow from name, set and number. */
export function buildBulkCard(fields: Partial<BulkCard> & Pick<BulkCard, 'name'>): BulkCard {
  const { name, set = 'tst', collector_number = '1' } = fields;
  return {
    id: uuidOf(`${name} ${set} ${collector_number}`),
    oracle_id: uuidOf(name),
    layout: 'normal',
    set,
    set_name: `Set ${set.toUpperCase()}`,
    collector_number,
    rarity: 'common',
    released_at: '2020-01-01',
    type_line: 'Creature — Bear',
    games: ['paper'],
    finishes: ['nonfoil'],
    ...fields,
  };
}
