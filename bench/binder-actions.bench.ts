/*
 * Times bulk actions on a large binder in a blank page: selecting, moving and importing. The probe
 * does the work and returns the times, which are then set against limits.
 */
import { inBlankPage } from './browser';
import { type Benchmark, under, within } from './harness';

const benchmark: Benchmark = async () => {
  const { select, toBinder, toDeck, imports } = await inBlankPage(
    'pages/binder-actions-page.ts',
    'binderActionsProbe',
    (page) => page.evaluate(() => binderActionsProbe!()),
  );
  // The import has ten times the lines of its reference and may take twelve times as long, so
  // growth must stay close to linear; a quadratic step would approach a hundred times.
  return [
    under(1000, { work: 'select all 20,000 entries of a binder', ours: select }),
    under(1000, { work: 'move them all to another binder', ours: toBinder }),
    under(1000, { work: 'move them all to a deck', ours: toDeck }),
    within(12, {
      work: 'finish an import of 20,000 lines',
      ours: imports.many,
      reference: imports.few,
      against: '2,000 lines',
    }),
  ];
};

export default benchmark;
