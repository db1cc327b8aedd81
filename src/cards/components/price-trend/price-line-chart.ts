/*
 * Builds the data and options of a price line for a chart. A history and a price point are turned
 * into a line by the subclass, which calls toLine with its own rule for the start. That line is
 * then converted from the currency of its point to the one shown. Equal input is dropped before
 * the line is built, and the finished data is shared among subscribers.
 */
import type { Scale, ScriptableContext } from 'chart.js';
import { combineLatest, distinctUntilChanged, map, type Observable, of } from 'rxjs';
import {
  convertAmount,
  type CurrencyService,
  currencyOfPoint,
  getShownCurrency,
  type PriceTrendPoint,
} from '#cards/core';
import {
  CHART_DATASET_DEFAULTS,
  type ChartKind,
  ChartSource,
  type ChartSourceData,
  type ChartSourceOptions,
} from '#ui';
import { Dates, equal, Numbers, shareDistinct } from '#util';

const LABEL: Intl.DateTimeFormatOptions = { month: 'short', day: 'numeric', year: 'numeric' };
/** As prices are written elsewhere. */
const CENTS = { minimumFractionDigits: 2, maximumFractionDigits: 2, useGrouping: false };
const TICKS = { color: 'var(--q-text-3)', font: { size: 11 } };

/**
 * One object serves every chart of this kind, so a change to it would show in all of them.
 */
const OPTIONS: ChartSourceOptions = {
  responsive: true,
  layout: { padding: { right: 4 } },
  interaction: { mode: 'index', intersect: false },
  elements: {
    line: {
      tension: 0.2,
      borderWidth: 1.5,
      borderColor: 'var(--q-name)',
      fill: 'start',
      backgroundColor: fadeToAxis,
    },
    // Only today is marked, and the day under the pointer.
    point: {
      // With five days, index 4 gets a radius of 4 and the others get 0.
      radius: ({ dataIndex, dataset }) => (dataIndex === dataset.data.length - 1 ? 4 : 0),
      hoverRadius: 4,
      borderWidth: 0,
      backgroundColor: 'var(--q-lamp)',
    },
  },
  scales: {
    x: {
      grid: { display: false },
      border: { display: false },
      ticks: { ...TICKS, align: 'inner', maxRotation: 0, autoSkip: false },
      afterBuildTicks: keepEndsAndMiddle,
    },
    y: {
      border: { display: false },
      grid: { drawTicks: false },
      ticks: { ...TICKS, maxTicksLimit: 5, padding: 6, format: CENTS },
    },
  },
  plugins: { labels: false, legend: { display: false }, tooltip: { displayColors: false } },
};

export type ChartCurrencies = Pick<CurrencyService, 'getCurrencyCode$' | 'getConfig$'>;

/** A line of prices over time, in the user's currency. What differs between its kinds is where the line begins. */
export abstract class PriceLineChart<History> extends ChartSource {
  private readonly data$: Observable<ChartSourceData>;

  constructor(
    history$: Observable<History>,
    point$: Observable<string>,
    currencies: ChartCurrencies,
  ) {
    super();
    // The point travels along with its line, so an amount is never converted from the currency of
    // another point.
    const line$ = combineLatest([history$, point$]).pipe(
      distinctUntilChanged<[History, string]>(equal),
      map(([history, point]) => ({ line: this.getTrendChartData(history, point), point })),
    );
    // Nothing is drawn until the line, the currency code and the rates have each arrived once. A
    // later change of currency converts the existing line again without rebuilding it.
    this.data$ = combineLatest([
      line$,
      currencies.getCurrencyCode$(),
      currencies.getConfig$(),
    ]).pipe(
      map(([{ line, point }, code, config]) => {
        const options = { sourceCurrency: currencyOfPoint(point), config };
        // The currency shown can differ from the user's: if there is no rate for that one, amounts
        // stay in dollars.
        const shown = getShownCurrency(code, options);
        return convertLine(line, (amount) => {
          const converted = convertAmount(amount, shown, options);
          // Small amounts keep four decimals, so 0.03456 becomes 0.0346 and does not shrink to
          // 0.03, while 1.234 becomes 1.23.
          return Number(converted.toFixed(converted < 1 ? 4 : 2));
        });
      }),
      shareDistinct(),
    );
  }

  /** The line in the currency of its price point. */
  abstract getTrendChartData(history: History, point: string): ChartSourceData;

  getType(): Observable<ChartKind> {
    return of('line');
  }

  getData(): Observable<ChartSourceData> {
    return this.data$;
  }

  getOptions(): Observable<ChartSourceOptions> {
    return of(OPTIONS);
  }

  /** The days in their order, from the first whose amount starts the line. */
  protected toLine(
    days: readonly PriceTrendPoint[],
    point: string,
    starts: (amount: number) => boolean,
  ): ChartSourceData {
    // Sorting works on a copy, since the caller's list is read-only. Days with the same time keep
    // the order in which they came.
    const sorted = [...days].sort((a, b) => timeOf(a) - timeOf(b));
    // A missing price becomes NaN, which fails any comparison and so cannot start the line.
    const first = sorted.findIndex((day) => starts(Number(day[point])));
    // If no day qualifies the line is empty, without data or labels.
    const drawn = first < 0 ? [] : sorted.slice(first);
    // Once the line has begun, a day without a price counts as 0.
    const data = drawn.map((day) => Numbers.ensureFloat(day[point], 0));
    return {
      datasets: [{ ...CHART_DATASET_DEFAULTS, data, spanGaps: true }],
      labels: drawn.map(({ date }) => Dates.formatDay(date, LABEL)),
    };
  }
}

/**
 * The datasets are copied because the unconverted line is used again when the currency or the
 * rates change.
 */
function convertLine(line: ChartSourceData, convert: (amount: number) => number): ChartSourceData {
  const datasets = line.datasets.map((dataset) => ({
    ...dataset,
    data: dataset.data.map((amount) => convert(Number(amount))),
  }));
  return { ...line, datasets };
}

/** A day without a date comes last. */
function timeOf({ date }: PriceTrendPoint): number {
  // A finite number is needed: two days without a date then differ by 0, where two infinities
  // would give NaN.
  return Dates.ensureDate(date)?.getTime() ?? Number.MAX_SAFE_INTEGER;
}

function keepEndsAndMiddle(axis: Scale): void {
  const last = axis.ticks.length - 1;
  // Of four days none is near the middle, and the second's label would run into the first's.
  const middle = last === 3 ? last : Math.floor(last / 2);
  // Six days have the last index 5 and the middle 2, so 0, 2 and 5 stay. With one or two days the
  // middle coincides with the first, and no tick is doubled.
  axis.ticks = axis.ticks.filter((_, index) => [0, middle, last].includes(index));
}

function fadeToAxis({ chart }: Pick<ScriptableContext<'line'>, 'chart'>): CanvasGradient {
  // The chart area is not known before the first layout, so the full height serves until then.
  const fade = chart.ctx.createLinearGradient(0, 0, 0, chart.chartArea?.bottom ?? chart.height);
  // A canvas gradient cannot resolve a CSS variable, so its value is read from the element. It is
  // empty if the variable is not set, and the fill is then transparent.
  const shade = getComputedStyle(chart.canvas).getPropertyValue('--q-line-strong');
  fade.addColorStop(0, shade || 'transparent');
  fade.addColorStop(1, 'transparent');
  return fade;
}
