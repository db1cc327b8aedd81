/*
 * Checks which colours a card has, which ones its costs ask for and which mana it can make. The
 * cases build small cards, some with a list to play them in, and join the resulting codes into one
 * string, so a comparison covers order and repeats too. In the production cases the list or the
 * options can narrow what the text of a card offers.
 */
import { COLOR_DEFINITIONS } from '../records';
import { buildCard, buildFace } from '../testing/card-fixtures';
import * as colors from './card-colors';

const codes = (definitions: { code: string }[]) => definitions.map(({ code }) => code).join('');

/**
 * Passes an empty array when there is no `identity`, since fetching skips a land whose
 * `color_identity` is missing.
 */
function land(name: string, oracle_text: string, type_line = 'Land', identity = '') {
  return buildCard({ name, oracle_text, type_line, color_identity: [...identity] });
}

describe('colour identities', () => {
  it('holds colorless only where there is no colour', () => {
    const options = { includeColorless: true };
    expect(codes(colors.getColorIdentity(buildCard({ mana_cost: '{C}{G}' }), options))).toBe('G');
    expect(codes(colors.getColorIdentity(buildCard(), options))).toBe('C');
    expect(codes(colors.getAllColorIdentities([buildCard()]))).toBe('');
    expect(codes(colors.getAllColorIdentities([], { fallbackToColorless: true }))).toBe('C');
  });

  // The mana cost adds W to each result. In the first text {R} is paid and counts, while {G}
  // follows "Add" and is mana gained. A cost reduction counts for nothing.
  it.each([
    ['{R}, Remove a Gold counter: Add {G}.', 'WR'],
    ['Kicker {1}{B/G}', 'WBG'],
    ['Whenever Big Ursa attacks, you may pay {U}.', 'UW'],
    ['Spells that you cast cost {G} less.', 'W'],
  ])('finds the costs in "%s"', (oracle_text, expected) => {
    expect(codes(colors.getCostIdentity(buildCard({ mana_cost: '{W}', oracle_text })))).toBe(
      expected,
    );
  });

  it('reads mana costs', () => {
    const card = buildCard({ mana_cost: '{1}{W}{W}{U}' });
    const { white, multi } = COLOR_DEFINITIONS;
    expect(colors.getCastingColorIdentity(card)).toMatchObject([
      { code: 'W', occurrences: 2 },
      { code: 'U', occurrences: 1 },
    ]);
    expect(colors.getDuplicateSymbols(card.mana_cost)).toEqual(['W']);
    expect([colors.cardCostIsColors(card, white), colors.isSingleColor(card, white)]).toEqual([
      true,
      false,
    ]);
    expect(colors.isSingleColor({ mana_cost: '{w}' }, white)).toBe(true);
    expect(colors.toColor(multi).join('')).toBe('UWBRG');
  });
});

describe('mana production', () => {
  const island = land('Island', '({T}: Add {U}.)', 'Basic Land — Island', 'U');
  const dual = land('Dual', '({T}: Add {W} or {U}.)', 'Land — Plains Island', 'WU');
  const produced = (...args: Parameters<typeof colors.getColorsProduced>) =>
    colors.getColorsProduced(...args).join('');

  // The list allows W and G, so {R} vanishes and "any color" shrinks to WG. The last text has {G}
  // after "Add" but is no mana ability, and that test comes before symbols are read.
  it.each([
    ['{T}: Add {G}.', 'G'],
    ['{T}: Add {G} or {W}.', 'GW'],
    ['{T}: Add {C}{C}.', 'C'],
    ['{T}: Add one mana of any color.', 'WG'],
    ['When this dies, add {G}.', 'G'],
    ['{T}: Add {R}.', ''],
    ['{T}: Add a counter. Pay {G}.', ''],
  ])('reads "%s" on a creature in a green and white list', (oracle_text, expected) => {
    const card = buildCard({ oracle_text });
    expect(produced(card, [card, buildCard({ mana_cost: '{G}{W}' })])).toBe(expected);
  });

  it('gives fetch lands the colours of what they can find', () => {
    const [strand, wilds] = [land('Flooded Strand', ''), land('Evolving Wilds', '')];
    const cards = [strand, wilds, island, dual];
    expect([produced(strand, cards), produced(wilds, cards)]).toEqual(['WU', 'U']);
    expect(produced(strand, cards, { calculateFetchlands: false })).toBe('');
    // `dual` comes twice, once as a Plains and once as an Island. `island` is found too but makes
    // no W.
    expect(colors.calculateFetchableLands(strand, cards, { restrictColorsTo: ['W'] })).toEqual([
      dual,
      dual,
    ]);
    expect([colors.isFetchableBy(strand, dual), colors.isFetchableBy(wilds, dual)]).toEqual([
      true,
      false,
    ]);
  });

  it('limits lands to what the list can spend', () => {
    const cavern = land('Cavern of Souls', '{T}: Add {C}.');
    const city = land('City of Brass', '{T}: Add one mana of any color.');
    const options = colors.getDefaultColorsProducedOpts([
      buildCard({ mana_cost: '{G}{R}' }),
      buildCard({ mana_cost: '{W}', type_line: 'Instant' }),
    ]);
    // Costs allow W, R and G, those of creatures only R and G. No cost has {C}, so the first
    // land's text yields nothing and its name decides: all codes, cut to RG.
    expect([produced(cavern, [], options), produced(city, [], options)]).toEqual(['RG', 'WRG']);
    expect(produced(land('Plain', '', 'Land', 'UG'), [], options)).toBe('G');
    // C joins the limit here, so the first land yields C from its text. U is outside the limit,
    // but an Island left with nothing is read again against the colour identities of the list,
    // which include U.
    expect(colors.getAllColorsProduced([cavern, island, city], options).join('')).toBe('CUWRG');
  });

  it('judges one face of a card by itself', () => {
    const card = buildCard({
      card_faces: [buildFace(), buildFace({ type_line: 'Land', oracle_text: '{T}: Add {G}.' })],
    });
    // The land test looks at all faces, so `isManaSource` first cuts the card down to the chosen
    // one; otherwise the front would pass as a land too.
    expect([0, 1].map((face) => colors.isManaSource(card, [card], { face }))).toEqual([
      false,
      true,
    ]);
  });

  // Quoted abilities are dropped after the word "token" and inside brackets, but stay elsewhere. A
  // colour keeps its first place, hence RUWBG. The search for "any color" ends at the first full
  // stop, which leaves the last text with C alone.
  it.each([
    ['Create a Treasure token. (It has "{T}: Add one mana of any color.")', ''],
    ['Create a 1/1 token. It has "Sacrifice it: Add {C}."', ''],
    ['Your creatures have "{T}: Add {G}."', 'G'],
    ['({T}: Add {G}.)', 'G'],
    ['{T}: Add {C}.\n{1}, {T}: Add one mana of any color.', 'CUWBRG'],
    ['{T}: Add {R} or one mana of the chosen color.', 'RUWBG'],
    ['{T}: Add two mana in any combination of colors.', 'UWBRG'],
    ['{T}: Add {C}. Spend it as if it were of any color.', 'C'],
  ])('finds the mana in %j', (oracle_text, expected) => {
    const card = buildCard({ oracle_text });
    expect(colors.getColorsAddedByAbility(card).join('')).toBe(expected);
    expect(colors.hasManaAbility(card)).toBe(!!expected);
  });

  it("limits a creature-type land to the creatures' colours, and fetches Wastes", () => {
    const cavern = land('Cavern of Souls', '{T}: Add {C}.\n{T}: Add one mana of any color.');
    const options = { restrictRainbowTo: [...'CWG'], restrictTribalTo: ['G'] };
    // The text gives C, W and G under the first limit; the creature limit, to which C is added,
    // then removes W.
    expect(colors.getColorsProduced(cavern, [], options)).toEqual(['C', 'G']);
    const wastes = land('Wastes', '{T}: Add {C}.', 'Basic Land');
    expect(colors.isFetchableBy(land('Evolving Wilds', ''), wastes)).toBe(true);
  });
});
