import { inject, Service } from '@angular/core';
import { decodeText } from '#util';
import { FILE_PICKER_PLUGIN } from './sharing-plugins';

/** A .dek file has no content type: a browser takes its extension, a phone calls it a byte stream. */
const CARD_LIST_TYPES = [
  'text/plain',
  'text/csv',
  'application/xml',
  'application/octet-stream',
  '.txt',
  '.csv',
  '.dek',
];

/** Lets the user open a card list from a file. */
@Service()
export class TextFilePicker {
  private readonly plugin = inject(FILE_PICKER_PLUGIN);

  /** The text of the chosen file; undefined if the user chose none. */
  async pick(types = CARD_LIST_TYPES): Promise<string | undefined> {
    try {
      const { files } = await this.plugin.pickFiles({ types, limit: 1, readData: true });
      const [file] = files;
      if (!file) return undefined;
      const bytes = file.blob
        ? new Uint8Array(await file.blob.arrayBuffer())
        : Uint8Array.from(atob(file.data ?? ''), (character) => character.charCodeAt(0));
      // Old Mac programs end a line with "\r" alone.
      return decodeText(bytes).replace(/\r\n?/g, '\n');
    } catch (error) {
      if (error instanceof Error && /cancell?ed/i.test(error.message)) return undefined;
      throw error;
    }
  }
}
