import type { ChartComponentLike } from 'chart.js';
import type { Observable } from 'rxjs';
import type { ChartKind, ChartSourceData, ChartSourceOptions } from './chart-options';

/**
 * What a page hands to `qv-chart`. A source should import only types from the chart library, or
 * the library loads with the page; all that a `ChartKind` needs is registered without being named.
 */
export abstract class ChartSource {
  /** Further parts for the chart library, registered before the source is drawn. */
  readonly components: readonly ChartComponentLike[];

  constructor(...components: ChartComponentLike[]) {
    this.components = components;
  }

  abstract getType(): Observable<ChartKind>;
  abstract getData(): Observable<ChartSourceData | null | undefined>;
  abstract getOptions(): Observable<ChartSourceOptions>;
}
