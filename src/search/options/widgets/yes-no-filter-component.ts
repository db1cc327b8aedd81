/*
 * Offers the values listed in `allowed` as Yes and No badges in a select and turns the pick into a
 * filter entry. The select shows the value of the current `entry()`, and a pick goes through
 * `choose` to the `write` inherited from `FilterWidget`. The component holds no choice of its own.
 */
import { Component, computed, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { SelectableComponent, SelectableValueTemplateDirective } from '#ui';
import { withValues } from '../filter-entries';
import { FilterRowComponent } from './filter-row-component';
import { FilterWidget } from './filter-widget';

/**
 * The value becomes a string, so that `true` and `'true'` give the same answer, and the template
 * can compare it with `'false'`.
 */
function toAnswer(value: unknown) {
  return { value: String(value), text: String(value) === 'true' ? 'Yes' : 'No' };
}

/** Whether a card has a trait. "No" is a filter too; only clearing asks for nothing. */
@Component({
  selector: 'app-yes-no-filter',
  imports: [FilterRowComponent, IonBadge, SelectableComponent, SelectableValueTemplateDirective],
  template: `
    <app-filter-row [widget]="this">
      <qv-selectable
        slot="field"
        placeholder="Select"
        itemValueField="value"
        itemTextField="text"
        canClear
        shouldCloseOnClear
        [items]="answers()"
        [value]="entry()?.value"
        (onChange)="choose($event.items[0]?.value)"
      >
        <ng-template selectableValueTemplate let-answer="value">
          <ion-badge [color]="answer.value === 'false' ? 'danger' : 'primary'">
            {{ answer.text }}
          </ion-badge>
        </ng-template>
      </qv-selectable>
    </app-filter-row>
  `,
  styleUrl: './widget.css',
  styles: 'ion-badge { display: block }',
})
export class YesNoFilterComponent extends FilterWidget {
  readonly allowed = input<readonly (string | number)[]>();

  /**
   * Empty until `allowed` is set, which leaves the select without items.
   */
  protected readonly answers = computed(() => this.allowed()?.map(toAnswer) ?? []);

  /**
   * Clearing the select leaves `items[0]` undefined, so `value` is undefined then, while a picked
   * No arrives as the string `'false'`.
   */
  protected choose(value: string | undefined): void {
    this.write(withValues(this.group(), value, this.entry()));
  }
}
