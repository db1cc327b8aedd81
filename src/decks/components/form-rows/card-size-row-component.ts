/*
 * Binds a choice row directly to the shared column size service: the row shows the service's
 * current size, and a choice is written back to its store. There is no output, so a parent only
 * has to place the element.
 */
import { Component, inject } from '@angular/core';
import { COLUMN_SIZES, ColumnSizeService } from '#shell/frame';
import { ChoiceRowComponent } from '#ui';

/** The size of cards, which holds wherever they are shown as images. */
@Component({
  selector: 'qv-card-size-row',
  imports: [ChoiceRowComponent],
  template: `
    <qv-choice-row
      label="Card Display Size"
      subHeader="Control the size of cards in visual display modes."
      [options]="sizes"
      [value]="columns.columnSize()"
      (chosen)="columns.store$.update({ columnSize: $event })"
    >
      Card size
      <p>Control the size of cards when displayed in visual modes.</p>
    </qv-choice-row>
  `,
  styles: ':host { display: block }',
})
export class CardSizeRowComponent {
  /**
   * The template reads `columnSize()` and writes through `store$`, so the row keeps no copy that
   * could differ from the service.
   */
  protected readonly columns = inject(ColumnSizeService);
  protected readonly sizes = COLUMN_SIZES;
}
