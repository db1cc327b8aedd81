/*
 * Offers the chart component as a readonly tuple of one.
 */
import { ChartComponent } from './chart-component';

export const ChartModule = [ChartComponent] as const;
