import { inject, Service } from '@angular/core';
import { type CardLike, type CardRef, isSameOracleCard, isSamePrintingRef } from '#cards/core';
import {
  type DeckCard,
  DecksService,
  type DeckZone,
  hasCard,
  hasSideboard,
  zoneOf,
} from '#decks/core';
import { transaction } from '#platform';
import type { ZoneEntry } from '../deck-menu-options';
import { addressed } from './addressed';
import { nameOf } from './name-of';
import { UndoableEdits } from './undoable-edits';

type Candidate = CardLike & CardRef;

/**
 * Makes and unmakes commanders and companions. Each stands in the command zone and in its own zone
 * (main or sideboard), under one `refId`, so that a change of printing reaches both copies.
 */
@Service()
export class CommandZoneEdits {
  private readonly decks = inject(DecksService);
  private readonly edits = inject(UndoableEdits);

  /** Adds a card that was chosen in the card picker. */
  readonly addCommander = (deckId: string, card: Candidate) => this.addPicked(deckId, 'main', card);
  readonly addCompanion = (deckId: string, card: Candidate) => this.addPicked(deckId, 'sb', card);

  useAsCommander(deckId: string, card: ZoneEntry): void {
    const edit = () => {
      const deck = this.decks.query.getEntity(deckId);
      const featured = deck?.featuredCard;
      const isFeatureFree =
        !featured || hasCard(deck, 'command', featured, { comparator: isSameOracleCard });
      const copy = this.copyIn(deckId, 'main', card) ?? this.addCopy(deckId, 'main', card);
      this.decks.updateDeckCardQuantity(deckId, 'main', addressed(copy), 1);
      this.promote(deckId, copy);
      if (isFeatureFree) this.decks.updateDeck({ id: deckId, featuredCard: card });
    };
    this.edits.run(deckId, edit, `Added ${nameOf(card)} as commander`);
  }

  useAsCompanion(deckId: string, card: ZoneEntry): void {
    const edit = () => {
      const own = this.entries(deckId, 'sb').find((entry) => isSamePrintingRef(entry, card));
      this.promote(deckId, own ?? this.addCopy(deckId, 'sb', card));
      if (card.zone === 'main')
        this.decks.updateDeckCardQuantityDifference(deckId, 'main', card, -1);
    };
    this.edits.run(deckId, edit, `Set ${nameOf(card)} as companion`);
  }

  /** Without `fromMain` the card stays as an ordinary card of the main deck. */
  removeCommander(deckId: string, card: ZoneEntry, { fromMain }: { fromMain: boolean }): void {
    const edit = () => {
      const commander = this.copyIn(deckId, 'command', card);
      this.removeCard(deckId, 'command', card);
      if (fromMain) this.removeCard(deckId, 'main', card);
      // Decks from elsewhere may hold their commander in the command zone alone.
      else if (commander && !this.copyIn(deckId, 'main', card))
        this.addCopy(deckId, 'main', commander);
      if (isSameOracleCard(this.decks.query.getEntity(deckId)?.featuredCard, card)) {
        const [next = null] = this.entries(deckId, 'command');
        this.decks.updateDeck({ id: deckId, featuredCard: next });
      }
    };
    this.edits.run(deckId, edit, `Removed ${nameOf(card)}`);
  }

  /** `to` is where the card is left: nowhere, in the main deck, or in the sideboard where it is. */
  removeCompanion(deckId: string, card: ZoneEntry, to: 'nowhere' | 'main' | 'sb'): void {
    const edit = () => {
      const copy = addressed(this.copyIn(deckId, 'sb', card) ?? { ...card, quantity: 1 });
      this.removeCard(deckId, 'command', card);
      if (to !== 'sb' || !hasSideboard(this.decks.query.getEntity(deckId))) {
        this.removeCard(deckId, 'sb', card);
      }
      if (to !== 'main') return;
      if (this.entries(deckId, 'main').some((entry) => isSamePrintingRef(entry, copy))) {
        this.decks.updateDeckCardQuantityDifference(deckId, 'main', copy, 1);
      } else this.addCopy(deckId, 'main', copy);
    };
    const outcome = to === 'sb' ? 'as companion' : 'from deck';
    this.edits.run(deckId, edit, `Removed ${nameOf(card)} ${outcome}`);
  }

  private addPicked(deckId: string, zone: DeckZone, card: Candidate): void {
    transaction(() => {
      this.promote(deckId, this.copyIn(deckId, zone, card) ?? this.addCopy(deckId, zone, card));
      if (!this.decks.query.getEntity(deckId)?.featuredCard) {
        this.decks.updateDeck({ id: deckId, featuredCard: card });
      }
    });
  }

  private promote(deckId: string, copy: DeckCard): void {
    if (this.copyIn(deckId, 'command', copy)) return;
    const finish = copy.details?.finish;
    this.addCopy(deckId, 'command', { ...addressed(copy), details: finish && { finish } });
  }

  /** The card's own entry in the zone, else any entry of that card. */
  private copyIn(deckId: string, zone: DeckZone, card: CardLike): DeckCard | undefined {
    const copies = this.entries(deckId, zone).filter((entry) => isSameOracleCard(entry, card));
    return copies.find((entry) => isSamePrintingRef(entry, card)) ?? copies[0];
  }

  private addCopy(deckId: string, zone: DeckZone, card: Candidate): DeckCard {
    return this.decks.updateDeckCardAdd(deckId, zone, card, 1, { details: card.details });
  }

  private removeCard(deckId: string, zone: DeckZone, card: ZoneEntry): void {
    this.decks.updateDeckCardRemove(deckId, zone, addressed(card), {
      comparator: isSameOracleCard,
    });
  }

  private entries(deckId: string, zone: DeckZone): DeckCard[] {
    return zoneOf(this.decks.query.getEntity(deckId), zone);
  }
}
