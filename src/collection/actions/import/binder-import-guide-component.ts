/*
 * Shows the guide to the import formats, with one sample each for CSV, .dek and plain text that
 * the template reads from here.
 */
import { Component } from '@angular/core';
import { CSV_GUIDE_SAMPLE, DEK_SAMPLE, ImportColumnsComponent } from '#decks/components';
import { TEXT_SAMPLE } from './binder-import-sample';

@Component({
  selector: 'qv-binder-import-guide',
  imports: [ImportColumnsComponent],
  templateUrl: './binder-import-guide-component.html',
  styleUrl: '../../../decks/components/import-guide/import-guide.css',
})
export class BinderImportGuideComponent {
  /**
   * The pattern strips the leading spaces of each line, not just the first.
   */
  protected readonly samples = {
    csv: CSV_GUIDE_SAMPLE,
    dek: DEK_SAMPLE.replace(/^ +/gm, ''),
    text: TEXT_SAMPLE,
  };
}
