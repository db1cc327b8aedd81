import type { Card } from '#cards/core/pure';
import type { Database } from '../database';
import type { Entry } from './column';
import { FACE_NUMBERS } from './fields';

/** Nobody searches URLs, and they would be the largest columns by far. */
const NOT_INDEXED = new Set(['image_uris', 'purchase_uris', 'links']);

/** Stands in `by_face` for a face without the field. */
export const NO_NUMBER = '-';

/** Collects the column of one field path, and leads to the fields below it. */
class FieldNode {
  readonly children = new Map<string, FieldNode>();
  readonly entries: Entry[] = [[]];
  codes = new Uint32Array(0);
  /** The values met so far in the card that is being added. */
  pending: string[] = [];
  private readonly codesByKey = new Map<string, number>();

  constructor(readonly path: string) {}

  child(key: string): FieldNode {
    let child = this.children.get(key);
    if (!child) {
      // The query language writes every path in lower case.
      child = new FieldNode(`${this.path && `${this.path}.`}${key.toLowerCase()}`);
      this.children.set(key, child);
    }
    return child;
  }

  commit(row: number): void {
    const key = this.pending.join('\0');
    let code = this.codesByKey.get(key);
    if (!code) this.codesByKey.set(key, (code = this.entries.push(this.pending.slice()) - 1));
    if (row >= this.codes.length) {
      const codes = new Uint32Array(row * 2 + 1);
      codes.set(this.codes);
      this.codes = codes;
    }
    this.codes[row] = code;
    this.pending = [];
  }
}

/** Makes a column of every field that occurs in the cards. */
export class IndexBuilder {
  private readonly root = new FieldNode('');
  private readonly touched: FieldNode[] = [];

  /** Further fields of a row may follow in a later call. */
  add(row: number, { legalities = {}, ...fields }: Partial<Card>): void {
    this.walk(fields, this.root);
    // In one column, as "modern@legal", since one condition may name several formats.
    const statuses = Object.entries(legalities).map(([format, status]) => `${format}@${status}`);
    this.walk(statuses, this.root.child('legalities'));
    // The column of "card_faces.power" doesn't tell which of the faces has one.
    for (const field of fields.card_faces ? FACE_NUMBERS : []) {
      const numbers = fields.card_faces?.map((face) => face[field] ?? NO_NUMBER);
      this.walk(numbers, this.root.child('by_face').child(field));
    }
    for (const node of this.touched.splice(0)) node.commit(row);
  }

  save(database: Database, rows: number, node = this.root): void {
    if (node.entries.length > 1) {
      database.run(
        'INSERT OR IGNORE INTO card_columns VALUES (?, ?, ?)',
        node.path,
        JSON.stringify(node.entries),
        node.codes.subarray(0, rows),
      );
    }
    for (const child of node.children.values()) this.save(database, rows, child);
  }

  private walk(value: unknown, node: FieldNode): void {
    if (value == null || value === '') return;
    if (Array.isArray(value)) {
      for (const item of value) this.walk(item, node);
    } else if (typeof value === 'object') {
      for (const [key, member] of Object.entries(value)) {
        if (!NOT_INDEXED.has(key)) this.walk(member, node.child(key));
      }
    } else if (node.pending.push(String(value)) === 1) {
      this.touched.push(node);
    }
  }
}
