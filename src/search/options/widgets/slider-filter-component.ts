/*
 * Edits a numeric range with two knobs and delays the write while they move. move() puts the new
 * range on display and starts a timer, at whose end sliderUpdated() writes the filter. The range
 * is linked to the entry and the bounds, so a change of either replaces what the knobs had set. A
 * write may still be waiting when the filter is cleared or the control goes away: the first
 * cancels it, the second carries it out.
 */
import { Component, computed, linkedSignal, type OnDestroy } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonRange } from '@ionic/angular/ion-range';
import type { RangeValue } from '@ionic/core/components';
import type { SliderValue } from '#cards/core';
import { ScopedTimer } from '#ui';
import { withRange } from '../filter-entries';
import { FilterRowComponent } from './filter-row-component';
import { FilterWidget } from './filter-widget';

const REST_MS = 500;

/** A range of numbers. The top stop means that there is no upper bound. */
@Component({
  selector: 'app-slider-filter',
  imports: [FilterRowComponent, IonBadge, IonRange],
  template: `
    <app-filter-row [widget]="this">
      <ion-range
        [attr.aria-label]="'Range ' + group() + ': ' + label()"
        [class.unset]="!entry()"
        [dualKnobs]="true"
        [pin]="true"
        [snaps]="true"
        [ticks]="false"
        [min]="bounds().min"
        [max]="bounds().max"
        [value]="range()"
        (ionInput)="move($event.detail.value)"
      >
        <ion-badge slot="start" color="secondary">{{ range().lower }}</ion-badge>
        <ion-badge slot="end" color="secondary">
          {{ range().upper === bounds().max ? '∞' : range().upper }}
        </ion-badge>
      </ion-range>
    </app-filter-row>
  `,
  styleUrl: './widget.css',
  styles: `
    ion-range {
      --pin-background: var(--q-lamp);
      --pin-color: var(--q-on-lamp);

      margin-top: calc(-1 * var(--q-3));
      padding: 0 var(--q-4) var(--q-1);
    }
    .unset {
      --bar-background-active: var(--q-high);
    }
    ion-badge {
      min-width: 30px;
    }
    ion-badge[slot='start'] {
      margin-inline-end: var(--q-5);
    }
    ion-badge[slot='end'] {
      margin-inline-start: var(--q-5);
    }
  `,
})
export class SliderFilterComponent extends FilterWidget implements OnDestroy {
  private readonly rest = new ScopedTimer();

  /**
   * The defaults apply when an option is undefined. Power, toughness and loyalty set neither, so
   * they run from 0 to 15.
   */
  protected readonly bounds = computed(() => {
    const { min = 0, max = 15 } = this.options();
    return { min, max };
  });
  /** Follows the knobs at once, while the filter waits for them to rest. */
  protected readonly range = linkedSignal(() => {
    // A missing side falls back to its bound: a stored lower of 3 alone shows as 3 to 15, with ∞
    // at the top. The `??` keeps a stored 0, which `||` would replace.
    const stored = this.entry()?.value as SliderValue | undefined;
    return { lower: stored?.lower ?? this.bounds().min, upper: stored?.upper ?? this.bounds().max };
  });

  /**
   * Writes a move that has not yet been written, so that leaving within half a second of it does
   * not lose it.
   */
  ngOnDestroy(): void {
    if (this.rest.pending) this.sliderUpdated();
  }

  override clear(): void {
    // Comes first, or the waiting write would put a range back after the filter was cleared.
    this.rest.cancel();
    super.clear();
  }

  protected move(range: RangeValue): void {
    // Ionic types the value as a number or a pair. With two knobs it is a pair, and the test
    // narrows the type.
    if (typeof range === 'number') return;
    this.range.set(range);
    this.rest.start(REST_MS, () => this.sliderUpdated());
  }

  private sliderUpdated(): void {
    // The bounds travel along with the knobs: at 2 and 15 this passes lower 2, upper 15, min 0 and
    // max 15.
    this.write(withRange(this.group(), { ...this.range(), ...this.bounds() }));
  }
}
