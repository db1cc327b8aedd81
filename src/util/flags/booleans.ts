/** Reads flags that may arrive as texts: attributes, query values, message data. */
export const Booleans = {
  isBoolean(value: unknown): value is boolean {
    return typeof value === 'boolean';
  },

  /** The empty text is true, as it is what an attribute without a value holds. */
  isTrueProperty(value: unknown): boolean {
    return typeof value === 'string' ? /^(true|yes|y|on|)$/i.test(value.trim()) : Boolean(value);
  },

  isFalseProperty(value: unknown): boolean {
    return typeof value === 'string' ? /^(false|no|n|off)$/i.test(value.trim()) : !value;
  },
};
