/** How the values of a field are matched. */
export type FieldKind =
  /** Ids, codes and numbers: only as a whole, or by comparison. */
  | 'code'
  /** A vocabulary: as a whole, and in a loose search also by the beginnings of words. */
  | 'word'
  /** Names: as a whole without modifiers, else by parts. */
  | 'name'
  /** Running text: always by parts. */
  | 'prose'
  | 'typeLine'
  | 'flag'
  | 'manaCost'
  | 'colors'
  | 'legalities';

const CARD_FIELDS: Partial<Record<FieldKind, string>> = {
  code: `id oracle_id quivane_id lang set_code collector_number released_at preview frame cmc
    max_quantity prices tcgplayer_id tcgplayer_etched_id cardkingdom_id cardkingdom_foil_id
    cardkingdom_etched_id arena_id mtgo_id mtgo_foil_id multiverse_ids card_faces all_parts.id
    tags.id`,
  word: `layout rarity border_color promo_types frame_effects games games_available finishes
    keywords tags tags.name tags.group all_parts.component annotations.type`,
  name: 'name flavor_name quivane_name set_name all_parts all_parts.name',
  prose: 'rulings annotations',
  flag: 'promo reprint variation booster oversized digital reserved full_art textless story_spotlight foil nonfoil',
  manaCost: 'mana_cost',
  colors: 'colors color_identity',
  legalities: 'legalities',
};

const FACE_FIELDS: Partial<Record<FieldKind, string>> = {
  code: 'cmc power toughness loyalty defense',
  word: 'types subtypes supertypes watermark',
  name: 'name artist',
  prose: 'oracle_text flavor_text',
  typeLine: 'type_line',
  manaCost: 'mana_cost',
  colors: 'color_indicator',
};

/** The fields that one face may be asked to compare, such as its power with its toughness. */
export const FACE_NUMBERS = ['cmc', 'power', 'toughness', 'loyalty', 'defense'] as const;

/** Records whose members are too many to list; they are matched as the record is. */
const OPEN_RECORD = /^(prices|preview|all_parts|rulings|annotations|legalities)\./;

function kindsOf(fields: Partial<Record<FieldKind, string>>, prefix = ''): [string, FieldKind][] {
  return Object.entries(fields).flatMap(([kind, names]) =>
    names.split(/\s+/).map((name): [string, FieldKind] => [prefix + name, kind as FieldKind]),
  );
}

const KINDS = new Map([...kindsOf(CARD_FIELDS), ...kindsOf(FACE_FIELDS, 'card_faces.')]);

/** How the field at this path is matched; undefined if cards have no such field. */
export function fieldKind(path: string): FieldKind | undefined {
  return KINDS.get(path) ?? KINDS.get(OPEN_RECORD.exec(path)?.[1] ?? '');
}
