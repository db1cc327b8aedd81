/*
 * Turns decks, hands and card lists into text, links, QR codes and files, and passes them to
 * `FileExportService`. Exports of a deck's cards first go through `mayExport`, which asks about
 * cards that could not be loaded; operations on links go through `withLinks`, which leaves out
 * unsaved decks. Only then is the content built and shared or saved. Nearly all files written from
 * text end in `save`, which names them and reports failures.
 */
import { inject, Service } from '@angular/core';
import type { CardLike } from '#cards/core';
import { AppConstants, type User } from '#core';
import {
  countZone,
  type DeckLike,
  DecksQuery,
  type DeckZone,
  getDeckName,
  PLAYED_ZONES,
  type PopulatedDeckCard,
  wholeOf,
} from '#decks/core';
import { type FileExportOptions, FileExportService, SHARED_VIA, TapRenewal } from '#shell/services';
import { ignoreCancel, PromptsService } from '#ui';
import { type Nil, Strings } from '#util';
import {
  CSV_ZONES,
  DeckExporter,
  type DeckTextOptions,
  deckToArena,
  deckToFileName,
  deckToHeader,
  deckToText,
  deckToUrl,
  zonesOfText,
} from '../texts';
import { confirmUnloaded } from './confirm-unloaded';
import { countUnloaded } from './count-unloaded';

type ExportedDeck = DeckLike<PopulatedDeckCard>;
type FileFormat = FileExportOptions & { extension: string };

const TEXT = { extension: 'txt', contentType: 'text/plain' };
/**
 * Later properties win over the spread, so the workstation format keeps the plain text type but
 * gets its own extension. `satisfies` checks each entry and keeps the keys known to the compiler.
 */
const FORMATS = {
  text: { ...TEXT, dialogTitle: 'Deck Export' },
  arena: { ...TEXT, dialogTitle: 'Arena Deck Export' },
  csv: { extension: 'csv', contentType: 'text/csv', dialogTitle: 'CSV Export' },
  cockatrice: { extension: 'cod', contentType: 'text/xml', dialogTitle: 'Cockatrice Export' },
  workstation: { ...TEXT, extension: 'mwDeck', dialogTitle: 'Magic Workstation Export' },
} satisfies Record<string, FileFormat>;

/**
 * Shares decks and saves them as files. Hand it a deck as the populater gave it: if cards could not
 * be loaded, the user is asked first. A cancelled question ends an operation quietly, and a failure
 * is shown as a toast.
 */
@Service()
export class DeckSharer {
  private readonly decks = inject(DecksQuery);
  private readonly exporter = inject(DeckExporter);
  private readonly files = inject(FileExportService);
  private readonly prompts = inject(PromptsService);
  private readonly taps = inject(TapRenewal);

  /** The deck's public URL, or the site's while the deck has no page that others could open. */
  readonly getURL = (deck: DeckLike): string =>
    this.isSaved(deck) ? deckToUrl(deck) : AppConstants.APP_URL;

  async share(deck: ExportedDeck, options?: DeckTextOptions): Promise<void> {
    // Asks only about the zones that these text options select, so a card missing elsewhere raises
    // no question.
    if (!(await this.mayExport(deck, zonesOfText(options)))) return;
    await this.files.share({
      dialogTitle: 'Share Deck',
      title: `Decklist -- ${getDeckName(deck)} -- ${SHARED_VIA}`,
      text: `${deckToText(deck, options)}\n\n\n${SHARED_VIA}\n\n`,
      url: this.getURL(deck),
    });
  }

  async shareLink(deck: DeckLike): Promise<void> {
    // An unsaved deck comes back as an empty array, and by then the user has already seen the
    // notice.
    if (!(await this.withLinks([deck])).length) return;
    await this.files.share({ dialogTitle: 'Share Deck Link', text: deckToUrl(deck) });
  }

  async shareLinks(decks: readonly DeckLike[]): Promise<void> {
    // One line for each deck, such as "Test Deck (Modern): " and its URL; without a format the
    // brackets are left out.
    const lines = (await this.withLinks(decks)).map((deck) => {
      const format = deck.format ? ` (${Strings.capitalize(deck.format)})` : '';
      return `${getDeckName(deck)}${format}: ${deckToUrl(deck)}`;
    });
    if (!lines.length) return;
    await this.files.share({ dialogTitle: 'Share Deck Links', text: lines.join('\n') });
  }

  async shareArena(deck: ExportedDeck): Promise<void> {
    if (!(await this.mayExport(deck))) return;
    await this.files.share({ dialogTitle: 'Share Deck', text: deckToArena(deck) });
  }

  async shareLinkQR(deck: DeckLike): Promise<void> {
    if (!(await this.withLinks([deck])).length) return;
    await this.files.shareQrCode(getDeckName(deck), deckToUrl(deck));
  }

  /**
   * Needs no question about missing cards, because it prints the given cards by name and does not
   * read the deck's zones. An unsaved deck is shared with the site's URL.
   */
  shareHand(deck: DeckLike, cards: readonly CardLike[]): Promise<void> {
    const lines = cards.map(({ name }) => `${name} \n`).join('');
    return this.files.share({
      dialogTitle: 'Share Hand',
      title: `Sample hand from ${getDeckName(deck)} -- ${SHARED_VIA}\n\n`,
      text: `Sample hand: ${deckToHeader(deck)}${lines}\n\n\n${SHARED_VIA}`,
      url: this.getURL(deck),
    });
  }

  async shareCards(
    cards: readonly CardLike[],
    { header, url }: { header?: string; url?: string } = {},
  ): Promise<void> {
    // `wholeOf` leads back to the entries that the cards were made from: 4 copies there and 1 here
    // means 3 are missing. Pass the array as the populater made it, since a filtered or copied one
    // has lost that link.
    const unloaded = countZone(wholeOf(cards)) - countZone(cards);
    if (!(await confirmUnloaded(this.prompts, unloaded))) return;
    // A card without a quantity counts as one copy, while a quantity of 0 is printed as 0.
    const lines = cards.map(({ quantity, name }) => `${quantity ?? 1} ${name} \n`).join('');
    await this.files.share({
      dialogTitle: 'Share Cards',
      title: `${header ? `${header} -- ` : ''}${SHARED_VIA}\n\n`,
      text: `${header ? `${header}\n\n` : ''}${lines}\n\n\n${SHARED_VIA}`,
      url: url ?? AppConstants.APP_URL,
    });
  }

  async downloadLinkQR(deck: DeckLike): Promise<void> {
    if (!(await this.withLinks([deck])).length) return;
    await this.files.saveQrCode(deckToFileName(deck, 'png'), deckToUrl(deck));
  }

  async downloadText(deck: ExportedDeck, options?: DeckTextOptions): Promise<void> {
    if (!(await this.mayExport(deck, zonesOfText(options)))) return;
    await this.save(deck, FORMATS.text, `${deckToText(deck, options)}\n${this.getURL(deck)}`);
  }

  async downloadArena(deck: ExportedDeck): Promise<void> {
    if (!(await this.mayExport(deck))) return;
    const message = 'Exporting, please wait...';
    // The text is made before the tap is renewed, since this step may take a while.
    const text = await this.prompts.doInSpinner(() => deckToArena(deck), { message });
    // Browsers allow sharing only shortly after a tap, and the spinner may outlast it.
    // `ignoreCancel` is the second argument of `then`, so it handles a rejection of `ensure` and
    // not one of `save`.
    await this.taps
      .ensure({ header: 'Ready to download' })
      .then(() => this.save(deck, FORMATS.arena, text), ignoreCancel);
  }

  async downloadCSV(deck: ExportedDeck): Promise<void> {
    // The CSV has its own set of zones, and the question has to cover the same ones.
    if (!(await this.mayExport(deck, CSV_ZONES))) return;
    await this.save(deck, FORMATS.csv, this.exporter.deckToCSV(deck));
  }

  async downloadCockatrice(deck: ExportedDeck): Promise<void> {
    if (!(await this.mayExport(deck))) return;
    await this.save(deck, FORMATS.cockatrice, this.exporter.deckToCockatrice(deck));
  }

  async downloadMagicWorkstation(deck: ExportedDeck): Promise<void> {
    if (!(await this.mayExport(deck))) return;
    await this.save(deck, FORMATS.workstation, this.exporter.deckToMagicWorkstation(deck));
  }

  async downloadDeckSheet(deck: ExportedDeck, user?: User | Nil): Promise<void> {
    if (!(await this.mayExport(deck))) return;
    // The order matters to the user: first the missing cards, then the name, and only after both
    // answers is the sheet made.
    await this.promptIncludeName(user, (player) =>
      this.files.attempt('The decksheet could not be made.', async () => {
        // Making and saving the sheet both run inside `attempt`, so a failure while drawing it is
        // shown as well.
        const sheet = await this.exporter.deckToPdf(deck, player);
        await this.files.savePdf(deckToFileName(deck, 'pdf'), sheet);
      }),
    );
  }

  /** Goes on with the user if their name is to be printed, and else with nobody. */
  async promptIncludeName(
    user: User | Nil,
    proceed: (user?: User) => unknown,
    skipQuestion = false,
  ): Promise<void> {
    // Without a name there is nothing to ask, so it goes on at once. `void` drops the result of
    // `proceed`, which is still awaited.
    if (!user?.profile?.name) return void (await proceed());
    if (skipQuestion) return void (await proceed(user));
    let player: User | undefined;
    // "No" has no handler, so `player` stays undefined and `proceed` still runs. Cancelling skips
    // `proceed` altogether.
    await this.prompts
      .promptChoice({
        header: 'Include name?',
        message: 'Include your full name on decksheet? (Set in your Account screen.)',
        buttons: [{ text: 'No' }, { text: 'Yes', handler: () => void (player = user) }],
      })
      .then(() => proceed(player), ignoreCancel);
  }

  /**
   * Neither asks about missing cards nor names the file; a caller with a deck has to see to both.
   */
  downloadOrShare(name: string, content: string, options: FileExportOptions): Promise<void> {
    return this.files.saveOrShare(name, content, options);
  }

  /** A deck without an owner has never been saved to an account, so the back end has no page of it. */
  private isSaved({ id = '' }: DeckLike): boolean {
    // A deck that is not under sync counts as saved. For one that is, the store's entity is
    // consulted and not the object passed in, which may lack a `sourceId` or be out of date.
    return !this.decks.isUnderSync(id) || !!this.decks.getEntity(id)?.sourceId;
  }

  /** Leaves out the decks whose links nobody else could open, and says so. */
  private async withLinks(decks: readonly DeckLike[]): Promise<readonly DeckLike[]> {
    const saved = decks.filter((deck) => this.isSaved(deck));
    // With three decks of which one is saved, 2 are left: the notice speaks of 2 decks, and the
    // saved one is returned once the notice is closed. With none saved the array is empty, and
    // callers must stop there.
    const left = decks.length - saved.length;
    if (left) {
      await this.prompts.notifyMessageAlert({
        header: saved.length ? 'Unsaved decks left out' : 'Nothing to share',
        message:
          left === 1
            ? 'Others can open the link once the deck is saved to your account.'
            : `Others can open the links of ${left} decks once they are saved to your account.`,
        proceedLabel: 'OK',
      });
    }
    return saved;
  }

  /**
   * The zones default to the played ones. An export that writes others has to name them, or their
   * missing cards go unmentioned.
   */
  private mayExport(deck: DeckLike, zones: readonly DeckZone[] = PLAYED_ZONES): Promise<boolean> {
    return confirmUnloaded(this.prompts, countUnloaded(deck, zones));
  }

  /**
   * Pass a promised text without awaiting it first. It is awaited inside `attempt`, so a rejection
   * ends in the toast and not with the caller.
   */
  private save(deck: DeckLike, format: FileFormat, text: string | Promise<string>): Promise<void> {
    return this.files.attempt('The file could not be made.', async () =>
      this.downloadOrShare(deckToFileName(deck, format.extension), await text, format),
    );
  }
}
