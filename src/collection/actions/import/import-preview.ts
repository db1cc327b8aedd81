/*
 * Keeps the state of the preview between parsing and finishing. Parsed lines enter through show,
 * which marks them; the visible lines, the counts and the worst status are computed from them and
 * the filter. A tap on a line opens the card picker, and its answer replaces that line in the
 * results. The alert about the outcome judges all lines, whatever the filter shows.
 */
import { computed, inject, signal } from '@angular/core';
import { addIcons } from 'ionicons';
import { alertCircleOutline } from 'ionicons/icons';
import { CardListImporter, type ImportLine } from '#decks/core';
import { CardPickerService } from '#search/picker';
import { html, ignoreCancel, type PromptOptions, PromptsService } from '#ui';
import {
  correctLine,
  filterLines,
  getLineStats,
  getLineStatus,
  getWorstStatus,
  type ImportLineStatus,
  markLines,
  type PreviewLine,
  type ResultFilter,
} from './import-lines';

/**
 * A status without an entry, such as valid, falls back to the primary color in chooseFor.
 */
const ICON_COLORS: Partial<Record<ImportLineStatus, string>> = {
  corrected: 'success',
  ignored: 'medium',
  warnings: 'warning',
  errors: 'danger',
};

const TIP = '(TIP: Tap cards in the preview list to make changes.)';

/** The lines of the last import, their filter and their corrections. Needs an injection context. */
export class ImportPreview {
  private readonly importer = inject(CardListImporter);
  private readonly picker = inject(CardPickerService);
  private readonly prompts = inject(PromptsService);
  private isEditing = false;

  /** Absent before an import, during it, and if no parser accepted the text. */
  readonly results = signal<readonly PreviewLine[] | undefined>(undefined);
  readonly filter = signal<ResultFilter>('all results');
  readonly visible = computed(() => filterLines(this.results() ?? [], this.filter()));
  readonly stats = computed(() => getLineStats(this.visible()));
  readonly worstStatus = computed(() => getWorstStatus(this.visible()));
  /**
   * Absent results give false too, which the outcome alert reports as a failed import.
   */
  readonly canFinish = computed(() => !!this.results()?.some(({ card }) => card));

  constructor() {
    addIcons({ alertCircleOutline });
  }

  show(lines: readonly ImportLine[] | undefined): void {
    // Undefined passes through and clears the preview. The filter is reset so that one chosen for
    // the last import can't hide lines of the new one.
    this.results.set(lines && markLines(lines, this.importer));
    this.filter.set('all results');
  }

  async editRow(line: PreviewLine): Promise<void> {
    // A second tap while the picker is opening or open is dropped, so two choices can't compete.
    if (this.isEditing) return;
    this.isEditing = true;
    // The flag is released even if the picker fails; otherwise no line could be edited again.
    // Without a choice, correctLine returns the line unchanged.
    const choice = await this.chooseFor(line).finally(() => (this.isEditing = false));
    const corrected = correctLine(line, choice);
    // The line is found by identity, so callers must pass the very object from the results. If an
    // import has replaced the list meanwhile, nothing matches and the correction is dropped.
    this.results.update((lines) => lines?.map((other) => (other === line ? corrected : other)));
  }

  /** With `silent`, only a failure is told. */
  async tellOutcome(silent: boolean): Promise<void> {
    if (silent && this.canFinish()) return;
    const notice = this.describeOutcome();
    await this.prompts.notifyMessageAlert({ ...notice, proceedLabel: 'OK' }).catch(ignoreCancel);
  }

  private describeOutcome(): PromptOptions {
    if (!this.canFinish()) {
      const message =
        'No cards were found in the pasted data. Please ensure the content is formatted properly and try again.';
      return { header: 'Import failed', message };
    }
    const withTip = (text: string) =>
      html`${text}
        <hr />
        ${TIP}`;
    // Corrected and ignored rank below warnings, so a list with valid cards and one ignored
    // heading still counts as a success.
    const worst = getWorstStatus(this.results() ?? []);
    if (worst !== 'errors' && worst !== 'warnings') {
      const text = 'Please verify the imported cards and make any necessary corrections.';
      return { header: 'Import success', message: withTip(text) };
    }
    // Errors give the header Import problems, warnings give Import warnings. Both are also names
    // of filters, so the button can set the status as the filter directly.
    return {
      header: `Import ${worst === 'errors' ? 'problems' : worst}`,
      message: withTip(
        'Problems were detected during import. Please make any necessary corrections.',
      ),
      buttons: [{ text: `View ${worst}`, handler: () => this.filter.set(worst) }],
    };
  }

  private chooseFor(line: PreviewLine) {
    const { card, parsed, text, err, warning, original } = line;
    // The quantity starts from the card, which holds the last correction, then from the parsed
    // line, and is at least 1: a line with 0 copies opens at 1.
    const props = {
      headerMessage: text.join(','),
      headerIcon: err || warning ? 'alert-circle-outline' : null,
      headerIconColor: ICON_COLORS[getLineStatus(line)] ?? 'primary',
      showIndicators: true,
      showPrices: true,
      showFinishSelect: true,
      showQuantitySelect: true,
      showDelete: !!original,
      // A line with a misspelt name still says how many copies there are, and in which finish.
      initialFinish: parsed?.details.finish,
      initialQuantity: Math.max(card?.quantity ?? parsed?.quantity ?? 1, 1),
    };
    // A line with a card offers the versions of that card, with the present one selected. One
    // without a card starts a search, headed by the error of the line.
    return card
      ? this.picker.chooseCardVersion(card.oracle_id, { ...props, initialSelection: card })
      : this.picker.chooseCard({ ...props, headerText: err?.message, opts: { unique: false } });
  }
}
