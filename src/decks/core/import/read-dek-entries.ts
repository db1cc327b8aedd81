import { Booleans, isPlainRecord, JsonConverter, Numbers, Objects, Strings } from '#util';
import type { ParsedLine } from './import-result';
import { straightenEnclosingQuotes } from './import-texts';

/** The entries of an MTGO deck file (.dek). This brings in the XML library. */
export function readDekEntries(text: string): ParsedLine[] {
  return readCardElements(text).map((entry, number) => {
    const textOf = (attribute: string) => String(entry[attribute] ?? '');
    const name = Strings.sanitizeQuotes(textOf('name'));
    return {
      number,
      text: [`quantity: ${textOf('quantity')}`, `name: ${name}`, `mtgo_id: ${textOf('catid')}`],
      parsed: {
        quantity: Numbers.ensureInteger(entry['quantity'], 1),
        name,
        mtgo_id: Numbers.ensureInteger(entry['catid']),
        details: { finish: 'nonfoil' },
        zone: textOf('sideboard') && Booleans.isTrueProperty(entry['sideboard']) ? 'sb' : 'main',
      },
    };
  });
}

function readCardElements(text: string): Record<string, unknown>[] {
  try {
    const options = { lowerCaseTags: true, attrPrefix: '', parseValues: true };
    const file = JsonConverter.toJson(straightenEnclosingQuotes(text), options);
    return [Objects.get<unknown>(file, 'deck.cards')].flat().filter(isPlainRecord);
  } catch {
    // No XML after all, so one of the other formats gets its turn.
    return [];
  }
}
