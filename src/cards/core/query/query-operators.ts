/** The characters that part a property from its value. */
export const QUERY_OPERATORS = [':', '<', '=', '>', '!'] as const;
