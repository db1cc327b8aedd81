/*
 * Parses the card texts into designs: the cells of a line become one face, and a line that begins
 * with "//" adds its face to the design before it. Cost symbols are put in braces first, because
 * colours and mana value are both read from that form, here and again in rulesOfDesign. Nothing is
 * rejected on the way; a bad rarity or price travels on into the printed cards, where the spec
 * looks for it.
 */
import type { BulkCardFace } from '../catalogue/bulk-card';

/** A card before it is printed. */
export interface CardDesign {
  /**
   * For a card of several faces this is the joined name, as in "Fire // Ice", so lists that look a
   * card up by name need the whole of it.
   */
  name: string;
  layout: string;
  /**
   * The tuple type promises at least one face, so the front can be read without a check.
   */
  faces: [BulkCardFace, ...BulkCardFace[]];
  rarity: string;
  /** In dollars, for an ordinary printing. */
  price: number;
}

const RARITIES: Record<string, string> = {
  c: 'common',
  u: 'uncommon',
  r: 'rare',
  m: 'mythic',
  s: 'special',
};

/**
 * Looks only inside braces, so the word "Blue" in a text adds nothing while {2/W} counts as W. The
 * result follows the order B, G, R, U, W whatever the order in the text.
 */
export function colorsIn(text: string): string[] {
  const symbols = text.match(/\{[^}]+\}/g)?.join('') ?? '';
  return [...'BGRUW'].filter((color) => symbols.includes(color));
}

export function manaValueOf(cost: string): number {
  // Takes whatever stands between braces as a symbol, a separator such as " // " included, so
  // costs must be joined without one before they come here. An empty cost has no match and gives
  // 0.
  const symbols = cost.match(/[^{}]+/g) ?? [];
  // Leading digits give the value, X is 0 and anything else is 1: {X}{R} makes 1, {2/W} makes 2
  // and {8}{R} makes 9.
  const valueOf = (symbol: string) => (symbol === 'X' ? 0 : Number(/^\d+/.exec(symbol)?.[0] ?? 1));
  return symbols.reduce((sum, symbol) => sum + valueOf(symbol), 0);
}

function numbersOf(type: string, numbers: string): Partial<BulkCardFace> {
  // Returning no fields, rather than empty ones, keeps power and toughness off instants and lands
  // when the face is spread together.
  if (!numbers) return {};
  if (type.includes('Planeswalker')) return { loyalty: numbers };
  if (type.includes('Battle')) return { defense: numbers };
  const [power, toughness] = numbers.split('/');
  return { power, toughness };
}

/**
 * Reads lines of the form "name | cost | type | numbers | rarity and price | text". In the text,
 * "~" stands for the name and ";" ends a line.
 */
export function readCardLines(lines: string, layout = 'normal'): CardDesign[] {
  const designs: CardDesign[] = [];
  // The trim drops the line breaks just inside the backticks, which would otherwise be read as
  // nameless cards. Blank lines between cards are not skipped, so the texts must have none.
  for (const line of lines.trim().split('\n')) {
    const cells = line
      .replace(/^\/\/ /, '')
      .split('|')
      .map((cell) => cell.trim());
    // Cells that are absent become empty strings, and those past the sixth are dropped, so a text
    // cannot hold a "|" of its own.
    const [name = '', symbols = '', type = '', numbers = '', worth = '', text = ''] = cells;
    // Turns "1 R R" into "{1}{R}{R}". Symbols are parted by single spaces, as the pattern swallows
    // just one after each.
    const cost = symbols.replace(/(\S+) ?/g, '{$1}');
    // A token's cost cell states its colour only: colours are taken from it, but the mana cost is
    // left blank, which gives the Goblin token colour R and mana value 0.
    const face: BulkCardFace = {
      name,
      mana_cost: type.startsWith('Token') ? '' : cost,
      colors: colorsIn(cost),
      type_line: type,
      oracle_text: text.replaceAll('~', name.split(',')[0] ?? name).replaceAll('; ', '\n'),
      ...numbersOf(type, numbers),
    };
    // A further face needs a design before it; if the very first line began with "//", it would
    // become a card of its own.
    const front = line.startsWith('//') && designs.at(-1);
    if (front) {
      front.faces.push(face);
      front.name += ` // ${name}`;
    } else {
      // Rarity and price are read from the line of the front alone. An unknown letter is kept as
      // it stands, and a missing price becomes NaN.
      const [rarity = '', price] = worth.split(' ');
      designs.push({
        name,
        layout,
        faces: [face],
        rarity: RARITIES[rarity] ?? rarity,
        price: Number(price),
      });
    }
  }
  return designs;
}
