import { listify, underOracleIds } from '#cards/core';
import type { Binder, Listed } from '../records';
import { indexFindAll } from '../rules';
import type { CollectedEntry } from './collection-index-result';

/** A binder that is being edited changes again before a set of its cards would pay off. */
const LOOKUPS_BEFORE_SET = 1000;

const NONE: CollectedEntry[] = [];
const PARTS = new WeakMap<Binder, BinderPart>();

/** One binder's part of the index of owned cards. It lasts until the binder changes. */
export class BinderPart {
  private held?: ReadonlySet<string>;
  private lookups = 0;
  /** Filled card by card, so that an edit of a large binder doesn't copy all its entries. */
  private readonly entries = new Map<string, CollectedEntry[]>();

  private constructor(private readonly binder: Binder) {}

  static of(binder: Binder): BinderPart {
    let part = PARTS.get(binder);
    if (!part) PARTS.set(binder, (part = new BinderPart(binder)));
    return part;
  }

  entriesOf(oracleId: string | undefined): readonly CollectedEntry[] {
    return underOracleIds(oracleId, (id) => this.entriesUnder(id));
  }

  private entriesUnder(oracle_id: string | undefined): CollectedEntry[] {
    if (!oracle_id || !this.holds(oracle_id)) return NONE;
    let entries = this.entries.get(oracle_id);
    if (!entries) {
      entries = this.labelled(indexFindAll(this.binder.cards, { oracle_id }));
      this.entries.set(oracle_id, entries);
    }
    return entries;
  }

  allEntries(): CollectedEntry[] {
    return this.labelled(listify(this.binder.cards));
  }

  /** Most binders lack most cards, and a set says so many times faster than a record does. */
  private holds(oracleId: string): boolean {
    if (this.held) return this.held.has(oracleId);
    const cards = this.binder.cards ?? {};
    if (++this.lookups > LOOKUPS_BEFORE_SET) this.held = new Set(Object.keys(cards));
    return Object.hasOwn(cards, oracleId);
  }

  private labelled(copies: Listed[]): CollectedEntry[] {
    const label = { binderId: this.binder.id, binderName: this.binder.name };
    return copies.map((copy) => Object.assign(copy, label));
  }
}
