import { getOwn, MOD_GROUPS, MOD_ONLY, type Nil, Numbers, Strings } from '#util';
import type { RulesData, RulesGlossary, RulesTopic } from './rules-document';

export interface RuleSearchOptions {
  /** How many entries at most, headers included. */
  limit?: number | string | Nil;
  topicId?: string | Nil;
  subtopicId?: string | Nil;
  /** Puts the id of its subtopic before each line. */
  headers?: boolean;
  /** Lets an empty term match every line. */
  force?: boolean;
}

const RULE_NUMBER_LENGTH = 3;

export function getGlossary(rules: RulesData | Nil): RulesGlossary | null {
  const key = getAllTopicIds(rules).find((id) => id.toLowerCase() === 'glossary');
  return getOwn(rules, key ?? '') ?? null;
}

export function getAllTopicIds(rules: RulesData | Nil): string[] {
  return Object.keys(rules ?? {});
}

export function getAllSubTopicIds(rules: RulesData | Nil, topicId: string | Nil): string[] {
  return getSubTopicIds(getOwn(rules, topicId ?? ''));
}

/** The ids of a topic's sub-topics. For the glossary, these are its terms. */
export function getSubTopicIds(topic: RulesTopic | Nil): string[] {
  return Object.keys(topic ?? {});
}

export function getSubTopicById(topic: RulesTopic | Nil, id: string | Nil): string[] {
  const lines = getOwn(topic, id ?? '');
  return Array.isArray(lines) ? lines : [];
}

export function getParentTopicBySubTopicId(
  rules: RulesData | Nil,
  subtopicId: string | Nil,
): RulesTopic | null {
  return subtopicId ? (getOwn(rules, findTopicId(rules, subtopicId) ?? '') ?? null) : null;
}

export function getKeywordDefinition(
  glossary: RulesGlossary | Nil,
  keyword: string | Nil,
): string[] | Nil {
  if (!glossary || !keyword) return null;
  return getOwn(glossary, Strings.capitalize(keyword.toLowerCase()));
}

export function findAllTopicsMatching(rules: RulesData | Nil, text: string): RulesTopic[] {
  return Object.entries(rules ?? {}).flatMap(([id, topic]) => (id.includes(text) ? [topic] : []));
}

export function findAllSubTopicsMatching(
  topic: RulesTopic | Nil,
  text: string | Nil,
): { id: string; rules: string[] }[] {
  return getSubTopicIds(topic)
    .filter((id) => text && id.includes(text))
    .map((id) => ({ id, rules: getSubTopicById(topic, id) }));
}

/** The lines that hold the words of the term in the typed order. */
export function findAllRulesMatching(
  rules: RulesData | Nil,
  term: string | Nil,
  options: RuleSearchOptions = {},
): string[] {
  const words = term?.trim() ?? '';
  if (!words && !options.force) return [];
  // Short terms match nearly everything, so they get the fewest lines.
  const limit = Numbers.ensureInteger(options.limit) || Math.max(50, 10 * words.length);
  const pattern = Strings.generateFuzzyRegex(words, MOD_ONLY, MOD_GROUPS);

  const found: string[] = [];
  for (const topicId of options.topicId ? [options.topicId] : getAllTopicIds(rules)) {
    const topic = getOwn(rules, topicId);
    for (const id of options.subtopicId ? [options.subtopicId] : getSubTopicIds(topic)) {
      for (const line of getSubTopicById(topic, id)) {
        if (!pattern.test(line)) continue;
        if (options.headers) found.push(id);
        if (found.push(line) >= limit) return found.slice(0, limit);
      }
    }
  }
  return found;
}

/** Whether the text is a rule number, such as "702" or "702.19b". */
export function isRuleIdTerm(text: string | Nil): boolean {
  return /^\s*\d{3,}\.?[a-z\d]*\s*$/.test(text ?? '');
}

export function isRuleIdTermSuffixed(text: string | Nil): boolean {
  return !!text?.includes('.');
}

export function getTopicIdForTerm(rules: RulesData | Nil, term: string | Nil): string | undefined {
  const number = term?.trim() ?? '';
  return number.length < RULE_NUMBER_LENGTH ? undefined : findTopicId(rules, number);
}

export function getSubTopicIdForTerm(
  rules: RulesData | Nil,
  term: string | Nil,
): string | undefined {
  const [number = ''] = term?.trim().split('.') ?? [];
  const subtopicIds = getAllSubTopicIds(rules, getTopicIdForTerm(rules, term));
  return subtopicIds.find((id) => id.startsWith(number));
}

/** Whether a glossary line only points to another entry. */
export function isRuleLink(line: string | Nil): boolean {
  return !!line?.startsWith('See ');
}

function findTopicId(rules: RulesData | Nil, ruleNumber: string): string | undefined {
  return getAllTopicIds(rules).find((id) => id.startsWith(ruleNumber.charAt(0)));
}
