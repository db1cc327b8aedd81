/*
 * Checks the guide's label texts against the real CSV parser, so that the guide can't promise a
 * label which the import ignores or takes for something else.
 */
import { of } from 'rxjs';
import { CardLookup, parseCSV } from '#decks/core/pure';
import {
  DETAIL_COLUMNS,
  FINISH_COLUMNS,
  IDENTIFYING_COLUMNS,
  REQUIRED_COLUMNS,
} from './import-columns';

const lookup = new CardLookup(
  { find: () => of([]), isRefusal: () => false },
  { fields: [], put: () => undefined },
);

/** The field for which the import takes a column, beside those of copies and names. */
async function fieldOf(label: string): Promise<string | undefined> {
  // The label under test is the third heading, hence the search for index 2 in the parsed
  // configuration.
  const text = `quantity,card name,${label}\n4,Opt,`;
  const { config } = await parseCSV(text, lookup, async () => ({ rates: {} }));
  return Object.entries(config.csv ?? {}).find(([, index]) => index === 2)?.[0];
}

// `slice(2)` skips Quantity and Name, whose fields the first two headings of the test text already
// fill.
it.each([
  ...REQUIRED_COLUMNS.slice(2),
  ...IDENTIFYING_COLUMNS.deck,
  ...IDENTIFYING_COLUMNS.binder,
  ...FINISH_COLUMNS,
  ...DETAIL_COLUMNS,
])('names only labels that the import takes for one field: %s', async (_, labels) => {
  const fields = await Promise.all(labels.split(', ').map(fieldOf));
  expect(new Set(fields).size).toBe(1);
  // Needed beside the size check: if no label were recognised, the set would hold a single
  // `undefined` and still have size 1.
  expect(fields).not.toContain(undefined);
});
