export type JsonSchema = Record<string, unknown>;

/** The building blocks of the routes' JSON schemas. */
export const Schema = {
  text: (maxLength = 1000, minLength = 0): JsonSchema => ({ type: 'string', minLength, maxLength }),
  integer: (minimum: number, maximum: number): JsonSchema => ({
    type: 'integer',
    minimum,
    maximum,
  }),
  number: (minimum: number, maximum: number): JsonSchema => ({ type: 'number', minimum, maximum }),
  flag: { type: 'boolean' } as JsonSchema,
  id: { type: 'string', minLength: 1, maxLength: 100 } as JsonSchema,
  /** A list schema. In a query string, a key that occurs once gives a list of one. */
  list: (items: JsonSchema, maxItems = 100_000): JsonSchema => ({ type: 'array', items, maxItems }),
  /** Members that are not listed are dropped before the route sees the record. */
  record: (
    required: Record<string, JsonSchema>,
    optional: Record<string, JsonSchema> = {},
  ): JsonSchema => ({
    type: 'object',
    properties: { ...required, ...optional },
    required: Object.keys(required),
    additionalProperties: false,
  }),
  /**
   * A schema for records written by devices: any field may be absent or null unless it is
   * required, and none is dropped.
   */
  openRecord: (
    members: Record<string, JsonSchema> = {},
    required: Record<string, JsonSchema> = {},
  ): JsonSchema => ({
    type: 'object',
    properties: {
      ...required,
      ...Object.fromEntries(
        Object.entries(members).map(([name, schema]) => [name, { ...schema, nullable: true }]),
      ),
    },
    required: Object.keys(required),
  }),
};
