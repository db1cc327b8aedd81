/*
 * Has the probe in a blank page time the deck text, a plain reference for it and the registration
 * sheet, then judges the text by ratio and the sheet by milliseconds.
 */
import { inBlankPage } from './browser';
import { type Benchmark, under, within } from './harness';

const benchmark: Benchmark = async () => {
  const { text, plainText, sheet } = await inBlankPage(
    'pages/deck-export-page.ts',
    'deckExportProbe',
    (page) => page.evaluate(() => deckExportProbe!()),
  );
  return [
    within(3, {
      work: 'the deck text of 1,000 entries',
      ours: text,
      reference: plainText,
      against: 'merging, grouping, sorting and joining them',
    }),
    under(150, { work: 'the registration sheet of 100 entries', ours: sheet }),
  ];
};

export default benchmark;
