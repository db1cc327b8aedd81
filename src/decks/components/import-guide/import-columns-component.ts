/*
 * Builds three tables of column descriptions and a list of format names for the import guide. The
 * rows come from the constants in `import-columns`. The kind of list chooses the identifying
 * columns, and the user's access decides how long the last table is. The template uses titles, and
 * column names within a table, as tracking keys, so these have to stay distinct.
 */
import { Component, computed, inject, input } from '@angular/core';
import { ACCESS_ACTIONS, AccessService } from '#core';
import {
  DETAIL_COLUMNS,
  FINISH_COLUMNS,
  IDENTIFYING_COLUMNS,
  REQUIRED_COLUMNS,
} from './import-columns';

/**
 * Names for display only: nothing here uses them to recognise or parse a format.
 */
const VERBATIM_FORMATS = ['Decked Builder', 'DragonShield', 'Helvault', 'TCGplayer'];

/** The part of an import guide that lists the CSV columns, and the formats that are taken as is. */
@Component({
  selector: 'qv-import-columns',
  template: `
    @for (table of tables(); track table.title) {
      <h3>{{ table.title }}</h3>
      <p>{{ table.lead }}</p>
      <table>
        <thead>
          <tr>
            <th scope="col">Column</th>
            <th scope="col">Valid Labels</th>
            <th scope="col">Description</th>
          </tr>
        </thead>
        <tbody>
          @for (column of table.columns; track column[0]) {
            <tr>
              <th scope="row">{{ column[0] }}</th>
              <td>{{ column[1] }}</td>
              <td>{{ column[2] }}</td>
            </tr>
          }
        </tbody>
      </table>
      <hr />
    }
    <h3>Supported "verbatim" import formats:</h3>
    <ul>
      @for (format of formats; track format) {
        <li>{{ format }}</li>
      }
    </ul>
  `,
  styleUrl: './import-guide.css',
})
export class ImportColumnsComponent {
  /**
   * Serves as the key into `IDENTIFYING_COLUMNS`, so a further kind needs an entry there as well.
   */
  readonly kind = input.required<'deck' | 'binder'>();

  private readonly access = inject(AccessService);

  protected readonly formats = VERBATIM_FORMATS;
  protected readonly tables = computed(() => {
    // Without this access the last table has just the 3 finish rows. With it the 8 detail rows
    // follow, 11 in all.
    const hasDetails = this.access.can(ACCESS_ACTIONS.cards.GENERAL.EDIT_DETAILS);
    // The order of this array is the order on the page. Each `columns` entry is a list of name,
    // labels and description, which the template reads by position as 0, 1 and 2.
    return [
      {
        title: 'Required Columns:',
        lead: 'Each column MUST be labeled in order to guarantee the importer will detect the right information. (Use only ONE label per column.)',
        columns: REQUIRED_COLUMNS,
      },
      {
        title: 'Optional Identifying Columns:',
        lead: 'The following columns / labels are optional, and can be provided if you have additional information to include.',
        columns: IDENTIFYING_COLUMNS[this.kind()],
      },
      {
        title: 'Optional Details:',
        lead: 'The following columns / labels are optional ways of adding additional card details to each entry in your binder.',
        columns: [...FINISH_COLUMNS, ...(hasDetails ? DETAIL_COLUMNS : [])],
      },
    ];
  });
}
