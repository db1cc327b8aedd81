import { CardGrouping } from '#cards/core/pure';
import {
  countZone,
  isCommanderDeck,
  type PopulatedDeck,
  type PopulatedDeckCard,
} from '#decks/core/pure';

/** Where the deck graphic lays its card images. An entry stands in a list once for each copy. */
export interface GraphicPiles {
  /** One image for each entry. */
  commanders: PopulatedDeckCard[];
  main: PopulatedDeckCard[][];
  /** The number of piles that hold a fifth copy to spare a row: 0 to 3. */
  overflow: number;
  sideboard: PopulatedDeckCard[];
  /** The copies that are not drawn. */
  omitted: number;
}

/** Anyone can share a deck, and one of a million copies must not freeze the page. */
const MAX_IMAGES = 1000;
const PILE = 4;
const COPIES_PER_ROW = 20;

/** Expects a deck without tokens. */
export function graphicPiles(deck: PopulatedDeck): GraphicPiles {
  const isCommander = isCommanderDeck(deck);
  const commanders = isCommander ? [...deck.command].reverse().slice(0, MAX_IMAGES) : [];
  const names = new Set(commanders.map(({ name }) => name));
  const library = deck.main.filter(({ name }) => !names.has(name));
  const side = isCommander ? [] : deck.sb;

  const main = copiesOf(library, MAX_IMAGES - commanders.length);
  const sideboard = copiesOf(side, MAX_IMAGES - commanders.length - main.length);
  const remainder = main.length % COPIES_PER_ROW;
  const overflow = remainder < PILE ? remainder : 0;
  const omitted = countZone(library) + countZone(side) - main.length - sideboard.length;
  return { commanders, main: toPiles(main, overflow), overflow, sideboard, omitted };
}

function toPiles<T>(copies: T[], overflow: number): T[][] {
  const piles: T[][] = [];
  for (let start = 0, open = Math.floor(copies.length / PILE); start < copies.length; open--) {
    const size = overflow && open <= overflow ? PILE + 1 : PILE;
    piles.push(copies.slice(start, (start += size)));
  }
  return piles;
}

/** By type, and within a type by mana value and name. */
function copiesOf(entries: PopulatedDeckCard[], limit: number): PopulatedDeckCard[] {
  const numbered = entries.map((entry, position) => ({ ...entry, position }));
  const groups = CardGrouping.groupCards(numbered, CardGrouping.getGroupsByType());
  // An entry can be in two groups, such as a land that is also a creature.
  const order = new Set(
    [...groups.flatMap(({ cards }) => cards), ...numbered].map(({ position }) => position),
  );
  const copies: PopulatedDeckCard[] = [];
  for (const position of order) {
    const entry = entries[position]!;
    for (let copy = 0; copy < entry.quantity && copies.length < limit; copy++) copies.push(entry);
  }
  return copies;
}
