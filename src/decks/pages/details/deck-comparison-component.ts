/*
 * Turns a deck's diff into rows for a change list and turns a tapped row back into a change that
 * the parent can apply. Fields and card groups take separate paths: fields come straight from the
 * diff, while groups wait for the card data of their entries. Nothing is edited here; the result
 * leaves through `picked`.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { UserQuery } from '#core';
import {
  type CardChange,
  cardsById,
  ChangeListComponent,
  type FieldChange,
  toCardChanges,
} from '#decks/components';
import {
  type CardDiffEntry,
  type DeckDiff,
  type DeckDiffField,
  type DeckZone,
  getZoneName,
} from '#decks/core';
import { signalOf } from '#platform';
import type { PickedChange } from './deck-draft';

/**
 * Sets the order of the rows and also which fields are shown: a difference in a field that isn't
 * listed here gets no row.
 */
const FIELDS = [
  { key: 'name' },
  { key: 'description' },
  { key: 'format' },
  { key: 'tags' },
  { key: 'notes' },
  { key: 'inventoryEnabled' },
  { key: 'tier', title: 'Bracket', stars: true },
  { key: 'rating', stars: true },
] as const;
const GROUPS = ['featuredCard', 'command', 'main', 'sb', 'maybe'] as const;

/** A deck's diff with its cards. */
@Component({
  selector: 'app-deck-comparison',
  imports: [ChangeListComponent],
  template: `
    <qv-change-list
      [fields]="fields()"
      [groups]="groups()"
      [readonly]="readonly()"
      [cached]="cached()"
      (fieldPicked)="picked.emit({ field: $event })"
      (cardPicked)="pickCard($event.group, $event.change)"
    />
  `,
})
export class DeckComparisonComponent {
  readonly diff = input.required<DeckDiff>();
  /** Without one, changes of the zone are left out, since the deck doesn't show it. */
  readonly hasSideboard = input(true);
  readonly readonly = input(false, { transform: booleanAttribute });

  readonly picked = output<PickedChange>();

  protected readonly cached = signalOf(inject(UserQuery).selectImageCacheEnabled('decks'));

  /**
   * Empty groups are dropped before the cards are looked up, so neither a heading nor a lookup is
   * spent on them.
   */
  private readonly lists = computed(() =>
    GROUPS.filter((key) => key !== 'sb' || this.hasSideboard())
      .map((key) => ({ key, entries: entriesOf(this.diff(), key) }))
      .filter(({ entries }) => entries.length),
  );
  private readonly cards = cardsById(() =>
    this.lists().flatMap(({ entries }) => entries.map(({ id }) => id)),
  );

  protected readonly fields = computed(() =>
    FIELDS.flatMap((field): FieldChange<DeckDiffField>[] => {
      const pieces = this.diff()[field.key];
      return pieces?.length ? [{ ...field, pieces }] : [];
    }),
  );
  /**
   * Stays empty until the cards are there, while the fields can already be shown.
   */
  protected readonly groups = computed(() => {
    const cards = this.cards();
    if (!cards) return [];
    return this.lists().map(({ key, entries }) => ({
      key,
      title: key === 'featuredCard' ? 'Deck Icon' : getZoneName(key, { style: 'short' }),
      changes: toCardChanges(entries, cards),
    }));
  });

  /**
   * The deck icon is listed like a card group but belongs to no zone, so it is reported as a
   * field, to be taken as a whole.
   */
  protected pickCard(group: DeckZone | 'featuredCard', { entry, card }: CardChange): void {
    this.picked.emit(
      group === 'featuredCard' ? { field: group } : { zone: group, entry, name: card.name },
    );
  }
}

/**
 * Brings the icon's difference into the shape of a zone's entries, whose ids are required. A zone
 * that the diff doesn't mention has no entries.
 */
function entriesOf(diff: DeckDiff, key: DeckZone | 'featuredCard'): readonly CardDiffEntry[] {
  if (key !== 'featuredCard') return diff[key] ?? [];
  return (diff.featuredCard ?? []).map(({ id = '', oracle_id = '', quantity }) => ({
    id,
    oracle_id,
    quantity,
  }));
}
