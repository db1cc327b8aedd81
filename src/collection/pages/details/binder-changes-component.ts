/*
 * Compares a binder with its last saved copy and lists the differences as changed fields, a
 * changed icon and changed cards. Everything shown derives from the one diff, so a revert needs no
 * bookkeeping here: a tap goes to `BinderReverts`, which changes the stored binder, and the diff
 * is taken anew once the new binder arrives as input. Long card lists are shown in pages.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { InfiniteScrollComponent } from '#cards/components';
import type { Binder } from '#collection/core';
import {
  type CardChange,
  type CardChangeGroup,
  cardsById,
  ChangeListComponent,
  toCardChanges,
} from '#decks/components';
import { BinderPatch } from '#decks/core';
import { cardChanges, fieldChanges } from './binder-changes';
import { BinderReverts } from './binder-reverts';

const PAGE_SIZE = 50;

/** What was changed in a binder since its last save. A tap on a change takes it back. */
@Component({
  selector: 'app-binder-changes',
  imports: [ChangeListComponent, InfiniteScrollComponent],
  template: `
    <qv-change-list
      showPrinting
      [fields]="fields()"
      [groups]="groups()"
      (fieldPicked)="reverts.undoChangesDetail(binder().id, $event)"
      (cardPicked)="revertCard($event.group, $event.change)"
    />
    @if (cardsDiff().length > limit()) {
      <qv-infinite-scroll threshold="500px" (scrolled)="showMoreDiffCards($event.target)" />
    } @else if (cardsDiff().length) {
      <p>TIP: Tap on cards/details to undo individual changes.</p>
    }
  `,
  styles:
    'p { margin: var(--q-5) var(--q-4); color: var(--q-text-2); font-size: var(--q-type-small); text-align: center }',
})
export class BinderChangesComponent {
  readonly binder = input.required<Binder>();
  /** The binder as it was saved last; in a conflict, the server's copy. */
  readonly head = input.required<Binder>();

  /**
   * The current binder comes first and the saved one second; swapped, additions would show as
   * removals.
   */
  private readonly diff = computed(() => BinderPatch.diff(this.binder(), this.head()));
  /**
   * Collects the ids of both the changed entries and the icons, so that one lookup serves both
   * groups. Until it has a result, `cards()` is empty and no card rows are shown.
   */
  private readonly cards = cardsById(() => {
    const { cards = [], featuredCard = [] } = this.diff();
    return [...cards, ...featuredCard].flatMap(({ id }) => id ?? []);
  });

  protected readonly reverts = inject(BinderReverts);
  protected readonly fields = computed(() => fieldChanges(this.diff()));
  protected readonly cardsDiff = computed(() => {
    const cards = this.cards();
    return cards ? cardChanges(this.diff(), this.binder(), this.head(), cards) : [];
  });
  /** It stays after a revert, so that the list keeps its place. */
  protected readonly limit = linkedSignal({
    source: computed(() => this.binder().id),
    // The source is the id alone, so a new binder object with the same id keeps the limit, while
    // another binder starts again at 50.
    computation: () => PAGE_SIZE,
  });
  protected readonly groups = computed((): CardChangeGroup[] => {
    const cards = this.cards();
    // An icon's diff entry without an id names no card to show and is dropped.
    const icons = this.diff().featuredCard?.flatMap(({ id, oracle_id = '', quantity }) =>
      id ? { id, oracle_id, quantity } : [],
    );
    const groups = [
      {
        key: 'featuredCard',
        title: 'Binder Icon',
        changes: cards ? toCardChanges(icons, cards) : [],
      },
      { key: 'cards', title: 'Cards', changes: this.cardsDiff().slice(0, this.limit()) },
    ];
    // A group without changes is left out, so that no title stands over an empty list.
    return groups.filter(({ changes }) => changes.length);
  });

  /**
   * The icon is a field of the binder and is reverted as a whole. A card is reverted by its entry,
   * which takes both ids; without them the tap does nothing.
   */
  protected revertCard(group: string, { card }: CardChange): void {
    const { id, oracle_id } = card;
    if (group === 'featuredCard') this.reverts.undoChangesDetail(this.binder().id, 'featuredCard');
    else if (id && oracle_id)
      this.reverts.undoChangesCard(this.binder().id, { ...card, id, oracle_id });
  }

  protected showMoreDiffCards(scroll: InfiniteScrollComponent): void {
    // With 120 changes the limit goes from 50 to 100 to 150, and then the tip replaces the scroll
    // trigger.
    this.limit.update((limit) => limit + PAGE_SIZE);
    scroll.complete();
  }
}
