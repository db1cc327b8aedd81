/*
 * Hands the three sample lists, as text, .dek and CSV, to the template of the import guide, which
 * the import modal takes in as a component.
 */
import { Component } from '@angular/core';
import { CSV_GUIDE_SAMPLE, DEK_SAMPLE, ImportColumnsComponent } from '#decks/components';
import { TEXT_SAMPLE } from './deck-import-samples';

@Component({
  selector: 'qv-deck-import-guide',
  imports: [ImportColumnsComponent],
  templateUrl: './deck-import-guide-component.html',
  styleUrl: '../../components/import-guide/import-guide.css',
})
export class DeckImportGuideComponent {
  protected readonly samples = { text: TEXT_SAMPLE, dek: DEK_SAMPLE, csv: CSV_GUIDE_SAMPLE };
}
