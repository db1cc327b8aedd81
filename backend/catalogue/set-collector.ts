import type { CardSet } from '#cards/core/pure';
import type { BulkCard } from './bulk-card';
import type { FullCard } from './full-card';

export interface CatalogueSet extends CardSet {
  /** Such as "core", "expansion" or "token". */
  type: string;
  card_count: number;
}

/** What only the bulk record says about its set. */
export type SetFields = Pick<BulkCard, 'set_type' | 'parent_set_code'>;

/** The public format names no parents, but a subset's code is its parent's behind this letter. */
const SUBSET_LETTERS: Record<string, string> = {
  token: 't',
  promo: 'p',
  memorabilia: 'a',
  alchemy: 'y',
};

/** Derives the sets from their printings. */
export class SetCollector {
  private readonly sets = new Map<string, CatalogueSet>();

  add(card: FullCard, { set_type, parent_set_code }: SetFields): void {
    const { set_code: code, set_name: name, released_at } = card;
    const set = this.sets.get(code) ?? {
      code,
      name,
      type: 'other',
      card_count: 0,
      digital_only: true,
      foil_only: true,
    };
    set.card_count++;
    set.type = set_type ?? set.type;
    set.parent_set_code ??= parent_set_code;
    set.digital_only &&= card.digital;
    set.foil_only &&= !card.nonfoil;
    if (released_at && (!set.released || released_at < set.released)) set.released = released_at;
    this.sets.set(code, set);
  }

  /** Newest first. */
  finish(): CatalogueSet[] {
    return [...this.sets.values()]
      .map((set) => ({ ...set, parent_set_code: set.parent_set_code ?? this.parentOf(set) }))
      .sort((a, b) => (b.released ?? '').localeCompare(a.released ?? ''));
  }

  private parentOf({ code, type }: CatalogueSet): string | undefined {
    return code[0] === SUBSET_LETTERS[type] ? this.sets.get(code.slice(1))?.code : undefined;
  }
}
