/*
 * Composes the SVG image of one card face. The face's colours, paper and art are gathered into a
 * `Side` first; an art crop needs no more than that, while a whole card passes it to one of three
 * layouts, which set the words, signs and numbers around the art. Frame and number plate share a
 * gradient by its id, so a layout must output the definition from `framePaint` along with whatever
 * refers to it. Everything is placed in units of a card 630 wide and 880 high.
 */
import { SIZE } from './canvas';
import { type ColorCode, isColorCode, mix } from './color';
import { BOLD, TEXT } from './lettering';
import { manaSign } from './mana-sign';
import { paintArt } from './paint-art';
import { fitRulesText, writeRulesText } from './rules-text';
import { element, picture } from './svg';

export interface DrawnFace {
  name?: string;
  mana_cost?: string;
  type_line?: string;
  oracle_text?: string;
  power?: string;
  toughness?: string;
  loyalty?: string;
  defense?: string;
  colors?: readonly string[];
  color_indicator?: readonly string[];
}

/** What an image shows of a card's record. */
export interface DrawnCard {
  id: string;
  name?: string;
  layout?: string;
  rarity?: string;
  set_code?: string;
  collector_number?: string;
  border_color?: string;
  colors?: readonly string[];
  color_identity?: readonly string[];
  card_faces?: readonly DrawnFace[];
}

/** One face with all that is needed to draw it. */
interface Side {
  card: DrawnCard;
  face: DrawnFace;
  /**
   * SVG markup in the square coordinates of the canvas, which `artWindow` scales into place.
   */
  art: string;
  /** The frame's colours from left to right, and the paper that its words stand on. */
  edges: string[];
  paper: string;
  /**
   * The id of the frame's gradient, and the start of the art's prefix. It has to differ between
   * two sides in one image.
   */
  key: string;
}

const WIDTH = 630;
const HEIGHT = 880;
const BORDER = '#0b0c11';
const INK = '#14161d';
const FRAMES = {
  W: '#dccfab',
  U: '#3f7db1',
  B: '#443c4e',
  R: '#b44a31',
  G: '#4a7d49',
  C: '#8992a0',
};
const GOLD = '#c39c45';
const LAND = '#7b7266';
const RARITY_MARKS = new Map([
  ['uncommon', '#8fb2c9'],
  ['rare', '#d9ab45'],
  ['mythic', '#ee7433'],
  ['special', '#b083d6'],
]);
/**
 * Layouts whose other faces have their rules printed along with those of the drawn face.
 */
const ONE_SIDED = new Set(['split', 'adventure', 'flip', 'prepare']);

const rect = (x: number, y: number, width: number, height: number, rx: number, fill: string) =>
  element('rect', { x, y, width, height, rx, fill });

/**
 * The first source that names a colour wins: the cost, then the indicator, then the colours of the
 * face or card. A land takes the card's colour identity in place of the last.
 */
function colorsOf(card: DrawnCard, face: DrawnFace): ColorCode[] {
  // `{2}{W}{W}{U}` gives W and U. Without a match or a cost the Set is simply empty.
  const inCost = [...new Set(face.mana_cost?.match(/[WUBRG]/g))];
  const isLand = face.type_line?.includes('Land');
  const choices = [
    inCost,
    face.color_indicator,
    isLand ? card.color_identity : (face.colors ?? card.colors),
  ];
  // Codes without a frame colour are dropped, as the caller looks each one up in `FRAMES`.
  return (choices.find((colors) => colors?.length) ?? []).filter(isColorCode);
}

function sideOf(card: DrawnCard, index: number): Side {
  // An index without a face still gives an image, with the card's name and colours alone.
  const face = card.card_faces?.[index] ?? { name: card.name };
  const colors = colorsOf(card, face);
  const key = `f${index}`;
  // Three or more colours become plain gold, so there are at most two edges from here on. A land's
  // are dulled halfway towards `LAND`.
  const own = colors.length > 2 ? [GOLD] : colors.map((color) => FRAMES[color]);
  const isLand = face.type_line?.includes('Land');
  const edges = isLand ? own.map((color) => mix(color, LAND, 0.5)) : own;
  // The later steps need at least one colour.
  if (!edges.length) edges.push(isLand ? LAND : FRAMES.C);
  // The key is part of the seed, so the faces of one card don't share a seed.
  const subject = {
    seed: card.id + key,
    name: face.name ?? '',
    typeLine: face.type_line ?? '',
    colors,
  };
  // Keeps 18 percent of the frame's colour. Two-coloured frames take gold instead of favouring a
  // side: `#c39c45` becomes `#f4ebd3`.
  const paper = mix(edges.length > 1 ? GOLD : (edges[0] ?? GOLD), '#fffcf2', 0.82);
  return { card, face, art: paintArt(subject, `${key}a`), edges, paper, key };
}

function framePaint({ edges, key }: Side): { definition: string; paint: string } {
  // Two colours stand at 0.3 and 0.7 of the width, and blend only between them. A single stop
  // paints the whole frame evenly.
  const stops = edges.map((color, i) =>
    element('stop', { offset: 0.3 + i * 0.4, 'stop-color': color }),
  );
  const place = { id: key, gradientUnits: 'userSpaceOnUse', x2: WIDTH };
  return { definition: element('linearGradient', place, ...stops), paint: `url(#${key})` };
}

function artWindow(art: string, x: number, y: number, width: number, height: number): string {
  // `slice` fills the window and cuts off what juts out evenly on both sides, so the art is never
  // distorted.
  const view = { viewBox: `0 0 ${SIZE} ${SIZE}`, preserveAspectRatio: 'xMidYMid slice' };
  return element('svg', { x, y, width, height, ...view }, art);
}

function title({ face }: Side, y: number, fill: string): string {
  // `{2}{W}` gives the symbols 2 and W.
  const symbols = face.mana_cost?.match(/[^{}]+/g) ?? [];
  // Up to six symbols stand 44 apart; seven shrink to 40, so that a long cost leaves room for the
  // name. Without symbols the division gives Infinity, and the step stays 44.
  const step = Math.min(44, 280 / symbols.length);
  // Counted back from the last sign at 570: three signs stand at 482, 526 and 570.
  const signs = symbols.map((symbol, i) =>
    manaSign(symbol, 570 - (symbols.length - 1 - i) * step, y - 13, step / 2 - 2),
  );
  return (
    BOLD.write(face.name ?? '', {
      x: 46,
      y,
      size: 42,
      fill,
      maxWidth: 536 - symbols.length * step,
    }) + signs.join('')
  );
}

function typeLine({ card, face }: Side, y: number, fill: string): string {
  // Common cards, and those with an unknown or missing rarity, get the grey mark.
  const mark = RARITY_MARKS.get(card.rarity ?? '') ?? '#6b7280';
  return (
    BOLD.write(face.type_line ?? '', { x: 46, y, size: 30, fill, maxWidth: 500 }) +
    element('path', { d: `M574 ${y - 23}l13 13-13 13-13-13z`, fill: mark })
  );
}

/**
 * Power and toughness go before loyalty, and that before defense. An empty result means no number
 * plate, and the layouts then give its room to the rules.
 */
function numbersOf({ power, toughness, loyalty, defense }: DrawnFace): string {
  return power === undefined ? (loyalty ?? defense ?? '') : `${power} / ${toughness}`;
}

function numberPlate(side: Side): string {
  const numbers = numbersOf(side.face);
  if (!numbers) return '';
  const plate = {
    x: 472,
    y: 796,
    width: 124,
    height: 54,
    rx: 27,
    fill: side.paper,
    stroke: `url(#${side.key})`,
    'stroke-width': 5,
  };
  return (
    element('rect', plate) +
    BOLD.write(numbers, { x: 534, y: 834, size: 42, fill: INK, maxWidth: 100, centred: true })
  );
}

function imprint({ card }: Side): string {
  const text = `${card.set_code?.toUpperCase() ?? ''} · ${card.collector_number ?? ''}`;
  return TEXT.write(text, { x: 42, y: 869, size: 17, fill: '#aeb4c2', maxWidth: 400 });
}

/** The art in a window, with the words on paper above and below it. */
function framed(side: Side, text: string): string {
  const { definition, paint } = framePaint(side);
  // Later elements cover earlier ones, so the frame comes first, then the papers and the art, and
  // the words and plate last.
  return [
    definition,
    rect(20, 20, 590, 830, 18, paint),
    rect(30, 32, 570, 64, 12, side.paper),
    artWindow(side.art, 38, 102, 554, 446),
    rect(30, 554, 570, 52, 12, side.paper),
    rect(38, 612, 554, 226, 10, mix(side.paper, '#ffffff', 0.25)),
    title(side, 78, INK),
    typeLine(side, 590, INK),
    writeRulesText(text, {
      x: 56,
      y: 622,
      width: 520,
      height: numbersOf(side.face) ? 180 : 208,
      fill: '#20232c',
    }),
    numberPlate(side),
  ].join('');
}

/** The art from edge to edge, with light words on its dark parts. */
function fullArt(side: Side, text: string): string {
  const { definition, paint } = framePaint(side);
  // Measured before anything is placed, since the art gets the height that the words leave. The
  // width and height must match those given to `writeRulesText` below.
  const words = fitRulesText(text, 536, 230);
  // Words 100 high put the lower edge of the art at 678, or at 640 when a number plate needs room
  // below them.
  const top = 850 - 64 - words.height - (numbersOf(side.face) && text ? 46 : 8);
  // The index serves as the offset: the shade is 0.85 opaque at the top, behind the title, and
  // gone at its lower end.
  const stops = [0.85, 0].map((opacity, offset) =>
    element('stop', { offset, 'stop-color': BORDER, 'stop-opacity': opacity }),
  );
  return [
    definition,
    element('linearGradient', { id: 'shade', x2: 0, y2: 1 }, ...stops),
    artWindow(side.art, 22, 22, 586, top - 22),
    rect(22, 22, 586, 140, 0, 'url(#shade)'),
    rect(22, top, 586, 4, 0, paint),
    element('rect', {
      x: 21,
      y: 21,
      width: 588,
      height: 828,
      rx: 14,
      fill: 'none',
      stroke: paint,
      'stroke-width': 7,
    }),
    title(side, 78, '#fdf8ec'),
    typeLine(side, top + 44, '#f0e9d8'),
    writeRulesText(text, { x: 46, y: top + 56, width: 536, height: 230, fill: '#d5d9e6' }),
    numberPlate(side),
  ].join('');
}

/** One of the two halves of a split card. */
function half(side: Side, index: number): string {
  const { definition, paint } = framePaint(side);
  // Each half is 410 high, so a shift of 420 leaves a gap of 10 and ends the second at 850, where
  // the other layouts end as well.
  return element(
    'g',
    { transform: `translate(0 ${index * 420})` },
    definition,
    rect(20, 20, 590, 410, 18, paint),
    rect(30, 32, 570, 64, 12, side.paper),
    artWindow(side.art, 38, 102, 554, 172),
    rect(30, 280, 570, 140, 12, side.paper),
    title(side, 78, INK),
    typeLine(side, 314, INK),
    writeRulesText(side.face.oracle_text ?? '', {
      x: 46,
      y: 324,
      width: 536,
      height: 92,
      fill: '#20232c',
    }),
  );
}

/** The rules of the face, followed by those of the faces that share its side of the card. */
function textOf({ card, face }: Side): string {
  if (face.type_line?.startsWith('Basic')) return '';
  // Compared by identity, which works because `sideOf` takes the face from this same list.
  const others = ONE_SIDED.has(card.layout ?? '')
    ? (card.card_faces ?? []).filter((other) => other !== face)
    : [];
  const added = others.map(
    (other) => `${other.name} ${other.mana_cost ?? ''} — ${other.oracle_text ?? ''}`,
  );
  return [face.oracle_text ?? '', ...added].join('\n').trim();
}

/** The image of one face of a printing as SVG. The same record always gives the same image. */
export function drawCard(
  card: DrawnCard,
  { face, artCrop }: { face: number; artCrop: boolean },
): string {
  const side = sideOf(card, face);
  // The middle band of the square art: 86 is cut off above, and as much below.
  if (artCrop) return picture([0, 86, SIZE, 468], side.art);

  // Both halves are drawn whichever face was asked for. This goes before the choice of full art,
  // so a borderless split card has halves too.
  const isSplit = card.layout === 'split' && card.card_faces?.length === 2;
  // The type line must begin with one of these words, as in "Basic Land" or "Token Creature".
  const isFullArt =
    card.border_color === 'borderless' ||
    card.rarity === 'mythic' ||
    /^(Basic|Token|Card)/.test(side.face.type_line ?? '');
  const body = isSplit
    ? [0, 1].map((index) => half(sideOf(card, index), index)).join('')
    : (isFullArt ? fullArt : framed)(side, textOf(side));
  return picture([0, 0, WIDTH, HEIGHT], rect(0, 0, WIDTH, HEIGHT, 28, BORDER), body, imprint(side));
}
