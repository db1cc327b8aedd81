/**
 * Builds the land cards as text in the row format of the other lists, partly from tables and
 * partly by hand. The colour letters and basic land types here feed both the basic lands and,
 * through the table of pairs, three further lands for each pair. Both sets are joined ahead of the
 * handwritten rows when the module loads, so the constants must stay above the string that uses
 * them. A changed type name here alters the basic land's name and type line, the dual lands and
 * the fetch lands together.
 */
const BASIC_TYPES = { W: 'Plains', U: 'Island', B: 'Swamp', R: 'Mountain', G: 'Forest' };

/**
 * Derived from the keys above, so it is the union of W, U, B, R and G. A mistyped letter in the
 * pairs then fails to compile instead of putting the word undefined into a card's text.
 */
type Color = keyof typeof BASIC_TYPES;

/** For each pair of colours: its land with both types, the one that fetches them, and its gate. */
const PAIRS: [Color, Color, string, string, string][] = [
  ['W', 'U', 'Hallowed Fountain', 'Flooded Strand', 'Azorius'],
  ['U', 'B', 'Watery Grave', 'Polluted Delta', 'Dimir'],
  ['B', 'R', 'Blood Crypt', 'Bloodstained Mire', 'Rakdos'],
  ['R', 'G', 'Stomping Ground', 'Wooded Foothills', 'Gruul'],
  ['G', 'W', 'Temple Garden', 'Windswept Heath', 'Selesnya'],
  ['W', 'B', 'Godless Shrine', 'Marsh Flats', 'Orzhov'],
  ['U', 'R', 'Steam Vents', 'Scalding Tarn', 'Izzet'],
  ['B', 'G', 'Overgrown Tomb', 'Verdant Catacombs', 'Golgari'],
  ['R', 'W', 'Sacred Foundry', 'Arid Mesa', 'Boros'],
  ['G', 'U', 'Breeding Pool', 'Misty Rainforest', 'Simic'],
];

/**
 * Rows come out in the order the keys are written. For W the result is a card named Plains with
 * the type line Basic Land — Plains and the text ({T}: Add {W}.), where the outer braces are
 * literal and only the inner part is substituted. The cost and fourth columns stay blank but keep
 * their bars.
 */
const basics = Object.entries(BASIC_TYPES).map(
  ([color, type]) => `${type} | | Basic Land — ${type} | | c 0.1 | ({T}: Add {${color}}.)`,
);

/**
 * Flattening matters because each pair returns three rows. With a plain map the spread would pass
 * on arrays, and the join by line breaks would then fuse each trio into one line with commas.
 */
const cycles = PAIRS.flatMap(([first, second, dual, fetch, guild]) => {
  // Keeps the order of the pair, so G and W give Forest, Plains. The dual land joins them with a
  // space for its type line, the fetch land with "or" for its rules text.
  const types = [BASIC_TYPES[first], BASIC_TYPES[second]];
  // Shared by the dual land and the gate so that their wording agrees; U and R give {T}: Add {U}
  // or {R}.
  const mana = `{T}: Add {${first}} or {${second}}.`;
  // Each row needs exactly five bars to fill the six columns. The dual land has its mana ability
  // in parentheses, as the basics do, since its land types already grant it; the gate has no such
  // types and states it as a plain ability.
  return [
    `${dual} | | Land — ${types.join(' ')} | | r 13 | (${mana}); ~ enters tapped unless you pay 2 life.`,
    `${fetch} | | Land | | r 19 | {T}, Pay 1 life, Sacrifice ~: Search your library for a ${types.join(' or ')} card and put it onto the battlefield.`,
    `${guild} Guildgate | | Land — Gate | | c 0.1 | ~ enters tapped.; ${mana}`,
  ];
});

/**
 * The join puts breaks only between the generated rows, so the break after the substitution is
 * what keeps the last gate and Wastes on separate lines. Five basics, thirty lands from the ten
 * pairs and thirteen handwritten rows make 48 cards. Wastes and Snow-Covered Island are written
 * out because the template for basics does not fit them: the first has no land type, and the
 * second has a name that differs from its type. Dryad Arbor is the one row here with a filled
 * fourth column, so a land cannot be assumed to lack power and toughness.
 */
export const LANDS = `
${[...basics, ...cycles].join('\n')}
Wastes | | Basic Land | | c 0.9 | {T}: Add {C}.
Snow-Covered Island | | Basic Snow Land — Island | | c 1.1 | ({T}: Add {U}.)
Command Tower | | Land | | c 0.3 | {T}: Add one mana of any color in your commander's color identity.
Evolving Wilds | | Land | | c 0.1 | {T}, Sacrifice ~: Search your library for a basic land card and put it onto the battlefield tapped.
Terramorphic Expanse | | Land | | c 0.2 | {T}, Sacrifice ~: Search your library for a basic land card and put it onto the battlefield tapped.
Mana Confluence | | Land | | r 30 | {T}, Pay 1 life: Add one mana of any color.
Cavern of Souls | | Land | | m 47 | Choose a creature type as ~ enters.; {T}: Add {C}.; {T}: Add one mana of any color, for a creature of that type only, which then can't be countered.
Reliquary Tower | | Land | | u 2.4 | Your hand may be of any size.; {T}: Add {C}.
Mutavault | | Land | | r 6 | {T}: Add {C}.; {1}: ~ is also a 2/2 creature of every type this turn.
Wasteland | | Land | | r 22 | {T}: Add {C}.; {T}, Sacrifice ~: Destroy target nonbasic land.
Bojuka Bog | | Land | | c 1.3 | ~ enters tapped, and exiles target player's graveyard.; {T}: Add {B}.
Urborg, Tomb of Yawgmoth | | Legendary Land | | r 40 | Every land is also a Swamp.
Dryad Arbor | | Land Creature — Forest Dryad | 1/1 | r 5 | ({T}: Add {G}.)
`;
