type Single = string | number | boolean;

/** A list stands for several conditions on one key, all of which must hold. */
export type SearchValue = Single | readonly Single[];

/**
 * What a card search sends: the controls named here, and conditions whose key is the path of a
 * card field behind its search modifiers ("!~card_faces.type_line"). Inside a text, "," separates
 * alternatives and "+" joins parts that must all hold. A key that begins with "_" holds the
 * combinator of a filter, and is never sent.
 */
export interface SearchOptions {
  /** The page size. */
  limit?: number;
  /** Field paths; a leading "-" sorts downwards. */
  sort?: string | readonly string[];
  /** Fields that the reply must carry. */
  select?: string | readonly string[];
  /** One printing for each card, or for each value of the field named. */
  unique?: boolean | string;
  only?: string;
  [key: string]: SearchValue | null | undefined;
}

export interface QueryParserOptions {
  /** The field that bare words search; "name" by default. */
  bareTermsProperty?: string;
  /** Keeps a default beside a term on the same field, unless their modifiers are the same too. */
  optionsOverrideTerms?: boolean;
  /** Leaves out what is playable in no game, unless the query asks for games, borders or layouts. */
  defaultGames?: boolean;
}
