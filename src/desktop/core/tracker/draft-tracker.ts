/*
 * Remembers the latest draft pack and the copies owned, and from them feeds the overlay and the
 * saved picks. Each pack is stored before it is shown, and a pick is saved together with the
 * stored pack, so a pick that comes before any pack is dropped. The database, the save functions
 * and the overlay controls are read from the tracker.
 */
import { Uuids } from '#util';
import { listOf, populateCard, populateCardList } from './deck-lists';
import type { GameStateProcessor } from './game-state-processor';
import type { ArenaCardEntry, ArenaDraftPick, ArenaEvent, ArenaLogEvent } from './records';

const PLAYSET = 4;

/** Follows a draft, and shows each pack against the user's collection. */
export class DraftTracker {
  /** Copies owned, by card id. */
  private collectionMap = new Map<number, number>();
  private draftPick?: ArenaDraftPick;

  constructor(private readonly tracker: GameStateProcessor) {}

  setCollection(collection: unknown): void {
    if (!Array.isArray(collection)) return;
    const entries = listOf<ArenaCardEntry>(collection);
    this.collectionMap = new Map(entries.map(({ arena_id, quantity }) => [arena_id, quantity]));
    console.log('>>> USER COLLECTION', entries.length);
  }

  handleDraftPackReceived(pack: ArenaDraftPick): void {
    const { controls } = this.tracker;
    this.draftPick = pack;
    console.log('<<< Draft pack received');
    const cards = listOf(pack.packCards).map((card) => {
      // With 1 copy owned this is 1 - 4 = -3, three short of a playset; 0 or more means the
      // playset is complete.
      const beyondPlayset = (this.collectionMap.get(card.arena_id) ?? 0) - PLAYSET;
      return { ...card, quantity: beyondPlayset, remaining: beyondPlayset };
    });
    const highlightIds = pack.pickedCard ? [pack.pickedCard.arena_id] : [];
    controls.setDraftPackCards(listOf(pack.pickedCards), cards, { labels: true, highlightIds });
    controls.showOverlay(true);
  }

  handleDraftPickMade({ payload, timestamp }: ArenaLogEvent<{ cardId: number }>): void {
    const { currentEvent: event, arenaDb, saves } = this.tracker;
    if (!this.draftPick || !event || !payload) return;
    const pickedCard = populateCard(arenaDb, { arena_id: payload.cardId, quantity: 1 });
    if (pickedCard) {
      const owned = this.collectionMap.get(pickedCard.arena_id);
      // Counts the pick at once, so that the next pack shows 1 owned copy as 2; the count stops at
      // 4.
      this.collectionMap.set(pickedCard.arena_id, Math.min((owned ?? 0) + 1, PLAYSET));
      console.log(owned === undefined ? '>>> NOT COLLECTED' : '>>> COLLECTED', pickedCard.name);
    }
    console.log('<<< Draft PICK received');
    void saves.saveDraftPick(event, {
      ...this.draftPick,
      recorded: timestamp?.date,
      eventId: event.id,
      eventName: event.name,
      pickedCard,
      packCards: populateCardList(arenaDb, this.draftPick.packCards),
      pickedCards: populateCardList(arenaDb, this.draftPick.pickedCards),
    });
  }

  handleDraftPicksComplete(event: ArenaEvent): void {
    // Ids that are no UUID are ignored: the overlay stays as it is and nothing is saved.
    if (!Uuids.isUUID(event.id)) return;
    console.log('<<< Draft picks COMPLETE');
    this.tracker.controls.showOverlay(false);
    // Has to come before `saveEvent`, which is not told the event to save.
    this.tracker.setCurrentEvent(event);
    void this.tracker.saves.saveEvent();
  }
}
