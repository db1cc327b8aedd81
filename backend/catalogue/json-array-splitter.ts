const [QUOTE, BACKSLASH, COMMA, SPACE] = [0x22, 0x5c, 0x2c, 0x20];
const [OPEN_LIST, CLOSE_LIST, OPEN_RECORD, CLOSE_RECORD] = [0x5b, 0x5d, 0x7b, 0x7d];
const BYTE_ORDER_MARK = [0xef, 0xbb, 0xbf];

/**
 * The size limit of one array item. Beyond it a quote or bracket is missing, and memory would run
 * out.
 */
const MAX_ITEM_BYTES = 2 ** 24;

/** Cuts a JSON array that arrives in chunks into the texts of its items, whatever its layout. */
export class JsonArraySplitter {
  private depth = 0;
  private inText = false;
  private escaped = false;
  private closed = false;
  /** The beginning of the item that the last chunk left unfinished. */
  private rest: Buffer = Buffer.alloc(0);

  push(chunk: Buffer): string[] {
    const bytes = Buffer.concat([this.rest, chunk]);
    const items: string[] = [];
    let start = 0;
    for (let at = this.rest.length; at < bytes.length; at++) {
      const byte = bytes[at] as number;
      if (this.inText) {
        if (this.escaped) this.escaped = false;
        else if (byte === BACKSLASH) this.escaped = true;
        else if (byte === QUOTE) this.inText = false;
      } else if (this.depth === 0) {
        this.readOutside(byte);
        start = at + 1;
      } else if (byte === QUOTE) {
        this.inText = true;
      } else if (byte === OPEN_LIST || byte === OPEN_RECORD) {
        this.depth++;
      } else if (this.depth === 1 && (byte === COMMA || byte === CLOSE_LIST)) {
        items.push(bytes.toString('utf8', start, at).trim());
        start = at + 1;
        if (byte === CLOSE_LIST) [this.depth, this.closed] = [0, true];
      } else if (byte === CLOSE_LIST || byte === CLOSE_RECORD) {
        this.depth--;
      }
    }
    this.rest = bytes.subarray(start);
    if (this.rest.length > MAX_ITEM_BYTES) throw new Error('one of its records never ends');
    return items.filter(Boolean);
  }

  /** Throws unless the array was complete. */
  end(): void {
    if (!this.closed) throw new Error('it ends before its list of cards does');
  }

  private readOutside(byte: number): void {
    if (byte === OPEN_LIST && !this.closed) this.depth = 1;
    else if (byte > SPACE && !BYTE_ORDER_MARK.includes(byte)) {
      throw new Error('it is not one JSON list');
    }
  }
}
