/*
 * Draws the mana curve as a stacked bar chart with one dataset for each colour in use. Every
 * emission of the cards is counted anew by `getManaCurve`, and its series are then given their
 * labels and fills. The options are fixed.
 */
import { map, type Observable, of } from 'rxjs';
import { manaFill } from '#cards/components';
import type { CardLike } from '#cards/core';
import { type ChartKind, ChartSource, type ChartSourceData, type ChartSourceOptions } from '#ui';
import { LEGEND, VALUE_LABELS } from './mana-chart-style';
import { getManaCurve } from './mana-counts';

/**
 * Both axes have to be stacked for the colours of one mana value to pile up in a single bar.
 */
const OPTIONS: ChartSourceOptions = {
  responsive: true,
  layout: { padding: { top: 15, bottom: 15 } },
  scales: {
    x: { stacked: true, grid: { display: false }, ticks: { maxRotation: 0, autoSkip: false } },
    y: { stacked: true, border: { display: false }, ticks: { precision: 0, maxTicksLimit: 6 } },
  },
  plugins: {
    labels: { ...VALUE_LABELS, minValue: 2, textMargin: 2 },
    legend: { display: false, ...LEGEND },
  },
};

/** The mana curve, as bars that are stacked by colour. */
export class ManaValueByColorChartSource extends ChartSource {
  constructor(private readonly cards$: Observable<readonly CardLike[]>) {
    super();
  }

  getType(): Observable<ChartKind> {
    return of('bar');
  }

  getData(): Observable<ChartSourceData> {
    return this.cards$.pipe(map(getCmcColorDistributionData));
  }

  getOptions(): Observable<ChartSourceOptions> {
    // Each chart gets this same object, not a copy, so a change made to it would reach the others.
    return of(OPTIONS);
  }
}

/**
 * Whole series are dropped, but zeros inside a remaining one stay, because a count belongs to the
 * label at its index. Green as [3, 0, 0, 0, 0] has its three cards in the first bar.
 */
function getCmcColorDistributionData(cards: readonly CardLike[]): ChartSourceData {
  const { labels, series } = getManaCurve(cards);
  // A colour without cards draws nothing, but would fill the chart's text alternative with zeros.
  const datasets = series
    .filter(({ counts }) => counts.some(Boolean))
    .map(({ color, counts }) => ({
      label: color.title,
      data: counts,
      backgroundColor: manaFill(color.code),
      hoverBackgroundColor: manaFill(color.code),
    }));
  return { labels, datasets };
}
