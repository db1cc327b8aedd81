/*
 * Turns a stream of costs, keyed by mana value as text, into the data and options of a bar chart.
 * `getData` passes each emitted record to `dataOf`, which adds the values up into eight bars,
 * while kind and options are fixed. A missing record counts as an empty one.
 */
import { map, type Observable, of } from 'rxjs';
import type { ArchetypeStats } from '#metagame/core';
import {
  CHART_PALETTE_GRADIENT,
  type ChartKind,
  ChartSource,
  type ChartSourceData,
  type ChartSourceOptions,
} from '#ui';
import { Numbers } from '#util';

const LABELS = ['0', '1', '2', '3', '4', '5', '6', '7+'];

/** An archetype's mean number of cards for each mana value, as bars. */
export class ArchetypeCostChartSource extends ChartSource {
  constructor(private readonly costs$: Observable<ArchetypeStats['cmc']>) {
    super();
  }

  getType(): Observable<ChartKind> {
    return of('bar');
  }

  getData(): Observable<ChartSourceData> {
    return this.costs$.pipe(map((costs) => dataOf(costs ?? {})));
  }

  getOptions(): Observable<ChartSourceOptions> {
    return of({
      responsive: true,
      elements: { line: { borderColor: 'rgba(0,0,0,0)', borderWidth: 1 } },
      plugins: { labels: false, legend: { display: false }, tooltip: { enabled: true } },
    });
  }
}

function dataOf(costs: Record<string, number>): ChartSourceData {
  const data = LABELS.map(() => 0);
  for (const key of Object.keys(costs).sort()) {
    // Keys above the last label share its bar: with '7' at 1 and '12' at 0.25, the last bar ends
    // at 1.25. A negative key is skipped below.
    const bar = Math.min(Numbers.ensureInteger(key), LABELS.length - 1);
    if (bar >= 0) data[bar] = Numbers.round((data[bar] ?? 0) + (costs[key] ?? 0), 2);
  }
  // `map` makes a new array, so `reverse` leaves the shared palette as it is.
  const colors = CHART_PALETTE_GRADIENT.map(({ bgcolor }) => bgcolor).reverse();
  const dataset = { label: 'Costs', data, backgroundColor: colors, hoverBackgroundColor: colors };
  return { labels: LABELS, datasets: data.some(Boolean) ? [dataset] : [] };
}
