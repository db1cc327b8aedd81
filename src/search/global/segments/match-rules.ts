import type { RulesData } from '#cards/core/pure';
import { MOD_GROUPS, MOD_ONLY, Strings } from '#util';

/** Lines by subtopic, by topic, in the order of the document. */
export type RuleMatches = ReadonlyMap<string, SubtopicLines>;
export type SubtopicLines = ReadonlyMap<string, readonly string[]>;

const TOPIC_LIMIT = 100;
const SUBTOPIC_LIMIT = 1000;
const LARGEST_BADGE = 50;

/**
 * The lines that hold the term's words in order, found in one pass that serves every level of the
 * screen. Topics and subtopics without any are left out; an empty term keeps everything.
 */
export function matchRules(rules: RulesData, term: string): RuleMatches {
  const pattern = term.trim() && Strings.generateFuzzyRegex(term.trim(), MOD_ONLY, MOD_GROUPS);
  const topics = new Map<string, SubtopicLines>();
  for (const [topicId, topic] of Object.entries(rules)) {
    const subtopics = new Map<string, readonly string[]>();
    for (const [id, all] of Object.entries(topic)) {
      if (!Array.isArray(all)) continue;
      const lines = pattern ? all.filter((line) => pattern.test(line)) : all;
      if (lines.length) subtopics.set(id, pattern ? lines.slice(0, SUBTOPIC_LIMIT) : lines);
    }
    if (subtopics.size || !pattern) topics.set(topicId, subtopics);
  }
  return topics;
}

/** A topic's first matches, each line behind the id of its subtopic. */
export function topicEntries(subtopics: SubtopicLines): string[] {
  const entries: string[] = [];
  for (const [id, lines] of subtopics) {
    for (const line of lines) if (entries.push(id, line) >= TOPIC_LIMIT) return entries;
  }
  return entries;
}

export function badgeOf(count: number): string {
  return count > LARGEST_BADGE ? `${LARGEST_BADGE} +` : String(count);
}
