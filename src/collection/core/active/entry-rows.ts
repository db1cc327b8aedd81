import { type Card, type CardIndex, listify } from '#cards/core';
import { toCurrentForm } from '../editing';
import type { BinderEntry, Listed } from '../records';

type Printings = CardIndex<BinderEntry>[string];

/**
 * Lists a binder's entries and joins them with their cards. An edit shares the cards that it
 * doesn't touch, so their entries and rows are made once and keep their identity.
 */
export class EntryRows {
  private readonly listed = new WeakMap<Printings, Listed[]>();
  private readonly joined = new WeakMap<Listed, { card: Card; row: Card & Listed }>();

  list(cards: CardIndex<BinderEntry> = {}): Listed[] {
    const entries: Listed[] = [];
    // `Object.entries` takes several times as long for thousands of keys.
    for (const oracleId of Object.keys(cards)) {
      const printings = cards[oracleId];
      if (!printings) continue;
      let ofCard = this.listed.get(printings);
      if (!ofCard) {
        ofCard = listify({ [oracleId]: printings }).map(toCurrentForm);
        this.listed.set(printings, ofCard);
      }
      entries.push(...ofCard);
    }
    return entries;
  }

  /**
   * An entry whose card is not given is left out. A row keeps the oracle id under which the binder
   * holds it, which the source may have changed since.
   */
  join(entries: readonly Listed[], cards: ReadonlyMap<string, Card>): (Card & Listed)[] {
    const rows: (Card & Listed)[] = [];
    for (const entry of entries) {
      const card = cards.get(entry.id);
      if (!card) continue;
      let known = this.joined.get(entry);
      if (known?.card !== card) {
        const { oracle_id, refId, quantity, details } = entry;
        // Not a spread, which the build turns into a slow helper.
        known = { card, row: Object.assign({}, card, { oracle_id, refId, quantity, details }) };
        this.joined.set(entry, known);
      }
      rows.push(known.row);
    }
    return rows;
  }
}
