/** Lines by subtopic id, such as "702. Keyword Abilities". */
export type RulesTopic = Record<string, string[]>;

/** Definition lines by term. */
export type RulesGlossary = RulesTopic;

/** Topics by id, such as "7. Additional Rules"; the glossary stands among them. */
export type RulesData = Record<string, RulesTopic>;

export interface RulesMetadata {
  effective: string | null;
  updated: string | null;
}

/** The rules as the back end sends them. */
export interface RulesDocument {
  metadata?: RulesMetadata | null;
  [topicId: string]: RulesTopic | RulesMetadata | null | undefined;
}
