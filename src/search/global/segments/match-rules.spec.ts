/*
 * Checks that the single pass of `matchRules` gives each topic the same entries as a separate
 * `findAllRulesMatching`, and no key to a topic without hits.
 */
import { findAllRulesMatching } from '#cards/core';
import { matchRules, topicEntries } from './match-rules';

const RULES = {
  '1. Basics': { '100. Cards': ['100.1 A card has a name.'], '101. Empty': [] },
  '7. Keywords': {
    '702. Abilities': Array.from({ length: 70 }, (_, line) => `702.${line} Flying (see reach)`),
  },
  Glossary: { Flying: ['Only flying and reach block it.'] },
};

describe('matchRules', () => {
  it.each(['flying', 'flying reach', '702.1', '(', '\\', 'nothing', 'a '.repeat(2500)])(
    'finds in one pass what a search of each topic finds (%#)',
    (term) => {
      const matches = matchRules(RULES, term);
      for (const topicId of Object.keys(RULES)) {
        // The limit of 100 lies above the 70 lines of the largest topic, so the expected list
        // isn't cut short.
        const expected = findAllRulesMatching(RULES, term, { topicId, limit: 100, headers: true });
        expect(topicEntries(matches.get(topicId) ?? new Map())).toEqual(expected);
        expect(matches.has(topicId)).toBe(expected.length > 0);
      }
    },
  );
});
