/*
 * Shows three charts of an archetype's statistics in a grid. The archetype signal of
 * `ArchetypeView` is split into one stream for each kind of statistic, and each stream feeds a
 * chart source that `ChartComponent` draws. The sources are made once, and later data reaches them
 * through their streams.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { informationOutline } from 'ionicons/icons';
import { CardTypesChartSource } from '#cards/components';
import type { ArchetypeStats } from '#metagame/core';
import { ChartComponent } from '#ui';
import { ArchetypeColorChartSource } from './archetype-color-chart-source';
import { ArchetypeCostChartSource } from './archetype-cost-chart-source';
import { ArchetypeView } from './archetype-view';

/** The types, colours and mana curve of the archetype's average deck. */
@Component({
  selector: 'app-archetype-charts',
  imports: [ChartComponent, IonIcon],
  template: `
    @for (chart of charts; track chart.title) {
      @let isWide = $last && columns() === 2;
      <section [class.wide]="isWide">
        <h3>{{ chart.title }} <ion-icon name="information-outline" aria-hidden="true" /></h3>
        <qv-chart
          role="img"
          delay="750"
          [attr.aria-label]="chart.title"
          [chart]="chart.source"
          [aspectRatio]="isWide ? 3 : 2"
          [minHeight]="180"
        />
      </section>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(var(--columns), minmax(0, 1fr));
      gap: var(--q-4);
      padding: var(--q-3) var(--q-4) var(--q-6);
    }

    .wide {
      grid-column: 1 / -1;
    }

    h3 {
      display: flex;
      align-items: center;
      gap: var(--q-1);
      margin: 0 0 var(--q-2);
      color: var(--q-text-2);
      font-size: var(--q-type-control);
      font-weight: var(--q-weight-strong);
    }
  `,
  host: { '[style.--columns]': 'columns()' },
})
export class ArchetypeChartsComponent {
  /**
   * With 2 columns the third chart would sit alone beside a gap, so it takes the whole row and a
   * flatter shape, 3:1 instead of 2:1.
   */
  readonly columns = input(1);

  private readonly archetype = inject(ArchetypeView).archetype;

  /**
   * The template tracks the charts by title, so titles must differ.
   */
  protected readonly charts = [
    { title: 'Average Type Distribution', source: new CardTypesChartSource(this.follow('types')) },
    {
      title: 'Average Color Distribution',
      source: new ArchetypeColorChartSource(this.follow('colors')),
    },
    { title: 'Average Mana Curve', source: new ArchetypeCostChartSource(this.follow('cmc')) },
  ];

  constructor() {
    addIcons({ informationOutline });
  }

  /**
   * `toObservable` needs an injection context, so call this only while the component is being
   * constructed, as the field initialisers do. The stream gives undefined as long as the archetype
   * or its statistics are missing, and the chart sources have to cope with that.
   */
  private follow(key: keyof ArchetypeStats) {
    return toObservable(computed(() => this.archetype()?.details?.stats?.[key]));
  }
}
