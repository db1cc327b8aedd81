/*
 * Changes or removes single entries, groups and the ideas list of a deck, and sets its featured
 * card. Each public method wraps its store calls in a closure and gives it to `UndoableEdits`, so
 * that one action is one undo step however many entries it touches. The stored deck is read inside
 * the closure wherever the role of an entry matters. Commanders and companions need extra care,
 * because they stand in two zones at once.
 */
import { inject, Service } from '@angular/core';
import { type CardLike, type CardRef, isSameOracleCard } from '#cards/core';
import {
  type DeckCardDetailsChange,
  type DeckLike,
  DecksService,
  type DeckZone,
  isCurrentCommander,
  isCurrentCompanion,
  zoneOf,
} from '#decks/core';
import type { PrintingChangeOptions, ZoneEntry } from '../deck-menu-options';
import { addressed } from './addressed';
import { nameOf } from './name-of';
import { UndoableEdits } from './undoable-edits';

/** The undoable edits of ordinary entries. */
@Service()
export class EntryEdits {
  private readonly decks = inject(DecksService);
  private readonly edits = inject(UndoableEdits);

  readonly useAsFeaturedCard = ({ id }: { id: string }, card: CardLike & CardRef): void => {
    const edit = () => this.decks.updateDeck({ id, featuredCard: card });
    this.edits.run(id, edit, `Set ${nameOf(card)} as featured card`);
  };

  /** Gives an entry another printing; a commander or companion in both its zones. */
  readonly changePrinting = (
    deckId: string,
    entry: ZoneEntry,
    printing: CardLike & CardRef,
    { details, onChangedFn }: PrintingChangeOptions & { details?: DeckCardDetailsChange } = {},
  ): void => {
    const { refId, zone, quantity } = entry;
    // The entry's own `refId`, zone and quantity come last, so that they win over those of the
    // chosen printing.
    const changed = { ...printing, refId, zone, quantity };
    const edit = () => {
      // Looked up before the first update, while the stored deck still holds both copies as they
      // were.
      const twin = twinOf(this.decks.query.getEntity(deckId), entry);
      for (const copy of twin ? [entry, twin] : [entry]) {
        // Each copy is addressed by its own `refId` and zone; using those of `entry` for both
        // would miss the twin.
        const target = { ...changed, refId: copy.refId, zone: copy.zone };
        this.decks.updateDeckCardMetadata(deckId, target, { details, deleteNils: true });
      }
      onChangedFn?.(changed);
    };
    // After an undo the callback gets the original `entry`, so a selection that followed the
    // change can go back.
    this.edits.run(deckId, edit, `Version changed to: ${printing.set_name}`, () =>
      onChangedFn?.(entry),
    );
  };

  remove(deckId: string, entry: ZoneEntry): void {
    const edit = () => this.decks.updateDeckCardRemove(deckId, entry.zone, entry);
    this.edits.run(deckId, edit, `Removed ${nameOf(entry)}`);
  }

  /** Commanders stay. A companion that leaves the sideboard leaves the command zone too. */
  removeGroup(deckId: string, entries: readonly ZoneEntry[], group: string): void {
    const edit = () => {
      const deck = this.decks.query.getEntity(deckId);
      for (const entry of entries) {
        const isCompanion = isCurrentCompanion(deck, entry);
        // The companion test comes first, so a companion is not held back here. A commander's
        // entry in `main` is skipped, while one in `maybe` is only an idea and is removed.
        if (!isCompanion && entry.zone !== 'maybe' && isCurrentCommander(deck, entry)) continue;
        if (isCompanion && entry.zone === 'sb') {
          // The command zone may hold the companion under another printing or `refId`, so it is
          // matched by oracle card.
          const anyCopy = { comparator: isSameOracleCard };
          this.decks.updateDeckCardRemove(deckId, 'command', entry, anyCopy);
        }
        this.decks.updateDeckCardRemove(deckId, entry.zone, entry);
      }
    };
    this.edits.run(deckId, edit, `Removed all cards from ${group}.`);
  }

  removeIdeas(id: string): void {
    const edit = () => this.decks.updateDeck({ id, maybe: [] });
    this.edits.run(id, edit, 'Removed all cards from Ideas.');
  }
}

/** The second copy of a commander or companion, in a deck where the two have different `refId`s. */
function twinOf(deck: DeckLike | undefined, entry: ZoneEntry): ZoneEntry | undefined {
  const isCompanion = isCurrentCompanion(deck, entry);
  if (!isCompanion && !isCurrentCommander(deck, entry)) return undefined;
  const home = isCompanion ? 'sb' : 'main';
  if (entry.zone !== home && entry.zone !== 'command') return undefined;
  // The twin is sought in the opposite zone: a commander in `main` leads to `command`, and one in
  // `command` leads to `main`. For a companion, `sb` takes the place of `main`.
  const zone: DeckZone = entry.zone === home ? 'command' : home;
  const copies = zoneOf(deck, zone).filter((other) => isSameOracleCard(other, entry));
  const [only] = copies;
  // With two or more candidates it is unclear which one belongs to the entry, so only a single
  // match counts. Otherwise `changePrinting` updates the given entry alone.
  return only && copies.length === 1 ? { ...addressed(only), zone } : undefined;
}
