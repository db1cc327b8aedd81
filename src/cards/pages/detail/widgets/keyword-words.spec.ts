/*
 * Runs toKeywordWords over a small glossary and reads the result as text with the linked words in
 * brackets, then checks the symbol flags and the sorted rule numbers without repeats.
 */
import { getRuleReferences, type KeywordOptions, toKeywordWords } from './keyword-words';

/**
 * The entries are chosen to collide: Strike lies inside two longer terms, Mana inside Mana Value,
 * Bury only points elsewhere, T also occurs as {T}, 20 Life begins with two digits, and the open
 * parenthesis has to be escaped before it can be part of a pattern.
 */
const GLOSSARY = {
  Flying: ['Hard to block.', 'See rule 702.9.'],
  'First Strike': ['Hits sooner.'],
  'Double Strike': ['Hits twice.'],
  Strike: ['A blow.'],
  Mana: ['Pays for spells.'],
  'Mana Value': ['The size of a cost.'],
  Bury: ['See Destroy.'],
  T: ['A letter.'],
  '20 Life': ['Where a game starts.'],
  'Cost (Obsolete': ['Holds a sign of patterns.'],
};

/** The text with its keywords in brackets. */
function linked(text: string, options?: KeywordOptions): string {
  const words = toKeywordWords(text, GLOSSARY, options);
  return words.map((entry) => ('keyword' in entry ? `[${entry.word}]` : entry.word)).join('');
}

describe('toKeywordWords', () => {
  it.each<[string, KeywordOptions, string]>([
    ['Flying, first strike', {}, '[Flying], [first strike]'],
    ['Flying Men has flying.', { exclude: ['Flying Men'] }, 'Flying Men has flying.'],
    ['Flying Men has flying.', { exclude: ['', null] }, '[Flying] Men has flying.'],
    ['Flying\n\nMen', { exclude: ['Flying Men'] }, '[Flying]\n\nMen'],
    ['double strike', {}, '[double strike]'],
    ['its mana value', {}, 'its [mana value]'],
    ['Outflying strikers', {}, 'Outflying strikers'],
    ['Bury it.', {}, 'Bury it.'],
    ['Bury it.', { links: true }, '[Bury] it.'],
    ['{T}: Gain 20 life.', {}, '{T}: Gain 20 life.'],
    ['cost (obsolete', {}, 'cost (obsolete'],
  ])('%j with %j reads %j', (text, options, expected) => {
    expect(linked(text, options)).toBe(expected);
  });

  it('marks the words that hold symbols, and the whole text while there is no glossary', () => {
    expect(toKeywordWords('{W}: Flying.', GLOSSARY)).toEqual([
      { word: '{W}: ', symbol: true },
      { word: 'Flying', keyword: 'Flying', definition: GLOSSARY.Flying },
      { word: '.', symbol: false },
    ]);
    // Without a glossary the text is not cut, and symbol is true without any look for braces.
    expect(toKeywordWords('Flying', null)).toEqual([{ word: 'Flying', symbol: true }]);
  });
});

it('lists each rule of a definition once, in order', () => {
  // The repeated 702.19b is listed once, and 20 is passed over because a rule number needs at
  // least three digits.
  const definition = ['See rule 702.19b and rule 120.', 'For 20 life, see rule 702.19b.'];
  expect(getRuleReferences({ word: '', keyword: '', definition })).toEqual(['120', '702.19b']);
});
