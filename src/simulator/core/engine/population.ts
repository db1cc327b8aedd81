/*
 * Joins the lean card instances of a game state with the full records of the deck and its tokens,
 * for display. One path completes an instance from the engine's own population, and zones are read
 * or watched through it; the other, `populateCard`, accepts a foreign deck and throws when it
 * finds nothing. The two differ in which side wins when both have the same member.
 */
import { defer, map, type Observable } from 'rxjs';
import { equal, type Nil, Objects, shareDistinct } from '#util';
import type {
  PopulatedSimulatorCard,
  ReducedCard,
  ReducedDeck,
  SimulatorCard,
  SimulatorGameState,
  SimulatorZone,
} from '../records';
import type { Game } from './game';
import { zoneNamed } from './views';

/**
 * Tokens are left out, since they aren't dealt.
 */
export function dealtRecordsOf(deck: ReducedDeck | Nil): ReducedCard[] {
  return [deck?.main, deck?.sb, deck?.command, deck?.other].flatMap((zone) => zone ?? []);
}

/** Completes an instance from any deck, such as an opponent's. The record's members win. */
export function populateCard(
  game: Game,
  deck: ReducedDeck | Nil,
  card: SimulatorCard | Nil,
  { population }: { population?: readonly ReducedCard[] } = {},
): PopulatedSimulatorCard {
  if (!card) throw new Error('Card to populate was null');
  // Earlier lists win: a population passed in, then the deck's dealt cards, then the tokens of the
  // current game, then those of the deck.
  const lists = [population, dealtRecordsOf(deck), game.current.opts.tokens, deck?.tokens];
  const records = lists.flatMap((list) => list ?? []);
  // A card without the key is not searched for, as `undefined` would match the first record that
  // lacks it too.
  const findBy = (key: 'oracle_id' | 'name') =>
    card[key] ? records.find((record) => record[key] === card[key]) : undefined;
  // An `oracle_id` match in a late list still beats a name match in an early one.
  const record = findBy('oracle_id') ?? findBy('name');
  if (!record) throw new Error('Card to populate was not found in deck');
  return { ...Objects.clone(card), ...record };
}

function recordOf(game: Game, card: SimulatorCard, state: SimulatorGameState) {
  // Tokens are read from the given state, not the current one, so that another state is completed
  // with its own.
  const tokens = state.opts?.tokens ?? [];
  return (
    game.population.get(card.name) ??
    tokens.find(({ oracle_id }) => oracle_id === card.oracle_id) ??
    tokens.find(({ name }) => name === card.name)
  );
}

/** Completes an instance from the engine's deck and tokens. The instance's members win. */
export function complete(
  game: Game,
  card: SimulatorCard,
  state = game.current,
): PopulatedSimulatorCard {
  // Without a record the spread adds nothing and the bare instance comes back; nothing is thrown
  // here.
  return { ...recordOf(game, card, state), ...card } as PopulatedSimulatorCard;
}

export function populateFromDeck(
  game: Game,
  cards: readonly (SimulatorCard | Nil)[] | Nil,
): PopulatedSimulatorCard[] {
  return (cards ?? []).flatMap((card) => (card ? complete(game, card) : []));
}

export function zoneFromState(
  game: Game,
  state: SimulatorGameState | Nil,
  name: string,
): PopulatedSimulatorCard[] {
  const zone = zoneNamed(name);
  return state && zone ? (state[zone] ?? []).map((card) => complete(game, card, state)) : [];
}

interface Shown {
  instance: SimulatorCard;
  record: ReducedCard | undefined;
  card: PopulatedSimulatorCard;
}

/**
 * Follows some cards of a zone. A card that didn't change stays the same object, so that a tap
 * redraws one tile, and a list of unchanged cards isn't emitted again.
 */
export function watchZone(
  game: Game,
  zone: SimulatorZone,
  select: (cards: readonly SimulatorCard[], state: SimulatorGameState) => readonly SimulatorCard[],
): Observable<PopulatedSimulatorCard[]> {
  return defer(() => {
    let shown = new Map<number, Shown>();
    const show = (instance: SimulatorCard, state: SimulatorGameState): Shown => {
      // The record is compared as well, because the tokens of a state can change while the
      // instance stays equal.
      const record = recordOf(game, instance, state);
      const before = shown.get(instance.simulatorId);
      return before && equal(before.instance, instance) && equal(before.record, record)
        ? before
        : { instance, record, card: complete(game, instance, state) };
    };
    return game.state$.pipe(
      map((state) => {
        const entries = select(state[zone] ?? [], state).map((card) => show(card, state));
        // Rebuilt from the present entries, so a card that left the zone is forgotten and gets a
        // new object when it returns.
        shown = new Map(entries.map((entry) => [entry.instance.simulatorId, entry]));
        return entries.map(({ card }) => card);
      }),
    );
  }).pipe(shareDistinct((a, b) => a.length === b.length && a.every((card, i) => card === b[i])));
}
