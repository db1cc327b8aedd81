/*
 * Simulates a card game between two seats and reports it in the message format of Arena's rules
 * engine. `deal` fills the piles, and `turn` then changes them through `move`, which describes
 * each change from the viewpoint of the player's seat. Chance comes only from the `random` that is
 * passed in, so an equal generator gives an equal game. The messages are made lazily: the piles
 * change only as the caller takes them, and `library` tells the truth for that moment.
 */
import type { Annotation, GameStateMessage, GreMessage, Zone } from '../tracker';

export interface PoolCard {
  arena_id: number;
  name: string;
  isLand: boolean;
}

/**
 * One card in one place. A move or a new deal makes a fresh instance, so an id doesn't follow a
 * card from pile to pile.
 */
interface Instance {
  id: number;
  card: PoolCard;
}

type Pile = 'Library' | 'Hand' | 'Battlefield' | 'Graveyard';

/**
 * The position of a pile is part of its zone id, see `zoneIdOf`.
 */
const PILES: Pile[] = ['Library', 'Hand', 'Battlefield', 'Graveyard'];
const HAND_SIZE = 7;

/** Numbers from 0 to below 1, the same ones for the same seed. */
export function seededRandom(seed: number): () => number {
  // For whole seeds from 0 up, the state starts between 1 and 2,147,483,646. It must not be 0,
  // which would give 0 for good. The products stay below 2^53 and are therefore exact. Seed 0
  // starts at 1 and first gives 48,271 / 2,147,483,647, about 0.00002.
  let state = (seed % 2_147_483_646) + 1;
  return () => (state = (state * 48_271) % 2_147_483_647) / 2_147_483_647;
}

/**
 * Each item gets its key before the sort, so comparisons stay consistent, and exactly one random
 * number is used per item. The given list isn't changed.
 */
export function shuffled<T>(items: readonly T[], random: () => number): T[] {
  const keyed = items.map((item) => ({ item, key: random() }));
  return keyed.sort((a, b) => a.key - b.key).map(({ item }) => item);
}

export function detail(key: string, value: number | string) {
  return typeof value === 'number'
    ? { key, type: 'KeyValuePairValueType_int32', valueInt32: [value] }
    : { key, type: 'KeyValuePairValueType_string', valueString: [value] };
}

/** Really shuffles and plays two decks, and tells of it as the rules engine would tell `seat`. */
export class MadeUpGame {
  /**
   * Shared by both seats, so ids are unique within a game. They also stay clear of the seat
   * numbers 1 and 2, which `DamageDealt` puts among its affected ids.
   */
  private nextId = 100;
  /**
   * Indexed by seat number, so the first entry belongs to nobody.
   */
  private readonly life = [0, 20, 20];
  /** The piles of seats 1 and 2. A library's top is its first card. */
  private readonly piles = new Map<string, Instance[]>();
  readonly mulliganedHands: { grpId: number }[][] = [];

  /** @param decks One card per copy, for seats 1 and 2. */
  constructor(
    private readonly decks: readonly (readonly PoolCard[])[],
    private readonly seat: number,
    private readonly random: () => number,
  ) {}

  /** The names in the player's library now. */
  library(): string[] {
    return this.pile('Library', this.seat).map(({ card }) => card.name);
  }

  /** Shuffles and draws a hand; for a seat that has one, this is a mulligan. */
  deal(seat: number): GreMessage {
    const old = this.pile('Hand', seat);
    const isOwn = seat === this.seat;
    if (isOwn && old.length)
      this.mulliganedHands.push(old.map((o) => ({ grpId: o.card.arena_id })));
    // Starts from the whole deck again, so the cards of a returned hand are shuffled in under new
    // ids.
    const deck = shuffled(this.decks[seat - 1] ?? [], this.random);
    const library = deck.map((card) => ({ id: this.nextId++, card }));
    // The first hand has 7 cards; a mulligan draws one fewer than the old hand, so 6.
    const hand = library.splice(0, old.length ? old.length - 1 : HAND_SIZE);
    this.piles.set(`Hand${seat}`, hand).set(`Library${seat}`, library);
    // For the other seat, the hand and library appear only as ids in their zones; no object says
    // which cards they are.
    return stateMessage({
      zones: PILES.map((pile) => this.zone(pile, seat)),
      gameObjects: isOwn ? hand.map((instance) => this.objectOf(instance, 'Hand', seat)) : [],
      diffDeletedInstanceIds: old.map(({ id }) => id),
    });
  }

  /** The messages of one turn. The game's state follows each message as it is taken. */
  *turn(turnNumber: number): Generator<GreMessage> {
    // Odd turns are seat 1's and even ones seat 2's: turn 3 gives 2 - 1 = 1, turn 4 gives 2 - 0 =
    // 2.
    const seat = 2 - (turnNumber % 2);
    const other = 3 - seat;
    const inPhase = (phase: string, priorityPlayer = seat) =>
      stateMessage({ turnInfo: { turnNumber, activePlayer: seat, phase, priorityPlayer } });
    // Called at each step of the turn, not ahead of it, so a card just drawn can be played. If
    // nothing fits, `move` gets `undefined` and yields no message.
    const find = (pile: Pile, isLand: boolean, owner = seat) =>
      this.pile(pile, owner).find(({ card }) => card.isLand === isLand);

    yield inPhase('Phase_Beginning');
    yield* this.move(this.pile('Library', seat)[0], seat, 'Library', 'Hand', 'Draw');
    yield inPhase('Phase_Main1');
    yield* this.move(find('Hand', true), seat, 'Hand', 'Battlefield', 'PlayLand');
    yield* this.move(find('Hand', false), seat, 'Hand', 'Battlefield', 'CastSpell');
    yield inPhase('Phase_Main1', other);
    // The random number is drawn even if the other seat has nothing to lose.
    const victim = this.random() < 0.3 ? find('Battlefield', false, other) : undefined;
    yield* this.move(victim, other, 'Battlefield', 'Graveyard', 'Sacrifice');
    const attacker = find('Battlefield', false);
    if (!attacker) return;
    yield inPhase('Phase_Combat');
    const selectedDamageRecipient = { type: 'DamageRecType_Player', playerSystemSeatId: other };
    const attackers = [{ attackerInstanceId: attacker.id, selectedDamageRecipient }];
    yield { declareAttackersReq: { attackers } };
    // Building the message also lowers the life total, from 20 to 18 at the first hit. Nothing
    // here ends a game; its result comes from `MadeUpLog`.
    yield stateMessage({
      annotations: [annotation('DamageDealt', [other], [detail('damage', 2)], attacker.id)],
      players: [{ controllerSeatId: other, lifeTotal: (this.life[other]! -= 2) }],
    });
  }

  private *move(moved: Instance | undefined, seat: number, from: Pile, to: Pile, category: string) {
    if (!moved) return;
    const source = this.pile(from, seat);
    const instance = { id: this.nextId++, card: moved.card };
    // Found by identity, so `moved` must be an instance that still lies in this pile.
    source.splice(source.indexOf(moved), 1);
    this.pile(to, seat).push(instance);
    const zones = [this.zone(from, seat), this.zone(to, seat)] as const;
    const ids = [detail('orig_id', moved.id), detail('new_id', instance.id)];
    const route = [detail('zone_src', zones[0].zoneId), detail('zone_dest', zones[1].zoneId)];
    // A card that the other seat draws is reported by its ids alone; it gets an object once it is
    // played.
    const isHidden = to === 'Hand' && seat !== this.seat;
    yield stateMessage({
      annotations: [
        annotation('ObjectIdChanged', [moved.id], ids),
        annotation('ZoneTransfer', [instance.id], [...route, detail('category', category)], seat),
      ],
      zones: [...zones],
      gameObjects: isHidden ? [] : [this.objectOf(instance, to, seat)],
    });
  }

  /**
   * A missing pile is created and kept, so callers may change the returned array in place.
   */
  private pile(pile: Pile, seat: number): Instance[] {
    const key = `${pile}${seat}`;
    if (!this.piles.has(key)) this.piles.set(key, []);
    return this.piles.get(key)!;
  }

  private zone(pile: Pile, seat: number): Zone {
    const isShared = pile === 'Battlefield';
    // Piles are kept per seat, but the battlefield is one zone that lists the cards of both.
    const cards = (isShared ? [1, 2] : [seat]).flatMap((owner) => this.pile(pile, owner));
    return {
      zoneId: zoneIdOf(pile, seat),
      type: `ZoneType_${pile}`,
      ...(!isShared && { ownerSeatId: seat }),
      objectInstanceIds: cards.map(({ id }) => id),
    };
  }

  private objectOf({ id, card }: Instance, pile: Pile, seat: number) {
    return {
      instanceId: id,
      grpId: card.arena_id,
      type: 'GameObjectType_Card',
      zoneId: zoneIdOf(pile, seat),
      ownerSeatId: seat,
      controllerSeatId: seat,
    };
  }
}

function zoneIdOf(pile: Pile, seat: number): number {
  // Seat 1's hand is 20 + 10 + 1 = 31 and seat 2's graveyard 20 + 20 + 3 = 43. Since seat zones
  // start at 30, none clashes with the battlefield's 28.
  return pile === 'Battlefield' ? 28 : 20 + seat * 10 + PILES.indexOf(pile);
}

export function annotation(
  type: string,
  affectedIds: number[],
  details: Annotation['details'],
  affectorId?: number,
): Annotation {
  return { type: [`AnnotationType_${type}`], affectorId, affectedIds, details };
}

export function stateMessage(gameStateMessage: GameStateMessage): GreMessage {
  return { gameStateMessage };
}
