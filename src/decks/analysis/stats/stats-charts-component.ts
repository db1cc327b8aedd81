/*
 * Draws three charts about a deck's cards, each in a section that appears after its own delay. All
 * of them draw on one settled stream of cards, while the color counting mode comes from
 * `DecksService` and feeds the first chart alone. The user changes that mode through the choice in
 * the first section, which goes to the service and comes back through `mode$`. Field order matters
 * here: the streams have to exist before `sections` builds the chart sources from them.
 */
import { AsyncPipe } from '@angular/common';
import { Component, inject, input } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { informationCircleOutline } from 'ionicons/icons';
import { debounceTime, map } from 'rxjs';
import { CardTypesChartSource } from '#cards/components';
import { type CardLike, getTypeDistribution } from '#cards/core';
import { DecksService } from '#decks/core';
import { signalOf } from '#platform';
import { ChartComponent, ChoiceComponent, DelayPipe, TooltipDirective } from '#ui';
import { shareDistinct } from '#util';
import { ManaSourcesChartSource } from '../figures/mana-sources-chart-source';
import { ManaValueByColorChartSource } from '../figures/mana-value-by-color-chart-source';

/**
 * Quiet time in milliseconds before changed cards reach the charts. It is shorter than the first
 * section's delay of 750, so the cards can be ready when that section appears.
 */
const SETTLE_MS = 500;
const NO_LEGEND = { plugins: { legend: { display: false } } };

/** The three charts of a main deck. They are built one after another, so that opening stays smooth. */
@Component({
  selector: 'qv-stats-charts',
  imports: [AsyncPipe, ChartComponent, ChoiceComponent, DelayPipe, IonIcon, TooltipDirective],
  template: `
    @for (section of sections; track section.title) {
      @if (true | delay: section.delay | async) {
        <section [class.undrawn]="!chart.rendered()">
          <header>
            <h3>
              <button
                type="button"
                tooltipEvent="click"
                tooltipPosition="top"
                [tooltip]="section.help"
                [tooltipDuration]="10000"
              >
                <ion-icon name="information-circle-outline" aria-hidden="true" />
                {{ section.title }}
              </button>
            </h3>
            @if ($first) {
              <qv-choice
                label="Mana counting mode"
                [options]="modes"
                [value]="colorCountingMode()"
                (chosen)="updateManaDistMode($event)"
              />
            }
          </header>
          <qv-chart
            #chart
            [chart]="section.source"
            [aspectRatio]="section.ratio"
            [delay]="0"
            [debounce]="0"
          />
        </section>
      }
    }
  `,
  styleUrl: './stats.css',
  styles: `
    section {
      margin: var(--q-4) var(--q-4) 0;
    }
    /* A chart needs its width to be drawn. */
    .undrawn {
      height: 0;
      margin-top: 0;
      overflow: hidden;
      visibility: hidden;
    }
    header,
    header button {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--q-2);
      min-height: var(--q-control-touch);
      padding: 0;
      text-align: start;
    }
    header h3 {
      margin: 0;
    }
    ion-icon {
      flex: none;
      font-size: 18px;
    }
    qv-chart {
      max-width: 420px;
      margin-inline: auto;
    }
  `,
})
export class StatsChartsComponent {
  /** The main deck, without tokens. */
  readonly cards = input.required<readonly CardLike[]>();

  private readonly decks = inject(DecksService);
  private readonly mode$ = this.decks.query.selectColorCountingMode$;
  /**
   * Several quick edits become one update, sent 500 ms after the last of them. The stream is
   * shared because all three sources and the constructor use it.
   */
  private readonly cards$ = toObservable(this.cards).pipe(debounceTime(SETTLE_MS), shareDistinct());

  protected readonly modes = ['cards', 'pips'] as const;
  /**
   * Mirrors the stored mode for the choice. The component keeps no copy of its own, so the control
   * and the first chart follow the same source.
   */
  protected readonly colorCountingMode = signalOf(this.mode$);
  /**
   * Taken off the service and called from the template as a member of this component, so the
   * function must not depend on being called on the service.
   */
  protected readonly updateManaDistMode = this.decks.updateColorCountingMode;
  /**
   * The sources are created at once, but their charts enter the page later. The delays all count
   * from the creation of this component, not from the previous chart: the sections come at 750,
   * 1500 and 2500 ms, hence 750 and 1000 ms apart. Titles serve as track keys and must be unique.
   * The first entry also carries the mode choice, because the template ties it to position, so
   * reordering would move the choice to another chart.
   */
  protected readonly sections = [
    {
      title: 'Mana sources & casting costs',
      help: 'Total amount of mana in the deck, compared with the total cost to cast spells in the deck, by color.',
      source: new ManaSourcesChartSource(this.cards$, this.mode$, NO_LEGEND),
      delay: 750,
      ratio: 1.2,
    },
    {
      title: 'Card Type distribution',
      help: 'Distribution of each card type in the deck.',
      source: new CardTypesChartSource(
        this.cards$.pipe(map((cards) => getTypeDistribution(cards, 'types'))),
        NO_LEGEND,
      ),
      delay: 1500,
      ratio: 1.2,
    },
    {
      title: 'Mana curve / Color Distribution',
      help: 'Color of each spell in the deck, grouped by casting cost from lowest to highest.',
      source: new ManaValueByColorChartSource(this.cards$),
      delay: 2500,
      ratio: 1,
    },
  ];

  constructor() {
    // Registers the icon under the name that the template's `ion-icon` asks for.
    addIcons({ informationCircleOutline });
    // Settles while the first section waits, instead of after it.
    this.cards$.pipe(takeUntilDestroyed()).subscribe();
  }
}
