/*
 * Lists named counts alphabetically as buttons, each with a bar, and reports the name that is
 * clicked. The counts become sorted entries, and the filter then narrows only what is shown. The
 * notice for an empty list depends on the unfiltered entries, so a filter without matches leaves
 * the heading alone.
 */
import { Component, computed, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { informationCircleOutline } from 'ionicons/icons';
import { NotificationBlockComponent } from '#ui';
import { Sort, Strings } from '#util';

/** How many cards have each keyword or type. A bar sets each count against the largest. */
@Component({
  selector: 'qv-distribution-list',
  imports: [IonIcon, NotificationBlockComponent],
  template: `
    @if (entries().length) {
      <h3>Card {{ name() }}:</h3>
      @for (entry of shown(); track entry.name) {
        <button type="button" (click)="picked.emit(entry.name)">
          <b>{{ entry.count }}</b>
          <span class="name q-cut">{{ entry.name }}</span>
          <span class="bar" [style.--share]="entry.count / largest()"></span>
          <ion-icon name="information-circle-outline" aria-hidden="true" />
        </button>
      }
    } @else {
      <qv-notification-block>No card {{ name().toLowerCase() }} detected.</qv-notification-block>
    }
  `,
  styleUrls: ['./heading.css', './distribution-list-component.css'],
})
export class DistributionListComponent {
  readonly name = input.required<string>();
  readonly counts = input.required<Record<string, number>>();
  readonly filter = input('');
  readonly picked = output<string>();

  protected readonly entries = computed(() => {
    const entries = Object.entries(this.counts()).map(([name, count]) => ({ name, count }));
    return Sort.asc(entries, ({ name }) => name);
  });
  /**
   * Taken over all counts, so bars keep their length while the user filters: with Flying 8 and
   * Haste 2, Haste stays at 0.25. Empty counts would give -Infinity, but the template reads this
   * only when there are entries.
   */
  protected readonly largest = computed(() => Math.max(...Object.values(this.counts())));
  protected readonly shown = computed(() => {
    const pattern = Strings.generateFuzzyRegex(this.filter());
    return this.entries().filter(({ name }) => pattern.test(name));
  });

  constructor() {
    addIcons({ informationCircleOutline });
  }
}
