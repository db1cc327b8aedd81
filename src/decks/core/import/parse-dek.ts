/*
 * Turns each entry of the deck text into a printing through three searches, each asking only for
 * what the ones before left open: regular IDs, then foil IDs, then names. The results are pooled
 * before the lines are walked in order, so the searches must be finished first. A line without a
 * match stays in the result's lines but adds no card.
 */
import type { SearchOptions } from '#cards/core/pure';
import { Arrays, Numbers } from '#util';
import type { CardLookup } from './card-lookup';
import { getMtgoIDMatches, setResult, warnOfSubstitute } from './card-matches';
import { createImportResult, type ImportResult, type ParsedLine } from './import-result';
import { NameIndex } from './name-index';

/** Reads an MTGO deck file (.dek), which names printings by their `CatID`. */
export async function parseDek(
  text: string,
  lookup: CardLookup,
  options?: SearchOptions,
): Promise<ImportResult> {
  if (!/<deck\b/i.test(text)) return createImportResult();
  const lines = (await import('./read-dek-entries')).readDekEntries(text);
  if (!lines.length) return createImportResult();

  const idOf = ({ parsed }: ParsedLine) => Numbers.ensureInteger(parsed.mtgo_id);
  const idsOf = (some: ParsedLine[]) => [...new Set(some.map(idOf))];

  const regular = await lookup.getPopulation(idsOf(lines), 'mtgo_id', { options });
  const byId = Arrays.toDictionaryTable(regular, 'mtgo_id');
  const notRegular = lines.filter((line) => !byId[idOf(line)]);
  const foils = await lookup.getPopulation(idsOf(notRegular), 'mtgo_foil_id');
  const byFoilId = Arrays.toDictionaryTable([...regular, ...foils], 'mtgo_foil_id');
  const names = notRegular.filter((line) => !byFoilId[idOf(line)]).map(({ parsed }) => parsed.name);
  // These files know a card with several faces by the name of the first.
  const named = await lookup.getPopulation([...new Set(names)], '^name', {
    type: 'string',
    options: { mtgo_id: '$exists' },
  });

  const found = [...regular, ...foils, ...named];
  lookup.cache.put(found);
  // The later spread wins, so a number that is both a regular and a foil ID gives the regular
  // printing.
  const byNumber = { dictionary: { ...byFoilId, ...byId } };
  // Holds the printings found by ID too, so a line may match by name one fetched for another line.
  const byName = new NameIndex(found);
  const result = createImportResult({ type: 'dek', lines });
  for (const line of lines) {
    const { quantity, name, mtgo_id, details, zone } = line.parsed;
    // For a printing with `mtgo_id` 100 and `mtgo_foil_id` 101, a line with 101 becomes foil.
    if (byFoilId[idOf(line)]) details.finish = 'foil';
    const numbered = getMtgoIDMatches(mtgo_id, byNumber).at(-1);
    const card = numbered ?? byName.best(name).at(-1);
    if (card) {
      if (!numbered) warnOfSubstitute(line, 'name only');
      setResult(line, card);
      // Lines of the same printing stay separate entries.
      result.cards.push({ ...card, quantity, details, zone: zone ?? 'main' });
    } else console.log('no matches for card', line.parsed);
  }
  return result;
}
