/*
 * Draws a price series as a chart by connecting its two inputs to a chart object.
 */
import { Component, inject, input } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { PriceMotionChart } from '#cards/components';
import { CurrencyService, type PriceTrendPoint } from '#cards/core';
import { ChartComponent } from '#ui';

/** The line of a printing's price at one price point. */
@Component({
  selector: 'qv-price-chart',
  imports: [ChartComponent],
  template: `
    <qv-chart [chart]="chart" [minHeight]="null" [aspectRatio]="2.2" [delay]="0" [debounce]="0" />
  `,
  styles: ':host { display: block }',
})
export class PriceChartComponent {
  readonly series = input.required<readonly PriceTrendPoint[]>();
  readonly point = input.required<string>();

  /**
   * Built once and fed by streams, so new inputs update the same chart. A required input can't be
   * read yet at this stage, but `toObservable` reads it later.
   */
  protected readonly chart = new PriceMotionChart(
    toObservable(this.series),
    toObservable(this.point),
    inject(CurrencyService),
  );
}
