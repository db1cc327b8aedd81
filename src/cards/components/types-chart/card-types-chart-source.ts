/*
 * Turns counts of card types into the data and options of a doughnut chart. Each emission of the
 * counts passes through `dataOf`, which sorts, rounds and colours them, while the chart type and
 * the merged options are emitted once per call.
 */
import { map, type Observable, of } from 'rxjs';
import {
  CHART_DATASET_DEFAULTS,
  CHART_PALETTE,
  type ChartKind,
  ChartSource,
  type ChartSourceData,
  type ChartSourceOptions,
} from '#ui';
import { type Nil, Numbers, Objects, Sort } from '#util';

/** The number of cards under the name of each type. */
export type CardTypeCounts = Readonly<Record<string, number>>;

const DEFAULT_OPTIONS: ChartSourceOptions = {
  responsive: true,
  elements: {
    arc: { borderColor: 'var(--q-page)', borderWidth: 1 },
    line: { borderColor: 'transparent', borderWidth: 1 },
  },
  layout: { padding: { top: 15, bottom: 15 } },
  plugins: {
    labels: {
      // A value of 2 for Land reads 'Land - 2.0'. `Number` also takes a value that arrives as
      // text.
      render: ({ label, value }) => `${label} - ${Number(value).toFixed(1)}`,
      font: { color: 'var(--q-text-2)', style: 'bold' },
      minValue: 0,
      position: 'outside',
      precision: 2,
      overlap: false,
      showZero: false,
    },
    legend: { display: true, position: 'right', labels: { boxWidth: 10, font: { size: 12 } } },
    tooltip: { enabled: true },
  },
};

/** A doughnut of the card types in a list. */
export class CardTypesChartSource extends ChartSource {
  constructor(
    private readonly types$: Observable<CardTypeCounts | Nil>,
    private readonly options: ChartSourceOptions = {},
  ) {
    super();
  }

  getType(): Observable<ChartKind> {
    return of('doughnut');
  }

  getData(): Observable<ChartSourceData> {
    return this.types$.pipe(map((types) => dataOf(types ?? {})));
  }

  /**
   * Cloning keeps the caller's values out of DEFAULT_OPTIONS, which all instances share.
   */
  getOptions(): Observable<ChartSourceOptions> {
    return of(Objects.merge(DEFAULT_OPTIONS, this.options, { clone: true }));
  }
}

function dataOf(types: CardTypeCounts): ChartSourceData {
  // Drops the type with an empty name. The data is read in the order of these labels, so each
  // value stays beside its own.
  const labels = Sort.asc(Object.keys(types).filter(Boolean));
  const data = labels.map((label) => Numbers.round(types[label] ?? 0, 2));
  const colors = CHART_PALETTE.map(({ bgcolor }) => bgcolor);
  const dataset = {
    ...CHART_DATASET_DEFAULTS,
    label: 'Types',
    data,
    backgroundColor: colors,
    hoverBackgroundColor: colors,
  };
  // Zeros alone yield no dataset, though the labels stay: { Land: 0 } gives ['Land'] and [].
  return { labels, datasets: data.some(Boolean) ? [dataset] : [] };
}
