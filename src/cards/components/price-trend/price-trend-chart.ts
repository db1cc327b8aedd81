import type { CardPriceTrends } from '#cards/core';
import type { ChartSourceData } from '#ui';
import type { Nil } from '#util';
import { PriceLineChart } from './price-line-chart';

type Trends = CardPriceTrends['trends'] | Nil;

/** The value of a binder or a set over time, from the first day on which it has one. */
export class PriceTrendChart extends PriceLineChart<Trends> {
  getTrendChartData(trends: Trends, point: string): ChartSourceData {
    const days = [trends?.daily, trends?.weekly, trends?.monthly].flatMap((list) => list ?? []);
    return this.toLine(days, point, (amount) => amount >= 0);
  }
}
