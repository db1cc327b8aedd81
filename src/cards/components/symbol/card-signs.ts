/** How a symbol is put together. A mark is a drawing of the style sheet, or else its own text. */
export interface CardSign {
  first: string;
  /** The lower right half of a choice between two costs. */
  second?: string;
  /** A ring says that life pays as well. */
  ring?: boolean;
  label: string;
}

const NAMES: Record<string, string> = {
  W: 'white',
  U: 'blue',
  B: 'black',
  R: 'red',
  G: 'green',
  C: 'colorless',
  S: 'snow',
  P: 'two life',
  T: 'tap',
  Q: 'untap',
  E: 'energy',
  PW: 'planeswalker',
  CHAOS: 'chaos',
};

const COLORS = [...'WUBRG'];
const PAIRS = 'WU WB UB UR BR BG RG RW GW GU'.split(' ');
const AMOUNTS = [...Array(21).keys(), 100, 1_000_000, ...'XYZ'].map(String);

function sign(marks: string[], ring = false): [string, CardSign] {
  const [first = '', second] = marks;
  const costs = ring ? [...marks, 'P'] : marks;
  const label = costs.map((mark) => NAMES[mark] ?? mark).join(' or ');
  return [costs.join(''), { first, second, ring, label }];
}

/** Every symbol that has an image, by its cleaned code. */
export const CARD_SIGNS: ReadonlyMap<string, CardSign> = new Map([
  ...[...AMOUNTS, ...Object.keys(NAMES)].map((mark) => sign([mark])),
  ...COLORS.flatMap((color) => [sign(['2', color]), sign(['C', color]), sign([color], true)]),
  ...PAIRS.flatMap((pair) => [sign([...pair]), sign([...pair], true)]),
  ['HALF', { first: '½', label: 'half' }],
  ['HR', { first: 'R', label: 'half red' }],
  ['HW', { first: 'W', label: 'half white' }],
  ['INFINITY', { first: '∞', label: 'infinite' }],
]);
