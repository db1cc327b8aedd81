/*
 * Checks the parser from the outside, through a QueryParser instance. A table pairs typed queries
 * with the exact conditions they must give; further tests cover the merging of defaults, the
 * restriction to playable cards and the two helpers that inspect or join options. A property test
 * feeds random text to the parser to show that it does not throw. The parser keeps no state
 * between calls, so one instance serves all the tests.
 */
import * as fc from 'fast-check';
import { QueryParser } from './query-parser';
import type { SearchOptions } from './search-options';

const parser = new QueryParser();
/**
 * The values are compared as text, so the order of these types must match the one in the trait
 * table.
 */
const PERMANENTS = 'Artifact,Creature,Land,Planeswalker,Enchantment';

describe('parseQuery', () => {
  // Rows are grouped by topic: syntax, bare words, numbers, colours, rarities and traits. In the
  // expected values the entries of a list must all hold, a comma separates alternatives and a plus
  // joins parts. So "c<rg" asks for red or green, and excludes the other three colours as well as
  // red and green together; its negation "W,U,B,R+G" is satisfied by any one of those.
  it.each<[string, SearchOptions]>([
    ['t:goblin', { '~card_faces.type_line': ['goblin'] }],
    ['T=goblin', { '#card_faces.type_line': ['goblin'] }],
    ['-t:goblin -t:elf', { '!~card_faces.type_line': ['goblin', 'elf'] }],
    ['t:legendary+creature', { '~card_faces.type_line': ['legendary creature'] }],
    ['o:“+1/+1 counter”', { '~:card_faces.oracle_text': ['"+1/+1 counter"'] }],
    ['ｔ：goblin　Ｋｉｎｇ', { '~card_faces.type_line': ['goblin'], '~name': 'king' }],
    ['-o:Enters+the+battlefield', { '!card_faces.oracle_text': ['enters'] }],
    ['t:', { '~card_faces.type_line': [''] }],
    ['name:', { '~name': [''] }],
    ['Circle of Protection: Red', { '~name': 'circle of protection red' }],
    ['"Circle of Protection: Red"', { '~name': 'circle of protection  red' }],
    ['"Summon: Titan"', { '~name': 'summon  titan' }],
    ['constructor:x', { '~constructor': ['x'] }],
    ['fprice>5', { '~prices.tcgplayer.prices_foil.market': ['>5'] }],
    ['-n=bolt', { '!~:^name': ['bolt'] }],
    ['m={r}{r}', { ':^mana_cost': ['{r}{r}'] }],
    ['m:{r}', { '~mana_cost': ['{r}'] }],
    ['in:booster in:bundle', { '~:booster': ['true'], '~:promo_types': ['bundle'] }],

    ['lightning bolt', { '~name': 'lightning bolt' }],
    ['Lightning -bolt', { '~name': 'lightning', '!~name': 'bolt' }],
    ['goblin t:elf', { '~card_faces.type_line': ['elf'], '~name': 'goblin' }],
    ['n:bolt n:of chain', { '~name': 'bolt of chain' }],
    ["urza's will-o", { '~name': 'urza s will-o' }],
    ["o:can't o:don't", { '~:card_faces.oracle_text': ["can't", "don't"] }],
    ["urza's o:'a card'", { '~:card_faces.oracle_text': ["'a card'"], '~name': "urza's" }],
    ['Kapow!', { '~name': 'kapow ' }],
    ['r+d', { '~name': 'r%2Bd' }],
    ["R+D's+x", { '~name': 'r%2Bd s x' }],

    ['pow>=3', { '~:card_faces.power': ['>=3'] }],
    ['pow>tou', { '~:card_faces.power': ['>card_faces.toughness'] }],
    ['mv=3 loy<mana', { '~:card_faces.cmc': ['3'], '~:card_faces.loyalty': ['<card_faces.cmc'] }],

    ['c:rg', { colors: ['R,G'] }],
    ['c=rg', { ':colors': ['R+G'] }],
    ['c!=r', { '!:colors': ['R'] }],
    ['=c=r', { colors: ['R'] }],
    ['c>=rg', { colors: ['R', 'G'] }],
    ['c>rg', { colors: ['R', 'G', 'W,U,B'] }],
    ['-c>=rg', { '!colors': ['R+G+W', 'R+G+U', 'R+G+B', 'R+G'] }],
    ['c<=rg', { colors: ['R,G'], '!colors': ['W,U,B'] }],
    ['c<rg', { colors: ['R,G'], '!colors': ['W,U,B', 'R+G'] }],
    ['-c<=rg', { colors: ['W,U,B'] }],
    ['-c<rg', { colors: ['W,U,B,R+G'] }],
    ['-c<=wubrg', { colors: ['F'] }],
    ['ci:r,azorius,green', { color_identity: ['W,U', 'R,G'] }],
    ['c:colorless', { colors: ['$ne'] }],
    ['-c:c', { colors: ['W,U,B,R,G'] }],
    ['c>c', { colors: ['W,U,B,R,G'] }],
    ['c>=c', { colors: ['C'] }],
    ['c<=c', { '!colors': ['W,U,B,R,G'] }],
    ['c<c', { colors: ['F'] }],

    ['r:r,m,x', { '~:rarity': ['rare,mythic'] }],
    ['r:Bonus', { '~:rarity': ['bonus'] }],
    ['r>=u', { '~:rarity': ['rare,mythic,special,uncommon'] }],
    ['r<u', { '~:rarity': ['common'] }],
    ['r>s', { '~:rarity': ['$ne'] }],
    ['r!u', { '!rarity': ['uncommon'] }],

    ['is:permanent', { '~:card_faces.types': [PERMANENTS] }],
    ['not:permanent', { '!card_faces.types': [PERMANENTS] }],
    ['is:vanilla', { '~:card_faces.types': ['Creature'], 'card_faces.oracle_text': ['""'] }],
    ['not:vanilla', { '!card_faces.oracle_text': ['""'] }],
    ['not:frenchvanilla', { '~card_faces.oracle_text': [':,whenever,during,"at the"'] }],
    ['not:party', { '!~card_faces.type_line': ['Cleric,Rogue,Warrior,Wizard'] }],
    ['is:mdfc', { '~:layout': ['modal_dfc'] }],
    ['is:Saga is:toString', { '~:card_faces.type_line': ['Saga', 'toString'] }],
    [
      'is:bear',
      {
        '~:card_faces.types': ['Creature'],
        '~:card_faces.power': [2],
        '~:card_faces.toughness': [2],
        '~:card_faces.cmc': [2],
      },
    ],
    [
      'is:commander',
      {
        '~:card_faces.oracle_text': [
          '"can be your commander" || ~:card_faces.type_line="Legendary Creature"',
        ],
      },
    ],
  ])('reads %s', (query, conditions) => {
    // Entries are compared as arrays because toEqual ignores the order of keys in an object. This
    // also pins that properties precede bare words: "goblin t:elf" must list the type line before
    // the name.
    expect(Object.entries(parser.parseQuery(query))).toEqual(Object.entries(conditions));
  });

  it('adds the defaults that no term overrides', () => {
    const defaults = { colors: 'W', id: 'a', lang: null, _name: 'only', limit: 100 };
    // The negated colour displaces the default "colors", yet "~oracle_id" leaves "id" in place
    // although it ends in the same letters. "lang" is dropped for being null, and "_name" shows
    // only in the key of "elf".
    const terms = { '!colors': ['R'], '~oracle_id': ['b'], '~:^name': 'elf' };
    const query = '-c:r oracle_id:b elf';
    expect(parser.parseQuery(query, defaults)).toEqual({ ...terms, id: 'a', limit: 100 });
    // With this option the keys must be identical to clash, and "!colors" differs from "colors",
    // so the default stays.
    expect(parser.parseQuery(query, defaults, { optionsOverrideTerms: true })['colors']).toBe('W');
  });

  it('asks for playable cards unless the query is after odd ones', () => {
    const options = { defaultGames: true, bareTermsProperty: 'set_name' };
    // A blank query yields no terms, which leaves the restriction on games alone.
    expect(parser.parseQuery(' ', {}, options)).toEqual({ games: '$exists' });
    // "is:token" becomes a condition on the layout, and that is enough to leave "games" out. The
    // bare word goes to the field named in the options.
    expect(parser.parseQuery('is:token x', {}, options)).toEqual({
      '~:layout': ['token'],
      '~set_name': 'x',
    });
  });

  it('never fails, whatever is typed', async () => {
    // Strings are built from operators, quotes, brackets and a letter outside \w, plus words that
    // lead into the colour, rarity, trait and number branches.
    const unit = fc.constantFrom(...':<=>!-~+"\'\\(,[ é', 'c', 'r', 'is', 'pow');
    // The default key "(" would be an invalid pattern if keys were ever compiled into a regular
    // expression during the merge.
    await fc.assert(
      fc.property(fc.string({ unit }), (text) => !!parser.parseQuery(text, { '(': 1 })),
    );
  });
});

describe('questions about options', () => {
  it('knows a search for nothing but a name', () => {
    // "unique" is passed as a default, so it ends up among the options and has to be ignored by
    // name for a search to count as plain.
    const isPlain = (query: string, ignore?: string) =>
      parser.isDefaultNameSearch(parser.parseQuery(query, { unique: true }), { ignore });
    // An empty query passes as well, since no key is left to object.
    expect([isPlain('bolt', 'unique'), isPlain('', 'unique')]).toEqual([true, true]);
    // The first fails on "unique" alone, the second on the added colour.
    expect([isPlain('bolt'), isPlain('bolt c:r', 'unique')]).toEqual([false, false]);
  });

  it('joins the values that are set', () => {
    // Null and the empty string are left out rather than quoted.
    expect(parser.joinTerms(['m21', null, '', 'znr'])).toBe('"m21","znr"');
    expect(parser.joinTerms(undefined)).toBe('');
  });
});
