/*
 * Gathers the deck exports behind one injectable class, from names and links to plain text, CSV,
 * XML and PDF. The label and text functions are passed on unchanged as fields, while the methods
 * add what a plain function lacks: the CSV converter, the signed-in user's name, or a module that
 * is loaded on demand. Methods that load a module or use the converter return promises; the others
 * answer at once.
 */
import { inject, Service } from '@angular/core';
import { AuthService, type User } from '#core';
import {
  CardListExporter,
  type DeckLike,
  getCombinedZones,
  getDeckName,
  getNonToken,
  type PopulatedDeckCard,
} from '#decks/core';
import type { Nil } from '#util';
import {
  type DecksheetEntry,
  type DecksheetOptions,
  type DecksheetOutput,
  deckSplitPDFPages,
} from '../sheet';
import { deckToHeader, deckToUrl } from './deck-labels';
import { deckToArena } from './deck-to-arena';
import { deckToMagicWorkstation } from './deck-to-magic-workstation';
import { deckToText } from './deck-to-text';

type ExportedDeck = DeckLike<PopulatedDeckCard>;

/**
 * The zones asked for in the CSV. "maybe", which deckToText can write, is not among them.
 */
export const CSV_ZONES = ['main', 'sb', 'command'] as const;

/**
 * The runtime caches an imported module, so the three PDF methods share one copy however often
 * they are called.
 */
const loadSheetWriter = () => import('../sheet/generate-decklist-pdf');

/** Writes a populated deck in the formats of other programs. The XML and PDF code loads on use. */
@Service()
export class DeckExporter {
  private readonly auth = inject(AuthService);
  private readonly lists = inject(CardListExporter);

  readonly deckToName = getDeckName;
  readonly deckToHeader = deckToHeader;
  readonly deckToUrl = deckToUrl;
  readonly deckToText = deckToText;
  readonly deckToArena = deckToArena;
  readonly deckSplitPDFPages = deckSplitPDFPages;

  deckToCSV(deck: ExportedDeck): Promise<string> {
    return this.lists.convertToCSV(getCombinedZones(getNonToken(deck), { zones: CSV_ZONES }), {
      defaultFinish: 'nonfoil',
      // The zones are merged into one list, so this column is what tells a sideboard card from one
      // in the main deck.
      getCustomColumnsFn: (entry) => [{ key: 'zone', value: entry?.zone ?? 'main' }],
    });
  }

  async deckToCockatrice(deck: ExportedDeck): Promise<string> {
    return (await import('./deck-to-cockatrice')).deckToCockatrice(deck);
  }

  deckToMagicWorkstation(deck: ExportedDeck): string {
    // Without a signed-in user or a profile name the creator is undefined, and the file gets no
    // CREATOR line.
    return deckToMagicWorkstation(deck, this.auth.getUser()?.profile?.name);
  }

  /** The registration sheet, with the user's name if one is given. */
  async deckToPdf(deck: ExportedDeck, user?: User | Nil): Promise<ArrayBuffer> {
    return (await loadSheetWriter()).deckToPdf(deck, user);
  }

  async generateDecklistPDF(
    deck: ExportedDeck,
    options?: DecksheetOptions,
  ): Promise<DecksheetOutput> {
    return (await loadSheetWriter()).generateDecklistPDF(deck, options);
  }

  /** The sheets of several players in one document. */
  async generateDecklistPDFs(
    entries: readonly DecksheetEntry[],
    options?: Pick<DecksheetOptions, 'event' | 'outputtype'>,
  ): Promise<DecksheetOutput> {
    return (await loadSheetWriter()).generateDecklistPDFs(entries, options);
  }
}
