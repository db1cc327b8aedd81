/** Text that is safe to read as HTML, because everything inserted into it was escaped. */
export class Markup {
  private constructor(private readonly source: string) {}

  /** See `html`. */
  static fromTemplate(parts: TemplateStringsArray, values: readonly unknown[]): Markup {
    return new Markup(parts.reduce((text, part, i) => text + insert(values[i - 1]) + part));
  }

  /**
   * Makes markup of a whole external document, such as an announcement, with the given sanitiser.
   */
  static sanitized(source: string, sanitize: (source: string) => string | null): Markup {
    return new Markup(sanitize(source) ?? '');
  }

  toString(): string {
    return this.source;
  }
}

/**
 * The one way to put markup into a message: html`Removed <b>${deck.name}</b>`. Inserted values are
 * escaped, except other markup; lists are joined; null, undefined and false leave nothing.
 * Attribute values must stand in quotes.
 */
export function html(parts: TemplateStringsArray, ...values: unknown[]): Markup {
  return Markup.fromTemplate(parts, values);
}

const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

function insert(value: unknown): string {
  if (value instanceof Markup) return value.toString();
  if (Array.isArray(value)) return value.map(insert).join('');
  if (value == null || value === false) return '';
  return String(value).replace(/[&<>"']/g, (sign) => ENTITIES[sign]!);
}
