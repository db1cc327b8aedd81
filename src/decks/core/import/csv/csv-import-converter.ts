/*
 * Offers the functions for reading and converting CSV rows as fields of one injectable service. It
 * keeps no state of its own: a caller first gets rows from the text, then passes them to the
 * conversions, which return rows again.
 */
import { Service } from '@angular/core';
import {
  convertDeckedBuilder,
  convertDragonShieldBinder,
  convertDragonShieldList,
  convertEchoMTG,
  convertHelvault,
  convertTCGplayer,
  getConversionNote,
} from './conversions';
import {
  csvFromString,
  detectHeaderRow,
  isHeaderRow,
  isNoteRow,
  sanitizeCollectorNumber,
  sanitizeName,
} from './csv-rows';

/** The steps that turn a CSV text, or another application's export, into rows that we can read. */
@Service()
export class CsvImportConverter {
  /**
   * Needs a reader factory as its first argument, and returns a promise.
   */
  readonly csvFromString = csvFromString;
  readonly isHeaderRow = isHeaderRow;
  readonly isNoteRow = isNoteRow;
  readonly detectHeaderRow = detectHeaderRow;
  readonly sanitizeCollectorNumber = sanitizeCollectorNumber;
  readonly sanitizeName = sanitizeName;

  readonly getConversionNote = getConversionNote;
  /**
   * Unlike convertKnownFiles, these try one application each.
   */
  readonly convertHelvault = convertHelvault;
  readonly convertDeckedBuilder = convertDeckedBuilder;
  readonly convertDragonShieldBinder = convertDragonShieldBinder;
  readonly convertDragonShieldList = convertDragonShieldList;
  readonly convertEchoMTG = convertEchoMTG;
  readonly convertTCGplayer = convertTCGplayer;
}
