/*
 * Checks the two price charts and the base they share: where a line starts, how its days are
 * ordered and labelled, when it is redrawn and how it is converted. The sources emit
 * synchronously, so results can be compared without waiting.
 */
import type { Scale } from 'chart.js';
import { BehaviorSubject, EMPTY, of } from 'rxjs';
import type { PriceTrendPoint } from '#cards/core';
import { Dates } from '#util';
import type { ChartCurrencies } from './price-line-chart';
import { PriceMotionChart } from './price-motion-chart';
import { PriceTrendChart } from './price-trend-chart';

/**
 * The number has to be a single digit, as the date is padded with one fixed zero.
 */
const day = (number: number, market?: number): PriceTrendPoint => ({
  date: `2024-03-0${number}T00:00:00.000Z`,
  market,
});
/**
 * Expected labels go through the same formatter as the chart's, so they agree in any time zone.
 */
const label = (number: number) =>
  Dates.formatDay(day(number).date, { month: 'short', day: 'numeric', year: 'numeric' });

/**
 * One dollar is 0.5 euros or 100 yen here, and other currencies have no rate.
 */
const readIn = (code: string): ChartCurrencies => ({
  getCurrencyCode$: () => of(code),
  getConfig$: () => of({ base: 'USD', currencies: {}, rates: { EUR: 0.5, JPY: 100 } }),
});
const DOLLARS = readIn('USD');

describe('PriceMotionChart', () => {
  const chart = new PriceMotionChart(EMPTY, EMPTY, DOLLARS);

  it('draws in date order from the first price on, with the cents', () => {
    // In order the prices are 0, none, 0.37, none and 5.2. The line begins on day 3, and the gap
    // on day 4 is drawn as 0.
    const days = [day(5, 5.2), day(1, 0), day(4), day(3, 0.37), day(2)];
    const { datasets, labels } = chart.getTrendChartData(days, 'market');
    expect(datasets[0]?.data).toEqual([0.37, 0, 5.2]);
    expect(labels).toEqual([3, 4, 5].map(label));
  });

  it.each([
    [2, [0, 1]],
    [3, [0, 1, 2]],
    [4, [0, 3]],
    [6, [0, 2, 5]],
  ])('labels those of %i days that have room', (count, labelled) => {
    const axis = { ticks: Array.from({ length: count }, (_, value) => ({ value })) };
    chart.getOptions().subscribe(({ scales }) => scales?.['x']?.afterBuildTicks?.(axis as Scale));
    expect(axis.ticks.map(({ value }) => value)).toEqual(labelled);
  });

  it('draws nothing for a point without prices', () => {
    expect(chart.getTrendChartData([day(1, 2)], 'foil').datasets[0]?.data).toEqual([]);
  });

  it('redraws for another point, and not for a copy of the same days', () => {
    const days = new BehaviorSubject([{ ...day(1, 2), foil: 7 }]);
    const point = new BehaviorSubject('market');
    const drawn: unknown[] = [];
    new PriceMotionChart(days, point, DOLLARS)
      .getData()
      .subscribe((d) => drawn.push(d.datasets[0]?.data));
    // An equal copy must not draw again, so the next line follows from the change of point alone.
    days.next(structuredClone(days.value));
    point.next('foil');
    expect(drawn).toEqual([[2], [7]]);
  });

  // Euro points start from euros: 3 are 6 dollars and so 600 yen, and 4 are 8 dollars. Without a
  // rate for the krone the amount stays 2 dollars.
  it.each([
    ['market', 'JPY', 200],
    ['eur', 'JPY', 600],
    ['eur_foil', 'USD', 8],
    ['market', 'NOK', 2],
  ])('draws the point %s in %s', (point, code, amount) => {
    const days = of([{ ...day(1, 2), eur: 3, eur_foil: 4 }]);
    const chart = new PriceMotionChart(days, of(point), readIn(code));
    chart.getData().subscribe(({ datasets }) => expect(datasets[0]?.data).toEqual([amount]));
    // The comparison sits in a callback, so without this count a chart that never emits would
    // pass.
    expect.assertions(1);
  });
});

describe('PriceTrendChart', () => {
  it('joins the three lists and starts at the first value that is not negative', () => {
    // Day 1 has no price and day 2 is negative, so the line starts with the 0 of day 3. Once begun
    // it keeps negative values. Both entries for day 4 stay, the daily one first.
    const trends = {
      daily: [day(4, 1.25), day(5, -2)],
      weekly: [day(4, 9), day(3, 0)],
      monthly: [day(1), day(2, -1)],
    };
    const chart = new PriceTrendChart(of(trends), of('market'), DOLLARS);
    const { datasets, labels } = chart.getTrendChartData(trends, 'market');
    expect(datasets[0]?.data).toEqual([0, 1.25, 9, -2]);
    expect(labels).toEqual([3, 4, 4, 5].map(label));
    expect(chart.getTrendChartData(null, 'market').labels).toEqual([]);
  });
});
