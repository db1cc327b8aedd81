/*
 * Reads the tags of a deck's entries and adds, removes or renames them, each change as one
 * undoable edit. Changes to a single entry go through `retagEntry`, which replaces the entry's tag
 * list. Changes across the deck go through `retagDeck`, which applies a `Retag` function to each
 * zone and to the featured card and writes the result in one update. Tags are compared in the form
 * that `formatTagName` gives, because stored labels may be spelled differently.
 */
import { inject, Service } from '@angular/core';
import { type CardLike, isSamePrintingRef, sanitizeTag } from '#cards/core';
import {
  ALL_ZONES,
  type DeckDetails,
  type DeckLike,
  DecksService,
  formatTagName,
  formatTagNames,
  getCombinedZones,
  zoneOf,
} from '#decks/core';
import { equal, Strings } from '#util';
import type { ZoneEntry } from '../deck-menu-options';
import { nameOf } from './name-of';
import { UndoableEdits } from './undoable-edits';

/** Gives an entry's new tags, or undefined to leave it as it is. `tags` are the cleaned old ones. */
type Retag = (tags: string[], entry: CardLike) => string[] | undefined;

/** Reads and changes the tags of a deck's entries, and none of their other details. */
@Service()
export class TagEdits {
  private readonly decks = inject(DecksService);
  private readonly edits = inject(UndoableEdits);

  /** The tags of all entries, in ascending order. */
  knownTags(deckId: string): string[] {
    const entries = getCombinedZones(this.decks.query.getEntity(deckId));
    return formatTagNames(entries.flatMap(({ details }) => details?.tags ?? [])).sort();
  }

  tagsOf(deckId: string, card: ZoneEntry): string[] {
    const entries = zoneOf(this.decks.query.getEntity(deckId), card.zone);
    // An entry that is not found is treated like one without tags.
    return formatTagNames(entries.find((entry) => isSamePrintingRef(entry, card))?.details?.tags);
  }

  addToEntry(deckId: string, card: ZoneEntry, label: string): void {
    const tag = sanitizeTag(label);
    const message = `Added ${nameOf(card)} to ${Strings.capitalize(tag)}`;
    this.retagEntry(deckId, card, [...this.tagsOf(deckId, card), tag], message);
  }

  removeFromEntry(deckId: string, card: ZoneEntry, tag: string): void {
    // `tagsOf` gives formatted names and the comparison is exact, so `tag` must be passed in that
    // same form.
    const others = this.tagsOf(deckId, card).filter((other) => other !== tag);
    const message = `Removed ${nameOf(card)} from ${Strings.capitalize(tag)}`;
    this.retagEntry(deckId, card, others, message);
  }

  /** Tags every entry of these cards, whatever its printing and zone. */
  addToCards(deckId: string, cards: readonly CardLike[], label: string): void {
    // Matching by oracle id is what makes the edit reach other printings of the same card.
    const oracleIds = new Set(cards.map(({ oracle_id }) => oracle_id));
    this.retagDeck(deckId, `Added all to tag ${label}.`, (tags, { oracle_id }) =>
      oracleIds.has(oracle_id) ? [...tags, sanitizeTag(label)] : undefined,
    );
  }

  remove(deckId: string, label: string): void {
    const tag = formatTagName(label);
    // Filters the stored tags and not the cleaned ones, so the tags that remain keep their
    // spelling. Entries without the tag are left untouched.
    this.retagDeck(deckId, `Removed tag ${label}.`, (tags, { details }) =>
      tags.includes(tag) ? details?.tags?.filter((own) => formatTagName(own) !== tag) : undefined,
    );
  }

  /** The new label is stored as it was typed. */
  rename(deckId: string, label: string, next: string): void {
    // Entries are searched by the formatted names but receive `next` itself. An entry that has
    // both the old and the new tag gets `next` twice, which `retagged` reduces to one.
    const [tag, nextTag] = [formatTagName(label), formatTagName(next)];
    this.retagDeck(
      deckId,
      `Renamed tag ${label}.`,
      (tags) =>
        tags.includes(tag)
          ? tags.map((own) => (own === tag || own === nextTag ? next : own))
          : undefined,
      (details) => withRenamedGroup(details, tag, nextTag),
    );
  }

  private retagEntry(deckId: string, card: ZoneEntry, tags: string[], message: string): void {
    // Removing the only tag leaves an empty list, which is sent as null together with `deleteNils`
    // and not as `[]`.
    const change = { tags: tags.length ? formatTagNames(tags) : null };
    const edit = () =>
      this.decks.updateDeckCardDetails(deckId, card.zone, card, change, { deleteNils: true });
    this.edits.run(deckId, edit, message);
  }

  private retagDeck(
    id: string,
    message: string,
    retag: Retag,
    regroup?: (details: DeckDetails) => DeckDetails,
  ): void {
    const deck = this.decks.query.getEntity(id);
    if (!deck) return;
    // Holds just the id and the fields to replace. It is built completely before the edit runs, so
    // the store gets one update for all zones.
    const changes: DeckLike = { id };
    for (const zone of ALL_ZONES) changes[zone] = deck[zone].map((entry) => retagged(entry, retag));
    // The featured card is a record of its own with its own details, so changing the zones does
    // not reach it.
    if (deck.featuredCard) changes.featuredCard = retagged(deck.featuredCard, retag);
    if (regroup && deck.details) changes.details = regroup(deck.details);
    this.edits.run(id, () => this.decks.updateDeck(changes), message);
  }
}

/** The group keeps its place, and stays hidden if it was. */
function withRenamedGroup(details: DeckDetails, tag: string, nextTag: string): DeckDetails {
  const { tags, tagsEnabled } = details;
  const rename = (name: string) => (formatTagName(name) === tag ? nextTag : name);
  const hidden = Object.entries(tagsEnabled ?? {}).map(([name, isShown]) => [
    rename(name),
    isShown,
  ]);
  // Mapping keeps the order and the Set keeps the first of two equal names: renaming `a` to `c` in
  // `a, b, c` gives `c, b`. A list that is absent stays absent, since spreading undefined adds
  // nothing.
  return {
    ...details,
    ...(tags && { tags: [...new Set(tags.map(rename))] }),
    ...(tagsEnabled && { tagsEnabled: Object.fromEntries(hidden) }),
  };
}

function retagged<Entry extends CardLike>(entry: Entry, retag: Retag): Entry {
  // Splits off the tags, so that the remaining details can be carried over unchanged.
  const { tags: present, ...others } = entry.details ?? {};
  const next = retag(formatTagNames(present), entry);
  // Returns the same object when nothing changes. The comparison is with the stored tags, so a
  // list that differs only in spelling still counts as a change.
  if (!next || equal(next, present)) return entry;
  // Without any tags left, the `tags` key is dropped altogether.
  return { ...entry, details: next.length ? { ...others, tags: [...new Set(next)] } : others };
}
