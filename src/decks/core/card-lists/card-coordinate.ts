/** Names one entry of a list: the card, the printing, and which entry of that printing. */
export interface CardCoordinate {
  oracle_id: string;
  id: string;
  refId?: string;
}

/** The coordinate's own fields of a record that may have more. Fails if it names no printing. */
export function requireCoordinate(given: Partial<CardCoordinate>): CardCoordinate {
  if (!given?.oracle_id || !given.id) {
    throw new Error(`Invalid coordinate supplied:${JSON.stringify(given)}`);
  }
  const { id, oracle_id, refId } = given;
  return { id, oracle_id, ...(refId && { refId }) };
}
