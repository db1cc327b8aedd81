import type { CardFace, CardListCard } from '../records';

const SUPERTYPES = ['Basic', 'Legendary', 'Ongoing', 'Snow', 'World'];

/** The fields of a card or entry, and the two that only a face has and that tests need most. */
export type CardFixture = Partial<CardListCard> & Pick<CardFace, 'type_line' | 'oracle_text'>;

/** A face whose types follow from its type line, and whose mana value follows from its cost. */
export function buildFace(fields: CardFace = {}): CardFace {
  const { type_line = 'Creature — Bear', mana_cost = '' } = fields;
  const [words = [], subtypes = []] = type_line.split(' — ').map((half) => half.split(' '));
  return {
    name: 'Test Face',
    mana_cost,
    cmc: manaValueOf(mana_cost),
    type_line,
    supertypes: words.filter((word) => SUPERTYPES.includes(word)),
    types: words.filter((word) => !SUPERTYPES.includes(word)),
    subtypes,
    oracle_text: '',
    ...fields,
  };
}

/**
 * A full card record with one face, without prices. Ids follow from the name, and colours and
 * mana value from the cost: `buildCard({ name: 'Shock', mana_cost: '{R}', type_line: 'Instant' })`
 * has the `id` "shock" and the `oracle_id` "oracle-shock".
 */
export function buildCard(fixture: CardFixture = {}): CardListCard {
  const { type_line = 'Creature — Bear', oracle_text = '', ...fields } = fixture;
  const { name = fields.id ?? 'Test Card', mana_cost = '', cmc = manaValueOf(mana_cost) } = fields;
  const slug = name.toLowerCase().replace(/\W+/g, '-');
  const colors = [...'WUBRG'].filter((code) => mana_cost.includes(code));
  return {
    id: slug,
    oracle_id: `oracle-${slug}`,
    name,
    lang: 'en',
    layout: 'normal',
    set_code: 'tst',
    set_name: 'Test Set',
    collector_number: '1',
    released_at: '2020-01-01',
    rarity: 'common',
    games: ['paper'],
    finishes: ['nonfoil', 'foil'],
    cmc,
    mana_cost,
    colors,
    color_identity: [...colors],
    keywords: [],
    legalities: {},
    card_faces: [buildFace({ name, mana_cost, cmc, type_line, oracle_text })],
    all_parts: [],
    rulings: [],
    annotations: [],
    prices: {},
    purchase_uris: {},
    ...fields,
  };
}

function manaValueOf(cost: string): number {
  return (cost.match(/(?<=\{)[^}]+/g) ?? [])
    .filter((symbol) => symbol !== 'X')
    .reduce((total, symbol) => total + (/^\d/.test(symbol) ? parseInt(symbol, 10) : 1), 0);
}
