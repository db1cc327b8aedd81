/*
 * Pins down the conditions that parseFilters makes from widget states. The table runs list filters
 * through the combinators, field by field, and the tests after it cover sliders, switches, sets,
 * bare combinators and a bare answer. Expected objects are compared whole, so an extra condition
 * fails a test just as a missing one does.
 */
import { parseFilters } from './parse-filters';
import type { FilterCombinator } from './search-filter';
import type { SearchOptions } from './search-options';

/**
 * Serves as the chosen values too. Choosing as many as mana_cost allows leads to the conditions on
 * whether there is a cost.
 */
const SYMBOLS = [...'WUBRGC'];
/**
 * What "only" and "exactly" rule out comes from here. There is no entry for rarities, so choosing
 * only "rare" excludes nothing.
 */
const ALLOWED = {
  colors: [...'WUBRG'],
  mana_cost: SYMBOLS,
  legalities: ['standard', 'modern', 'legacy'],
  keywords: ['Flying', 'Haste', 'Reach'],
};
const TEXT = 'card_faces.oracle_text';

// A row holds the filter key, the combinator, the chosen values and the expected conditions. C
// doesn't appear in the colour results: "not" with C and R becomes only W, U, B or G, with R ruled
// out. In the text rows a leading "-" negates a phrase, and a repeated phrase counts once.
it.each<[string, FilterCombinator, string[], SearchOptions]>([
  ['colors', 'any', ['R', 'G'], { colors: 'R,G' }],
  ['colors', 'all', ['R', 'G'], { colors: ['R', 'G'] }],
  ['colors', 'not', ['R', 'G'], { '!colors': 'R,G' }],
  ['colors', 'only', ['R', 'G'], { ':colors': 'R,G', '!colors': 'W,U,B' }],
  ['colors', 'exactly', ['R', 'G'], { ':colors': 'R+G', '!colors': 'W,U,B' }],
  ['colors', 'only', [...'WUBRG'], { ':colors': 'W,U,B,R,G' }],
  ['colors', 'any', ['C', 'R'], { colors: 'R,$ne' }],
  ['colors', 'only', ['C'], { '!colors': 'W,U,B,R,G' }],
  ['colors', 'exactly', ['C'], { '!colors': 'W,U,B,R,G' }],
  ['colors', 'not', ['C', 'R'], { ':colors': 'W,U,B,G', '!colors': 'R' }],
  ['colors', 'not', [], { _colors: 'not' }],
  ['keywords', 'any', ['Flying', '"First  strike" '], { '~:keywords': ['Flying,First strike'] }],
  ['keywords', 'any', ['10,000 Needles'], { '~:keywords': ['"10,000 Needles"'] }],
  ['keywords', 'all', ['Flying', 'Haste'], { '~:keywords': ['Flying+Haste'] }],
  ['keywords', 'not', ['Flying'], { '~:!keywords': ['Flying'] }],
  ['keywords', 'only', ['Flying', 'Haste'], { ':keywords': 'Flying,Haste', '!keywords': 'Reach' }],
  ['mana_cost', 'any', ['R', 'G'], { '~mana_cost': 'R,G' }],
  ['mana_cost', 'all', ['R', 'G'], { '~mana_cost': 'R+G' }],
  ['mana_cost', 'only', ['R', 'G'], { '~!mana_cost': '{W},{U},{B},{C}', '~mana_cost': '{R},{G}' }],
  ['mana_cost', 'any', SYMBOLS, { '!mana_cost': [''] }],
  ['mana_cost', 'not', SYMBOLS, { mana_cost: [''] }],
  ['mana_cost', 'all', SYMBOLS, { mana_cost: ['$ne'] }],
  [
    'collector_number',
    'all',
    ['<50', '!42'],
    { collector_number: ['<50'], '!collector_number': '42' },
  ],
  ['collector_number', 'any', ['!42'], { '!collector_number': '42' }],
  ['rarities', 'only', ['rare'], { ':rarity': 'rare' }],
  [
    'text',
    'any',
    ['draw a card', '-discard', 'scry', 'scry'],
    { [`#${TEXT}`]: ['"draw a card" || "scry"'], [`#!${TEXT}`]: ['"discard"'] },
  ],
  ['text', 'not', ['draw', 'scry'], { [`#!${TEXT}`]: ['"draw"', '"scry"'] }],
  [
    'legalities',
    'only',
    ['standard'],
    {
      ':legalities': 'standard@legal|restricted',
      '!legalities': 'modern@legal|restricted,legacy@legal|restricted',
    },
  ],
])('reads %s, %s of %j', (key, combinator, value, conditions) => {
  expect(parseFilters({ [key]: { type: 'list', combinator, value } }, ALLOWED)).toEqual(conditions);
});

it('reads sliders, switches, sets and bare combinators', () => {
  // cmc is narrowed at both ends and power at neither, so power gets an empty list. name has no
  // type and leaves just its combinator, and the null filter leaves nothing.
  const conditions = parseFilters({
    cmc: { type: 'slider', value: { lower: 2, upper: 5, min: 0, max: 15 } },
    power: { type: 'slider', value: { lower: 0, upper: 15, min: 0, max: 15 } },
    unique: { type: 'boolean', value: false },
    foil: { type: 'boolean', value: 'yes' },
    sets: { type: 'list', value: [{ code: 'm21' }, { code: 'znr' }] },
    name: { combinator: 'only' },
    artists: null,
  });
  // The sets have no underscore key, because a list with values says its combinator in the
  // condition itself.
  expect(conditions).toEqual({
    'card_faces.cmc': ['>=2', '<=5'],
    '_card_faces.cmc': 'any',
    'card_faces.power': [],
    '_card_faces.power': 'any',
    unique: false,
    _unique: 'any',
    foil: true,
    _foil: 'any',
    set_code: 'm21,znr',
    _name: 'only',
  });
});

it('takes the bare answer of a yes/no widget for a list of one', () => {
  // The answer stays the text "false"; it is not turned into a boolean as a filter of that type
  // would be.
  expect(parseFilters({ promo: { type: 'list', value: 'false' } })).toEqual({ promo: 'false' });
});
