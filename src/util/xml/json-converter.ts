/* eslint-disable @typescript-eslint/no-deprecated -- the replacements are three more packages */
import { XMLBuilder, XMLParser } from 'fast-xml-parser';

export interface XmlOptions {
  /** Marks the keys that stand for attributes; "$" by default. */
  attrPrefix?: string;
  /** Reads the names of elements and attributes in lower case. */
  lowerCaseTags?: boolean;
  /** Reads numbers and booleans as such. */
  parseValues?: boolean;
}

/** The XML library is large: only code that is loaded on demand may use this. */
export const JsonConverter = {
  /** A repeated element becomes a list, a single one does not. Fails on text that is not XML. */
  toJson(
    xml: string,
    { attrPrefix = '$', lowerCaseTags = false, parseValues = false }: XmlOptions = {},
  ): Record<string, unknown> {
    const rename = lowerCaseTags && ((name: string) => name.toLowerCase());
    const parser = new XMLParser({
      attributeNamePrefix: attrPrefix,
      ignoreAttributes: false,
      ignoreDeclaration: true,
      // Without this, references by number such as "&#39;" are left as they stand.
      htmlEntities: true,
      parseAttributeValue: parseValues,
      parseTagValue: parseValues,
      transformAttributeName: rename,
      transformTagName: rename,
    });
    return parser.parse(xml.trimStart(), true);
  },

  /** Writes keys as elements, lists as repeated elements and prefixed keys as attributes. */
  fromJson(value: object, { attrPrefix = '$' }: XmlOptions = {}): string {
    const builder = new XMLBuilder({
      attributeNamePrefix: attrPrefix,
      format: true,
      ignoreAttributes: false,
      suppressBooleanAttributes: false,
    });
    return builder.build(value);
  },
};
