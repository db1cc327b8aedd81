import { type Deck, zoneOf } from '#decks/core/pure';
import { formatKey } from '#metagame/core/pure';
import { HttpError } from '../http/http-error';

export interface DeckConditions {
  /** Any one of them may match. */
  format?: string[];
  /** Each an oracle id, alone or with a number of copies, as in "…>=2". All must hold. */
  oracle_id?: string[];
  source?: string;
  sourceId?: string;
}

const CARD_CONDITION = /^([\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12})(?:(<=|>=|<|>|=)(\d{1,6}))?$/;

/** The decks that meet the conditions, in the given order. Refuses a malformed one with 400. */
export function searchDecks<D extends Deck>(decks: readonly D[], conditions: DeckConditions): D[] {
  const { source, sourceId } = conditions;
  const formats = conditions.format?.map(formatKey).filter(Boolean) ?? [];
  const tests = conditions.oracle_id?.map(readCardCondition) ?? [];
  return decks.filter(
    (deck) =>
      (!formats.length || formats.includes(formatKey(deck.format))) &&
      (!source || deck.source === source) &&
      (!sourceId || deck.sourceId === sourceId) &&
      tests.every((holds) => holds(deck)),
  );
}

function readCardCondition(text: string): (deck: Deck) => boolean {
  const [, oracleId, operator = '>=', count = '1'] =
    CARD_CONDITION.exec(text.trim().toLowerCase()) ?? [];
  if (!oracleId) throw new HttpError(400, 'A card condition is an oracle id, as in "…>=2".');
  return (deck) => {
    const difference = copiesOf(deck, oracleId) - Number(count);
    return operator.includes(difference < 0 ? '<' : difference > 0 ? '>' : '=');
  };
}

/** The command zone repeats cards of the main deck and sideboard, which must not count twice. */
function copiesOf(deck: Deck, oracleId: string): number {
  const countIn = (zone: 'main' | 'sb' | 'command') =>
    zoneOf(deck, zone).reduce(
      (sum, entry) => sum + (entry.oracle_id === oracleId ? entry.quantity : 0),
      0,
    );
  return Math.max(countIn('main') + countIn('sb'), countIn('command'));
}
