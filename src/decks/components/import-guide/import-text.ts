/*
 * Keeps the text of an import in a signal that typing, the clipboard and a file can all fill, and
 * parses it on request. Pasting or opening a file replaces the whole text, and a failure leaves it
 * unchanged and shows a short message. `parse` reads the text as it then stands, and `isParsing`
 * is true until it has finished.
 */
import { inject, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { CurrencyService } from '#cards/core';
import { PlatformService } from '#core';
import { CardListImporter, ImportLookupError, type ImportResult } from '#decks/core';
import { RequestProgress } from '#navigation';
import { CLIPBOARD_PLUGIN, TextFilePicker } from '#platform';
import { ignoreCancel, PromptsService } from '#ui';

/** The card list of an import dialog: typed, pasted or opened. Needs an injection context. */
export class ImportText {
  private readonly clipboard = inject(CLIPBOARD_PLUGIN);
  private readonly currency = inject(CurrencyService);
  private readonly files = inject(TextFilePicker);
  private readonly importer = inject(CardListImporter);
  private readonly progress = inject(RequestProgress);
  private readonly prompts = inject(PromptsService);

  readonly text = signal('');
  readonly isParsing = signal(false);
  /**
   * Read once on creation, so it is a plain boolean and not a signal.
   */
  readonly hasClipboard = inject(PlatformService).isClipboardSupported();

  /** @param listName Ends the question "Have you copied …?" after a failed paste. */
  constructor(private readonly listName: string) {}

  async pasteFromClipboard(): Promise<void> {
    try {
      this.text.set((await this.clipboard.read()).value);
    } catch {
      await this.notify(`Failed to paste from clipboard. Have you copied ${this.listName} yet?`);
    }
  }

  async copyToClipboard(string: string): Promise<void> {
    // Both outcomes become a message, so a refused write doesn't reject and the user is told
    // either way.
    const message = await this.clipboard.write({ string }).then(
      () => 'Copied to clipboard.',
      () => 'Failed to write to clipboard.',
    );
    await this.notify(message);
  }

  async uploadFile(): Promise<void> {
    try {
      // When `pick` gives null or undefined, the current text is kept. An empty file gives an
      // empty string, which `??` lets through, so it does clear the text.
      this.text.set((await this.files.pick()) ?? this.text());
    } catch {
      await this.notify('The file could not be read.');
    }
  }

  /** Gives nothing if the cards could not be looked up, which the user has then been told. */
  async parse(): Promise<ImportResult | undefined> {
    // Started before the `try`, so that `finally` can end the progress on success, on a failed
    // lookup and on an unexpected error alike.
    const finish = this.progress.start();
    this.isParsing.set(true);
    try {
      const overlay = { message: 'Importing, please wait...', backdropDismiss: false };
      const defaultCurrencyCode = await firstValueFrom(this.currency.getCurrencyCode$());
      const parse = () => this.importer.parse(this.text(), { defaultCurrencyCode });
      // The `await` is needed: with a bare `return` of the promise, a rejection would bypass the
      // `catch`, and `finally` would run while the import was still going.
      return await this.prompts.doInSpinner(parse, overlay);
    } catch (error) {
      // Only a failed lookup becomes a notice and an undefined result. Other errors go on to the
      // caller.
      if (!(error instanceof ImportLookupError)) throw error;
      const notice = { header: 'Import failed', message: error.message, proceedLabel: 'OK' };
      // Not awaited, so the busy state ends without waiting for the user to close the alert.
      void this.prompts.notifyMessageAlert(notice).catch(ignoreCancel);
      return undefined;
    } finally {
      this.isParsing.set(false);
      finish();
    }
  }

  private async notify(message: string): Promise<void> {
    await this.prompts.notifyMessage({ message, duration: 3000 });
  }
}
