/*
 * Turns an archetype's colour shares into the data and options of a doughnut chart. The shares
 * arrive as a stream, and each new value is converted by `dataOf`, while the chart's kind and
 * options stay fixed.
 */
import { map, type Observable, of } from 'rxjs';
import { manaFill } from '#cards/components';
import { BASIC_COLOR_DEFINITIONS } from '#cards/core';
import type { ArchetypeStats } from '#metagame/core';
import { type ChartKind, ChartSource, type ChartSourceData, type ChartSourceOptions } from '#ui';
import { Numbers } from '#util';

/** A slice below this share has no room for its title. */
const TITLED_SHARE = 5;

const OPTIONS: ChartSourceOptions = {
  responsive: true,
  elements: {
    arc: { borderColor: 'var(--q-page)', borderWidth: 1 },
    line: { borderColor: 'rgba(0,0,0,0)', borderWidth: 1 },
  },
  layout: { padding: { top: 15, bottom: 15 } },
  plugins: {
    labels: {
      // A share of 40 is labelled with the colour's title and `40.00`, one of 3.5 with `3.50`
      // alone.
      render: ({ label, value }) =>
        (Number(value) < TITLED_SHARE ? '' : `${label} - `) + Number(value).toFixed(2),
      font: { color: 'var(--q-text-2)', style: 'bold' },
      position: 'outside',
      precision: 2,
      overlap: false,
      showZero: false,
    },
    legend: { display: false },
    tooltip: { enabled: true },
  },
};

/** A doughnut of the shares of an archetype's colours. */
export class ArchetypeColorChartSource extends ChartSource {
  constructor(private readonly colors$: Observable<ArchetypeStats['colors']>) {
    super();
  }

  getType(): Observable<ChartKind> {
    return of('doughnut');
  }

  getData(): Observable<ChartSourceData> {
    return this.colors$.pipe(map((shares) => dataOf(shares ?? {})));
  }

  getOptions(): Observable<ChartSourceOptions> {
    return of(OPTIONS);
  }
}

function dataOf(shares: Record<string, number>): ChartSourceData {
  // The order of slices follows the colour definitions, not the reply, and codes without a
  // definition are left out. Labels, data and fills all derive from this one list, which keeps
  // their indexes aligned.
  const colors = BASIC_COLOR_DEFINITIONS.filter(({ code }) => (shares[code] ?? 0) > 0);
  const data = colors.map(({ code }) => Numbers.round(shares[code] ?? 0, 2));
  const fills = colors.map(({ code }) => manaFill(code));
  const dataset = { label: 'Types', data, backgroundColor: fills, hoverBackgroundColor: fills };
  // A tiny share such as 0.004 passes the filter above but rounds to 0. If nothing else is left,
  // the chart gets no dataset at all.
  return {
    labels: colors.map(({ title }) => title),
    datasets: data.some(Boolean) ? [dataset] : [],
  };
}
