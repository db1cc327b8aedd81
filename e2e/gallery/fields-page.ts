/*
 * Shows tag, date and star inputs in several states; only the date is kept in a signal and
 * printed.
 */
import { Component, signal } from '@angular/core';
import { InputDatetimeComponent, StarRatingComponent, TagsInputComponent } from '#ui';

@Component({
  selector: 'app-fields-page',
  imports: [InputDatetimeComponent, StarRatingComponent, TagsInputComponent],
  template: `
    <main>
      <qv-tags-input [value]="tags" />
      <qv-tags-input color="random" mode="ios" [value]="many" />
      <qv-tags-input color="#204060" disabled [value]="tags" />
      <qv-input-datetime
        title="Date added"
        [value]="date()"
        (valueChanged)="date.set($event.target.value)"
        (valueCleared)="date.set(null)"
      />
      <output>{{ date() }}</output>
      <qv-star-rating rating="3" resettable />
      <qv-star-rating rating="4" original="2" diff readonly side="end" size="small" />
      <qv-star-rating rating="2" readonly trim />
    </main>
  `,
  styles: 'main { display: grid; gap: 12px; max-width: 520px; padding: 12px }',
})
export default class FieldsPage {
  protected readonly tags = ['aggro', 'budget'];
  protected readonly many =
    'ramp draw removal combo tokens lands burn tempo mill stax tribal'.split(' ');
  /**
   * Null stands for a cleared date. The start value lies close to midnight in UTC: at UTC+1 it is
   * already 00:30 on 31 December, so the local day differs from the day in the string.
   */
  protected readonly date = signal<string | null>('2024-12-30T23:30:00.000Z');
}
