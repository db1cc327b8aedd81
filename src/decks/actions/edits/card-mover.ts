import { inject, Service } from '@angular/core';
import {
  areDetailsEqual,
  type CardLike,
  isSameCard,
  isSameOracleCard,
  isSamePrinting,
  isSamePrintingAndDetails,
  isSamePrintingRef,
} from '#cards/core';
import {
  canMoveCopies,
  type DeckCard,
  type DeckLike,
  DecksService,
  type DeckZone,
  type EntryMatchOptions,
  getZoneName,
  zoneOf,
} from '#decks/core';
import { PromptsService } from '#ui';
import { DomEvents, type Nil, Numbers } from '#util';
import { DeckMenus } from '../menus/deck-menus';
import { addressed } from './addressed';
import { nameOf } from './name-of';
import { UndoableEdits } from './undoable-edits';

export interface MoveResult {
  /** The change of the source entry's quantity: negative, or 0. */
  removed: number;
  /** The copies that the source entry has left. */
  remain: number;
  added: number;
  /** The entry that was made in the target zone, unless the copies joined one. */
  created: DeckCard | null;
  /** Whether the source entry left its zone. */
  deleted: boolean;
}

const NOT_MOVED: MoveResult = { removed: 0, remain: 0, added: 0, created: null, deleted: false };

/** Moves copies between the zones of a deck. They keep their details. */
@Service()
export class CardMover {
  private readonly decks = inject(DecksService);
  private readonly edits = inject(UndoableEdits);
  private readonly menus = inject(DeckMenus);
  private readonly prompts = inject(PromptsService);

  readonly canMoveCard = (
    deck: DeckLike | Nil,
    from: DeckZone,
    to: DeckZone,
    card: CardLike,
    quantity: number | Nil,
  ): boolean => !!deck && canMoveCopies(this.menus.stored(deck), from, to, card, quantity ?? 0);

  /** `origin` is the zone on screen. An entry that leaves for another zone offers an undo. */
  readonly moveCard = async (
    event: Event | Nil,
    deck: DeckLike | Nil,
    from: DeckZone,
    to: DeckZone,
    card: CardLike,
    quantity: number | Nil,
    origin?: DeckZone,
  ): Promise<MoveResult> => {
    DomEvents.stopPropagation(event);
    this.menus.track(`card-move-${from}-to-${to}`, deck?.format);
    const id = deck?.id;
    if (!id || !this.canMoveCard(deck, from, to, card, quantity)) {
      const message = `${nameOf(card)} was not moved: ${getZoneName(to)} can't take more copies.`;
      if (id && from !== to) await this.prompts.notifyMessage({ message });
      return NOT_MOVED;
    }
    return this.edits.run(
      id,
      () => this.move(id, from, to, card, Numbers.ensureInteger(quantity)),
      ({ deleted }) =>
        deleted && to !== origin ? `Moved ${nameOf(card)} to ${getZoneName(to)}.` : null,
    );
  };

  readonly findCard = <Entry extends CardLike>(
    entries: readonly Entry[] | Nil,
    card: CardLike,
    { comparator = card.refId ? isSamePrintingRef : isSameCard }: EntryMatchOptions = {},
  ): Entry | undefined => entries?.find((entry) => comparator(entry, card));

  private move(id: string, from: DeckZone, to: DeckZone, card: CardLike, wanted: number) {
    const deck = this.decks.query.getEntity(id);
    const source = findSource(zoneOf(deck, from), card);
    if (!source || wanted <= 0) return NOT_MOVED;

    const added = Math.min(wanted, source.quantity);
    this.decks.updateDeckCardQuantityDifference(id, from, addressed(source), -added);
    const target = zoneOf(deck, to).find((entry) => isSamePrintingAndDetails(entry, source));
    if (target) this.decks.updateDeckCardQuantityDifference(id, to, addressed(target), added);
    const { refId, details, ...printing } = source;
    const created = target
      ? null
      : this.decks.updateDeckCardAdd(id, to, printing, added, { details });
    const remain = source.quantity - added;
    return { removed: -added, remain, added, created, deleted: remain <= 0 };
  }
}

/** The card's own entry. A row may also ask for a copy from the other zone, where it has none. */
function findSource(entries: readonly DeckCard[], card: CardLike): DeckCard | undefined {
  const printings = entries.filter((entry) => isSamePrinting(entry, card));
  return (
    printings.find((entry) => isSamePrintingRef(entry, card)) ??
    printings.find((entry) => areDetailsEqual(entry.details, card.details)) ??
    printings[0] ??
    entries.find((entry) => isSameOracleCard(entry, card))
  );
}
