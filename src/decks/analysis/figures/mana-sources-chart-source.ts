/*
 * Turns a deck and a counting mode into the data and options of a doughnut chart. Each new deck or
 * mode recounts the costs and the sources, and both lists come back in the order of the basic
 * colours. One shared filter then drops the colours that neither list uses, so that labels, fills
 * and both rings keep matching by index.
 */
import { combineLatest, map, type Observable, of } from 'rxjs';
import { manaFill } from '#cards/components';
import { BASIC_COLOR_DEFINITIONS, type CardLike } from '#cards/core';
import { type ChartKind, ChartSource, type ChartSourceData, type ChartSourceOptions } from '#ui';
import { Objects } from '#util';
import { LEGEND, VALUE_LABELS } from './mana-chart-style';
import { getColorDistData, getManaSourceDistData } from './mana-counts';

const OPTIONS: ChartSourceOptions = {
  responsive: true,
  elements: { arc: { borderColor: 'var(--q-panel)', borderWidth: 2 } },
  plugins: {
    labels: { ...VALUE_LABELS, arc: false, overlap: false, showZero: false },
    legend: { display: true, ...LEGEND },
  },
  centerText: {
    display: true,
    font: '14px',
    text: 'SOURCES',
    // The offsets are functions of the chart's size, so the two captions keep their relative
    // places when the chart is resized.
    textOffsetX: ({ width }) => width / 10,
    textOffsetY: ({ height }) => -0.08 * height,
    subtext: 'COSTS',
    subtextOffsetX: ({ width }) => 0.32 * width,
    subtextOffsetY: ({ height }) => -0.45 * height,
  },
};

/** Two rings by colour: outside what the spells cost, inside what the deck can make. */
export class ManaSourcesChartSource extends ChartSource {
  constructor(
    private readonly cards$: Observable<readonly CardLike[]>,
    private readonly mode$: Observable<string>,
    private readonly options: ChartSourceOptions = {},
  ) {
    super();
  }

  getType(): Observable<ChartKind> {
    return of('doughnut');
  }

  getData(): Observable<ChartSourceData> {
    // Nothing is emitted until both the cards and the mode have arrived. The mode changes only the
    // costs.
    return combineLatest([this.cards$, this.mode$]).pipe(
      map(([cards, mode]) =>
        dataOf(getColorDistData(cards, { mode }), getManaSourceDistData(cards)),
      ),
    );
  }

  getOptions(): Observable<ChartSourceOptions> {
    // The constant is shared by all instances, so the merge asks for a clone.
    return of(Objects.merge(OPTIONS, this.options, { clone: true }));
  }
}

function dataOf(costs: number[], sources: number[]): ChartSourceData {
  // With costs [2, 2, 0, 0, 3, 1] and sources [7, 0, 0, 0, 3, 0] the indexes of W, U, G and C
  // remain, giving [2, 2, 3, 1] and [7, 0, 3, 0].
  const isUsed = (_: unknown, index: number) => !!(costs[index] || sources[index]);
  const colors = BASIC_COLOR_DEFINITIONS.filter(isUsed);
  const fills = colors.map(({ code }) => manaFill(code));
  // The first dataset is drawn as the outer ring, so costs must stay before sources. A ring with
  // nothing but zeros is left out.
  const datasets = Object.entries({ Costs: costs, Sources: sources })
    .filter(([, counts]) => counts.some(Boolean))
    .map(([label, counts]) => ({
      label,
      data: counts.filter(isUsed),
      backgroundColor: fills,
      hoverBackgroundColor: fills,
    }));
  return { labels: colors.map(({ title }) => title), datasets };
}
