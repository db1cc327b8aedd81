/*
 * Parses the list text, builds a deck from the lines that found a card, and reports what was left
 * out or changed. The opener passes `handleResult`, which gets the deck while the modal is still
 * open and decides whether it may close. A try without cards ends in an alert and leaves the modal
 * open for another. After a success the order is handler, close, alert. Apart from the class,
 * small functions build the alert's sections and give null for an empty one.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { arrowForward, clipboard, close, folderOpenOutline } from 'ionicons/icons';
import { ImportText } from '#decks/components';
import { CardListImporter, countZone, hasCards } from '#decks/core';
import { DebouncedClickDirective, html, type Markup, mediaSignal, PromptsService } from '#ui';
import { DeckImportGuideComponent } from './deck-import-guide-component';
import { type DeckImportResult, IMPORTED_ZONES } from './deck-import-result';
import { DECK_IMPORT_PLACEHOLDER } from './deck-import-samples';
import { deckOfLines } from './deck-of-lines';
import { asWritten, failedLines, substitutedLines, unsureLines } from './failed-lines';

/** Turns a pasted or opened card list into a new deck. It never changes a stored one. */
@Component({
  selector: 'qv-modal-deck-import',
  imports: [
    DebouncedClickDirective,
    DeckImportGuideComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    IonLabel,
    IonSegment,
    IonSegmentButton,
    IonTitle,
    IonToolbar,
  ],
  templateUrl: './modal-deck-import-component.html',
  styleUrl: './modal-deck-import-component.css',
  host: { '(keydown.escape)': '$event.preventDefault(); cancel()' },
})
export class ModalDeckImportComponent {
  // Ionic assigns these as plain fields, before the first draw.
  modal?: HTMLIonModalElement;
  /**
   * Decides where cards go: a format without a sideboard gets those cards in main. If it is
   * undefined, the zones of the list stay as they are.
   */
  format?: string;
  title = 'Import deck';
  submitText = 'Finish';
  /** Leaves out the alerts that follow a successful import. */
  silent = false;
  /** Gets each try that brought cards or failures. The modal stays open unless it answers true. */
  handleResult?: (result: DeckImportResult) => Promise<boolean>;

  private readonly importer = inject(CardListImporter);
  private readonly prompts = inject(PromptsService);

  readonly list = new ImportText('a decklist');
  /**
   * Also false during parsing, so a second press cannot start another import of the same text.
   */
  readonly canImport = computed(() => !!this.list.text() && !this.list.isParsing());

  protected readonly segment = signal<unknown>('import');
  protected readonly placeholder = DECK_IMPORT_PLACEHOLDER;
  protected readonly isWide = mediaSignal('>sm');

  constructor() {
    addIcons({ arrowForward, clipboard, close, folderOpenOutline });
  }

  /**
   * One try. It ends silently if nothing can be imported yet or if the parser gives no result.
   */
  async import(): Promise<void> {
    if (!this.canImport()) return;
    // Taken before the wait, so that edits made during parsing do not get into the result.
    const text = this.list.text();
    const parsed = await this.list.parse();
    if (!parsed) return;
    const deck = deckOfLines(parsed.lines, this.format);
    // Names that only resemble a card, as in "Fireball → Delayed Blast Fireball". They count as
    // failures.
    const guesses = asWritten(parsed.warnings, parsed.lines);
    const missed = failedLines(parsed, (line) => this.importer.isLineIgnored(line));
    const failures = [...new Set([...missed, ...guesses])];
    const notes = listNotes(failures, guesses.length > 0);
    const others = substitutedLines(parsed.lines);
    const unsure = unsureLines(parsed.lines);

    // The ideas count too, so a list of nothing but ideas is a success.
    if (!hasCards(deck, { zones: IMPORTED_ZONES })) {
      // The handler learns of the failed try, but its answer is not used: the modal stays open
      // either way. Without failures it is not called, so a later cancel is a plain one.
      if (failures.length) await this.handleResult?.({ deck, text });
      return this.alert(
        'Import failed',
        html`<strong>No cards were found in the pasted text.</strong>
          <hr />
          Please review the import guide, ensure the deck list is formatted properly, and try
          again.${notes}`,
      );
    }
    // The handler does its work before the modal closes. If it answers false or rejects, `close`
    // is not reached.
    if (this.handleResult && !(await this.handleResult({ deck, text }))) {
      throw new Error('Failed to import. Handler did not complete.');
    }
    await this.close({ deck, text });
    if (this.silent) return;
    // Built again without a format, to compare with what the list asked for. One sideboard card in
    // a commander list gives 1 against 0, while a companion stays in both and causes no note.
    const list = deckOfLines(parsed.lines, undefined);
    const losesSideboard = countZone(list.sb) > countZone(deck.sb);
    const hasNotes = failures.length || others.length || unsure.length || losesSideboard;
    const header = hasNotes ? 'Import result' : 'Import success';
    await this.alert(
      header,
      html`Please verify the imported
      cards.${
        losesSideboard && html` This format has no sideboard, so its cards are in the main deck.`
      }${notes}${listAdded(
        'These cards were added, but in another printing or finish:',
        others,
      )}${listAdded('These lines may say more than was read. Please check:', unsure)}`,
    );
  }

  /**
   * Closes without a deck and without calling the handler, so an earlier failed try stays the last
   * thing it heard of.
   */
  cancel(): void {
    void this.close({ text: '' });
  }

  private async close(result: DeckImportResult): Promise<void> {
    await this.modal?.dismiss(result);
  }

  private alert(header: string, message: Markup): Promise<void> {
    return this.prompts
      .notifyMessageAlert({ header, message, proceedLabel: 'OK' })
      .catch(PromptsService.consumeCancel());
  }
}

/**
 * Null without notes, so that the alert ends after its own text. The line about arrows appears
 * only if there are guesses.
 */
function listNotes(notes: readonly string[], hasGuesses: boolean): Markup | null {
  if (!notes.length) return null;
  return html`<hr />
    The following text could not be imported:
    <hr />
    ${linesOf(notes)}${
      hasGuesses &&
      html`<hr />
        An arrow leads to a card with a similar name, which was not added.`
    }`;
}

function listAdded(title: string, texts: readonly string[]): Markup | null {
  if (!texts.length) return null;
  return html`<hr />
    ${title}
    <hr />
    ${linesOf(texts)}`;
}

/**
 * Puts a break before each text but the first: "Blot" and "stray" become "Blot<br />stray". Going
 * through `html` escapes the names, which come from pasted text.
 */
function linesOf(texts: readonly string[]): Markup[] {
  return texts.map((text, index) => (index ? html`<br />${text}` : html`${text}`));
}

export const ModalDeckImportModule = [ModalDeckImportComponent];
