/*
 * Leads the user from a pasted or opened text through the preview to a result. The source holds
 * and parses the text, the preview holds the lines, and this class passes the parsed lines from
 * one to the other and switches the segment. Finishing and cancelling both go through dismiss, and
 * the caller tells them apart by whether the result has cards.
 */
import { Component, computed, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import {
  arrowForward,
  clipboard,
  clipboardOutline,
  close,
  cloudUpload,
  folderOpenOutline,
  reload,
} from 'ionicons/icons';
import { ImportText } from '#decks/components';
import { isOnTopPage } from '#platform';
import {
  ChoiceComponent,
  DebouncedClickDirective,
  hostElement,
  mediaSignal,
  rowHeightOf,
  VirtualItemDirective,
  VirtualScrollComponent,
} from '#ui';
import { DomEvents, Strings } from '#util';
import { BinderImportGuideComponent } from './binder-import-guide-component';
import type { BinderImportResult } from './binder-import-result';
import { BINDER_IMPORT_SAMPLE } from './binder-import-sample';
import { ImportLineComponent } from './import-line-component';
import { entriesOfLines, type PreviewLine, RESULT_FILTERS } from './import-lines';
import { ImportPreview } from './import-preview';

/** Turns a pasted or opened card list into entries, after a preview. It writes to no binder. */
@Component({
  selector: 'qv-modal-binder-import',
  imports: [
    BinderImportGuideComponent,
    ChoiceComponent,
    DebouncedClickDirective,
    ImportLineComponent,
    IonButton,
    IonButtons,
    IonFooter,
    IonHeader,
    IonIcon,
    IonLabel,
    IonSegment,
    IonSegmentButton,
    IonTitle,
    IonToolbar,
    VirtualItemDirective,
    VirtualScrollComponent,
  ],
  templateUrl: './modal-binder-import-component.html',
  styleUrls: ['./import-columns.css', './modal-binder-import-component.css'],
  host: { '(document:keydown.escape)': 'onEscape($event)' },
})
export class ModalBinderImportComponent {
  // Ionic assigns these as plain fields, before the first draw.
  modal?: Pick<HTMLIonModalElement, 'dismiss'>;
  title = 'Import cards';
  submitText = 'Import';
  /** Leaves out the alerts that follow a successful import. */
  silent = false;

  private readonly host = hostElement();

  readonly source = new ImportText('your list');
  readonly preview = new ImportPreview();
  /**
   * Blank text can't be imported, and neither can anything while a parse is running.
   */
  readonly canImport = computed(() => !!this.source.text().trim() && !this.source.isParsing());

  protected readonly segment = signal<string | number | undefined>('import');
  protected readonly sample = BINDER_IMPORT_SAMPLE;
  protected readonly filters = RESULT_FILTERS;
  protected readonly rowHeight = rowHeightOf(83);
  protected readonly isWide = mediaSignal('>sm');
  protected readonly filterText = (filter: string) => Strings.capitalize(filter);
  /**
   * A correction makes a new object but keeps the number, so tracking by number lets the row stay
   * in place.
   */
  protected readonly trackByNumber = (_index: number, { number }: PreviewLine) => number;

  constructor() {
    addIcons({ arrowForward, clipboard, clipboardOutline, close, cloudUpload });
    addIcons({ folderOpenOutline, reload });
  }

  async import(): Promise<void> {
    // Guards the method itself, so a second call during a parse does nothing, however it is
    // triggered.
    if (!this.canImport()) return;
    // The old lines go before the wait, so they can't be edited or finished as if they belonged to
    // the new text.
    this.preview.show(undefined);
    const result = await this.source.parse();
    // Without a result the preview stays empty, and no alert is shown.
    if (!result) return;
    // An unknown type means that no parser accepted the text. Its lines are dropped, and
    // tellOutcome then reports a failure even when silent.
    this.preview.show(result.type === 'unknown' ? undefined : result.lines);
    // Lines without a single card still open the results, so the user can see what was read and
    // pick cards by hand.
    if (this.preview.results()?.length) this.segment.set('results');
    await this.preview.tellOutcome(this.silent);
  }

  finish(): void {
    // All results are taken, not just the visible ones, so an active filter doesn't leave cards
    // out.
    this.dismiss({ cards: entriesOfLines(this.preview.results() ?? []), text: this.source.text() });
  }

  cancel(): void {
    this.dismiss({ text: '' });
  }

  protected onEscape(event: Event): void {
    // The listener is on the document and also hears keys pressed while something else is on top,
    // such as the card picker. Without this check, Escape there would cancel the whole import.
    if (!isOnTopPage(this.host)) return;
    DomEvents.stopPropagation(event);
    this.cancel();
  }

  private dismiss(result: BinderImportResult): void {
    // The modal field is optional, so without one this does nothing. The promise of the dismissal
    // isn't awaited.
    void this.modal?.dismiss(result);
  }
}
