/*
 * Exercises the rule lookups on one small rules object whose lines and ids are picked to make the
 * searches, the line limits and the number lookups tell apart near matches. The lookups are pure
 * functions over that object, so the tests share it without any setup.
 */
import * as lookups from './rules-lookups';

const lines = ['702.7a First strike comes early.', '702.7b Strike first.', '702.19 Trample'];
/**
 * The 200 equal lines outnumber both limits checked below, so the limit decides the count and not
 * the supply.
 */
const rules = {
  '1. Basics': { '100. General': Array<string>(200).fill('100.1 Players take turns.') },
  '7. More': { '701. Actions': ['701.1 FIRST, a strike.'], '702. Abilities': lines },
  Glossary: { 'First Strike': ['See rule 702.7.'] },
};

describe('rules lookups', () => {
  it.each<[string, lookups.RuleSearchOptions, string[]]>([
    ['first strike', {}, ['701.1', '702.7a']],
    ['first strike', { headers: true, limit: '3' }, ['701.', '701.1', '702.']],
    [' ', {}, []],
    ['', { force: true, subtopicId: '702. Abilities' }, ['702.7a', '702.7b', '702.19']],
    ['trample', { topicId: '1. Basics' }, []],
    ['trample', { topicId: 'constructor' }, []],
  ])('find %j with %j', (term, options, expected) => {
    const found = lookups.findAllRulesMatching(rules, term, options);
    expect(found.map((line) => line.split(' ')[0])).toEqual(expected);
  });

  it('give more lines for a longer term', () => {
    // "pl" would earn 10 * 2 = 20 lines but gets the minimum of 50. The other term is trimmed to
    // "players t", 9 characters, and gets 90.
    const counts = ['pl', ' players t '].map((term) => lookups.findAllRulesMatching(rules, term));
    expect(counts.map(({ length }) => length)).toEqual([50, 90]);
  });

  it('lead from a rule number to its place', () => {
    // "70" has too few digits and "702.19B" a capital letter, so neither counts as a rule number.
    // The lookup of places is laxer: it compares only the part before the dot, so "702.19B" still
    // finds its subtopic.
    const terms = ['702.19b', ' 100 ', '70', '702.19B', 'rule 702'];
    expect(terms.filter(lookups.isRuleIdTerm)).toEqual(['702.19b', ' 100 ']);
    expect(terms.map((term) => lookups.getSubTopicIdForTerm(rules, term))).toEqual([
      '702. Abilities',
      '100. General',
      undefined,
      '702. Abilities',
      undefined,
    ]);
    expect(lookups.getParentTopicBySubTopicId(rules, '702. Abilities')).toBe(rules['7. More']);
  });

  it('define a keyword however it is written', () => {
    const definition = lookups.getKeywordDefinition(lookups.getGlossary(rules), 'FIRST strike');
    expect(definition?.map(lookups.isRuleLink)).toEqual([true]);
    expect(lookups.getKeywordDefinition(lookups.getGlossary(null), 'flying')).toBeNull();
  });
});
