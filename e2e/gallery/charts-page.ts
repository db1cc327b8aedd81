/*
 * Draws one set of numbers as four kinds of chart. The sources share a single subject, so a click
 * on Empty or Fill reaches all four at once, while each keeps its own kind, palette and options. A
 * click on a chart element comes back as an index, which the page turns into a label.
 */
import { Component } from '@angular/core';
import { BehaviorSubject, map, type Observable, of } from 'rxjs';
import {
  CHART_PALETTE,
  CHART_PALETTE_GRADIENT,
  type ChartColor,
  type ChartKind,
  ChartModule,
  ChartSource,
  type ChartSourceOptions,
} from '#ui';

const LABELS = ['Artifact', 'Creature', 'Enchantment', 'Instant', 'Land', 'Sorcery'];
/**
 * Paired with `LABELS` by position, so 22 belongs to Creature. The sum is 72, which the doughnut's
 * `subtext` repeats as fixed text; change the two together.
 */
const VALUES = [6, 22, 4, 9, 24, 7];

/**
 * Adapts plain values to the interface that the chart component reads. Kind and options are
 * emitted once, and only the data can change over time.
 */
class SampleSource extends ChartSource {
  constructor(
    private readonly type: ChartKind,
    private readonly values: Observable<number[]>,
    private readonly palette: readonly ChartColor[],
    private readonly options: ChartSourceOptions,
  ) {
    super();
  }

  getType() {
    return of(this.type);
  }

  getData() {
    const backgroundColor = this.palette.map(({ bgcolor }) => bgcolor);
    // For other kinds this is `false`, and spreading `false` adds no properties, so only the line
    // chart gets a border colour and tension.
    const line = this.type === 'line' && { borderColor: 'var(--q-text-2)', tension: 0.2 };
    return this.values.pipe(
      map((data) => ({
        labels: LABELS,
        datasets: [{ label: 'Types', data, backgroundColor, ...line }],
      })),
    );
  }

  getOptions() {
    return of(this.options);
  }
}

@Component({
  imports: [ChartModule],
  template: `
    <nav>
      <button (click)="values.next([])">Empty</button>
      <button (click)="values.next(sample)">Fill</button>
    </nav>
    <main tabindex="0">
      @for (source of sources; track source) {
        <qv-chart [chart]="source" (clickElement)="clicked = labels[$event[0]?.index ?? -1]" />
      }
      <output>{{ clicked }}</output>
    </main>
  `,
  styles: `
    :host {
      flex: 1;
    }
    button {
      margin: 4px;
      padding: 8px;
    }
    main {
      display: grid;
      max-height: 90vh;
      grid-template-columns: repeat(auto-fill, minmax(350px, 1fr));
      gap: 24px;
      overflow-y: auto;
      padding: 12px;
    }
  `,
})
export default class ChartsPage {
  protected readonly labels = LABELS;
  protected readonly sample = VALUES;
  /**
   * A `BehaviorSubject` replays its current value, so a chart that subscribes late still gets
   * data. It must be declared before `sources`, which reads it during initialisation.
   */
  protected readonly values = new BehaviorSubject(VALUES);
  /**
   * A click that hits no element falls back to index -1, which has no label, and so clears this.
   */
  protected clicked?: string;

  protected readonly sources = [
    new SampleSource('pie', this.values, CHART_PALETTE, {
      plugins: { labels: { arc: false, font: { size: 12, color: 'var(--q-on-chart)' } } },
    }),
    new SampleSource('doughnut', this.values, CHART_PALETTE, {
      layout: { padding: { top: 15, bottom: 15 } },
      centerText: { display: true, font: '14px', text: 'Cards', subtext: '72' },
      plugins: {
        legend: { position: 'right', labels: { boxWidth: 10 } },
        labels: {
          // One decimal is always printed: Creature with 22 reads `Creature - 22.0`.
          render: ({ label, value }) => `${label} - ${value.toFixed(1)}`,
          position: 'outside',
          overlap: false,
          font: { style: 'bold' },
        },
      },
    }),
    new SampleSource('bar', this.values, CHART_PALETTE_GRADIENT, {
      plugins: { legend: { display: false }, labels: { render: 'value', position: 'outside' } },
    }),
    new SampleSource('line', this.values, CHART_PALETTE, {}),
  ];
}
