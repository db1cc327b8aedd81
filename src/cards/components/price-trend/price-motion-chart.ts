import type { PriceTrendPoint } from '#cards/core';
import type { ChartSourceData } from '#ui';
import type { Nil } from '#util';
import { PriceLineChart } from './price-line-chart';

type Days = readonly PriceTrendPoint[] | Nil;

/** The price of one printing over time. Before its first price, a 0 only means "not on sale". */
export class PriceMotionChart extends PriceLineChart<Days> {
  getTrendChartData(days: Days, point: string): ChartSourceData {
    return this.toLine(days ?? [], point, (amount) => amount > 0);
  }
}
