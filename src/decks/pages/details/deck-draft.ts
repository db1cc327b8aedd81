import { computed, inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { switchMap } from 'rxjs';
import { SyncState } from '#core';
import { RoutedDeck } from '#decks/components';
import {
  type CardDiffEntry,
  type Deck,
  type DeckDiffField,
  type DeckLike,
  DecksService,
  DeckTagsService,
  type DeckZone,
  formatTagNames,
  sideboardToIdeas,
} from '#decks/core';
import { transaction } from '#platform';
import { EditBuffer, UndoToastService } from '#ui';
import { Numbers } from '#util';
import type { DeckForm } from '../form/deck-form';
import { takeCard, takeField } from './deck-versions';

const WRITE_DELAY_MILLIS = 500;

/** One tapped difference of a comparison. */
export type PickedChange =
  { field: DeckDiffField } | { zone: DeckZone; entry: CardDiffEntry; name: string | undefined };

/** The deck of the details page: its form, its saved copy, and the ways to save or undo it. */
@Injectable()
export class DeckDraft {
  private readonly decks = inject(DecksService);
  private readonly tags = inject(DeckTagsService);
  private readonly undoToasts = inject(UndoToastService);
  readonly routed = new RoutedDeck();

  readonly deck = this.routed.deck;
  readonly isDirty = this.routed.isDirty;
  readonly ui = toSignal(this.routed.id$.pipe(switchMap((id) => this.decks.query.getDeckUI$(id))));
  readonly isInConflict = computed(() => this.ui()?.syncState === SyncState.Obsolete);
  /** The deck as it was last saved; in a conflict, as the back end has it. */
  readonly saved = computed(() => this.ui()?.head ?? this.deck());

  private readonly buffer = new EditBuffer<DeckForm & { id: string }>({
    stored: computed(() => {
      const deck = this.deck();
      return deck && { ...deck, tier: Numbers.ensureInteger(deck.details?.tier) };
    }),
    write: ({ tier, format, ...fields }) =>
      transaction(() => {
        this.decks.updateDeck(fields);
        if (tier !== undefined) this.decks.updateTier(fields, tier);
        if (format !== undefined) this.changeFormat({ id: fields.id, format });
      }),
    delay: WRITE_DELAY_MILLIS,
  });
  readonly form = this.buffer.value;

  edit({ tags, ...fields }: DeckForm): void {
    if (tags) this.writeTags(formatTagNames(tags).sort());
    else this.buffer.set(fields);
  }

  /** The stored deck, once all that was typed has been written to it. */
  current(): Deck | undefined {
    this.buffer.flush();
    return this.deck();
  }

  save(): void {
    const id = this.current()?.id;
    if (!id) return;
    transaction(() => {
      this.decks.updateDeckUI(id, { editing: false });
      void this.decks.commitChanges(id);
    });
  }

  /** Returns to the saved copy; in a conflict, takes the back end's. */
  undoAll(): void {
    this.buffer.drop();
    const deck = this.deck();
    if (!deck) return;
    if (this.isInConflict()) void this.decks.resolveConflictTheirs(deck);
    else this.decks.discardChanges(deck.id);
  }

  /** Ends a conflict with this device's deck, or with the back end's where the two are alike. */
  resolveConflict(): void {
    const deck = this.current();
    if (!deck) return;
    if (this.isDirty()) void this.decks.resolveConflictOurs(deck);
    else void this.decks.resolveConflictTheirs(deck);
  }

  /** Takes one card or field from another copy of the deck, and offers an undo. */
  take(change: PickedChange, source: Deck, verb: 'Applied' | 'Reverted'): void {
    const deck = this.current();
    if (!deck) return;
    const [edit, name]: [DeckLike, string | undefined] =
      'field' in change
        ? [takeField(deck, source, change.field), `'${change.field}'`]
        : [takeCard(deck, source, change.zone, change.entry), change.name];
    const { undo } = this.decks.editUndoably(deck.id, () => this.update(edit));
    void this.undoToasts.displayUndo(`${verb} changes to ${name}`, undo);
  }

  /** The undo brings the former format back too, as a slip in the list of formats needs it. */
  private changeFormat(edit: DeckLike & { id: string }): void {
    const { result: movesCards, undo } = this.decks.editUndoably(edit.id, () => this.update(edit));
    if (movesCards) void this.undoToasts.displayUndo('Sideboard is now Ideas', undo);
  }

  /** Returns whether the deck's format now has no sideboard, so that its cards became ideas. */
  private update(edit: DeckLike): boolean {
    this.decks.updateDeck(edit);
    const deck = this.decks.query.getEntity(edit.id);
    const zones = deck && sideboardToIdeas(deck);
    if (zones) this.decks.updateDeck({ id: deck.id, ...zones });
    return !!zones;
  }

  private writeTags(tags: string[]): void {
    const deck = this.deck();
    if (!deck) return;
    const before = formatTagNames(deck.tags);
    transaction(() => {
      // Through the tags service, which notes each tag as recently used.
      for (const tag of tags) if (!before.includes(tag)) this.tags.addTag(deck, tag);
      for (const tag of before) if (!tags.includes(tag)) this.tags.removeTag(deck, tag);
      this.decks.updateDeck({ id: deck.id, tags });
    });
  }
}
