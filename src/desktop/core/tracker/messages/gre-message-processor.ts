/*
 * Takes batches of rules engine messages and passes each part on to the handler for it. A connect
 * response opens a game with its deck, an attackers request logs attacks, and a state message runs
 * through a fixed chain of steps that share one context. After each batch the hand and library are
 * compared with the deck size to catch the starting order. All lasting state sits in the tracker
 * and its current game, so the order of the calls matters.
 */
import { equal } from '#util';
import { ArenaTrackerUtil } from '../arena-tracker-util';
import { countCardIds, listOf, populateDeck } from '../deck-lists';
import type { GameStateProcessor } from '../game-state-processor';
import type { Attacker, GameStateMessage, GreMessage } from '../gre-messages';
import { processAnnotations } from './annotations';
import { GameContext } from './game-context';
import { processGameInfo, processGameInfoAndStage } from './game-info';
import { processGameObjects, processZones } from './game-objects';
import { processTurnInfo } from './turn-info';
import { processZoneTransfers } from './zone-transfers';

/** Applies the rules engine's messages to the tracker's current game. It keeps no state. */
export class GreMessageProcessor {
  constructor(private readonly tracker: GameStateProcessor) {}

  process(messages: readonly GreMessage[]): void {
    // Within one message the connect response goes first, as it creates the game that the other
    // two parts look up.
    for (const { connectResp, declareAttackersReq, gameStateMessage } of listOf(messages)) {
      if (connectResp) this.handleGameStateMessageConnectResponse(connectResp);
      if (declareAttackersReq)
        this.handleDeclardAttackersReq(listOf(declareAttackersReq.attackers));
      if (gameStateMessage) this.handleGameStateMessage(gameStateMessage);
    }
    this.checkForStartingLibrary();
  }

  private handleGameStateMessageConnectResponse({
    deckMessage,
  }: NonNullable<GreMessage['connectResp']>): void {
    if (!deckMessage) return;
    const { tracker } = this;
    const game = tracker.initGame();
    const { deckCards, sideboardCards } = deckMessage;
    // A list that the message lacks keeps what the game's deck already had. An empty list is still
    // truthy and replaces it.
    game.deck = populateDeck(tracker.arenaDb, {
      ...game.deck,
      ...(deckCards && { main: countCardIds(deckCards) }),
      ...(sideboardCards && { sb: countCardIds(sideboardCards) }),
    });
    if (deckCards) {
      game.announcedCards = listOf(deckCards).length;
      tracker.showPlayerDeck();
    }
    console.log('>>> GAME CONNECTED');
  }

  private handleDeclardAttackersReq(attackers: Attacker[]): void {
    const game = this.tracker.currentGame;
    if (!game) return;
    const context = new GameContext(this.tracker, game);
    for (const { attackerInstanceId: id, ...targets } of attackers) {
      const object = game.getObject(id);
      // A request may name attackers that were logged before. The list of handled ids keeps them
      // from being logged twice, and a new turn empties it.
      if (!object || game.attackers.includes(id)) continue;
      const text = `${context.getCardLink(object.grpId)} attacked `;
      // Each recipient that is a player gets an entry, the selected one first. Other kinds of
      // recipient are passed over.
      for (const target of [
        targets.selectedDamageRecipient,
        ...listOf(targets.legalDamageRecipients),
      ]) {
        if (target?.type !== 'DamageRecType_Player') continue;
        context.say(object.controllerSeatId, text + context.nameOf(target.playerSystemSeatId));
      }
      game.attackers.push(id);
    }
  }

  private handleGameStateMessage(message: GameStateMessage): void {
    const game = this.tracker.currentGame;
    if (!game) return console.log('NO CURRENT GAME');
    // The context copies the current match, the seats and the time when it is built, so the match
    // must be resumed before that.
    if (message.gameInfo?.matchID) this.tracker.resumeMatch(message.gameInfo.matchID);
    const context = new GameContext(this.tracker, game);
    if (message.gameInfo) processGameInfoAndStage(context, message.gameInfo);
    if (message.turnInfo) processTurnInfo(context, message.turnInfo);
    if (message.gameInfo) processGameInfo(context, message);
    // The steps above call the tracker's start and end handlers. If they leave no current game,
    // the rest of the message is dropped.
    if (!this.tracker.currentGame) return;
    processAnnotations(context, listOf(message.annotations));
    processZones(context, listOf(message.zones));
    processGameObjects(context, listOf(message.gameObjects));
    processDeletedObjects(context, listOf(message.diffDeletedInstanceIds));
    processLifeChanges(context, listOf(message.players));
    // This runs last because it looks up the objects and zones that the steps above have stored.
    // Any earlier, a card that arrives in this very message would still count as unknown.
    processZoneTransfers(context);
  }

  /** Notes the order of the deck while all its cards are in hand or library: after each mulligan. */
  private checkForStartingLibrary(): void {
    const { tracker } = this;
    const [game, seat] = [tracker.currentGame, tracker.getPlayerSeat()];
    if (!game || seat < 0) return;
    const [hand, library] = [game.playerZoneObjectIds('Hand', seat), game.getLibraryFor(seat)];
    // The library's last id must not be lower than its first. An empty library gives NaN, for
    // which every comparison is false, so the negated form returns here, while a plain "less than"
    // would let it through.
    if (!hand.length || !((library.at(-1) ?? NaN) >= (library[0] ?? NaN))) return;
    // The deck itself leaves out the cards that the database doesn't know, as after a new set.
    const size = game.announcedCards ?? ArenaTrackerUtil.countDeckCards(game.deck);
    // A hand of 7 and a library of 53 fit a deck of 60. Once a card has gone elsewhere the sum
    // falls short and nothing is noted.
    if (hand.length + library.length !== size) return;

    // A hand whose first id is one above its second is listed downwards: 107, 106, 105 becomes
    // 105, 106, 107 before the library is added. The reversal makes a copy, so the zone's own list
    // keeps its order. A single card compares with NaN and stays as it is.
    const isReversed = hand[0] === (hand[1] ?? NaN) + 1;
    const ids = [...(isReversed ? hand.toReversed() : hand), ...library];
    // This check runs after every batch, so an order that is already noted must not ask the
    // overlay for its action again.
    if (equal(ids, game.initialLibraryInstanceIds)) return;
    console.log('>>> STARTING LIBRARY');
    game.initialLibraryInstanceIds = ids;
    tracker.controls.requestOverlayAction({ seat });
  }
}

function processDeletedObjects(context: GameContext, ids: number[]): void {
  for (const id of ids) context.game.deleteObject(id, context.timeInGame());
}

function processLifeChanges(context: GameContext, players: GameStateMessage['players'] = []): void {
  for (const { controllerSeatId: seat, lifeTotal } of players) {
    // A player record may come without a life total. Zero is a number and is handled like any
    // other.
    if (typeof lifeTotal !== 'number') continue;
    const field = seat === context.playerSeat ? 'playerLife' : 'oppLife';
    // The difference must be taken before the stored total is overwritten. From 20 to 17 it is -3,
    // and from 17 to 20 it is written as +3.
    const change = lifeTotal - context.game[field];
    context.game[field] = lifeTotal;
    if (!change) continue;
    const signed = change > 0 ? `+${change}` : change;
    context.say(seat, `${context.nameOf(seat)}'s life changed to ${lifeTotal} (${signed})`);
  }
}
