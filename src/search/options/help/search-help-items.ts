/**
 * Holds the content of the search help as data: a table from a category's title to its icon,
 * description and examples. Rows are written with example(), which makes every key a list, and the
 * promo types are folded into one of the descriptions when the module loads. The help component
 * then sorts the table by title, breaks the descriptions into paragraphs and cuts the queries into
 * chips. A new category or example therefore needs an entry here and no further code, unless it
 * brings an icon that the component has not registered.
 */
export interface SearchHelpExample {
  /** Queries that mean the same, or that belong together. */
  key: readonly string[];
  description: string;
}

/** In all descriptions backticks mark code, and a line break begins a paragraph. */
export interface SearchHelpCategory {
  beta?: boolean;
  /**
   * The component splits this at each '\n' and nowhere else. Pieces joined with plus signs in the
   * source stay one paragraph, and each needs its own blank at the seam, because joining adds
   * none.
   */
  description: string;
  /**
   * The kebab-case name of an ionicon. It is a plain string, so the compiler does not notice a
   * name that the help component fails to pass to addIcons(); a new icon needs its import and its
   * entry there as well.
   */
  icon: string;
  /**
   * Keeps the order given here, unlike the categories, which are sorted.
   */
  items: readonly SearchHelpExample[];
}

/**
 * Becomes one string for the middle of a sentence: 'fnm galaxyfoil' turns into '`fnm`,
 * `galaxyfoil`'. The split takes any run of whitespace, because the names wrap over indented
 * lines. The text has to begin and end with a name, since a blank at either end would yield an
 * empty one between two backticks. The spec counts 46 names, so adding or removing one changes the
 * number there.
 */
const PROMO_TYPES = `arenaleague boosterfun boxtopper brawldeck bringafriend bundle buyabox
  convention datestamped draculaseries draftweekend duels event fnm galaxyfoil gameday gateway
  giftbox gilded godzillaseries instore intropack jpwalker judgegift league mediainsert neonink
  openhouse planeswalkerdeck playerrewards playpromo premiereshop prerelease promopack promostamped
  release schinesealtart setpromo stamped starterdeck surgefoil textured themepack thick tourney
  wizardsplaynetwork`
  .split(/\s+/)
  .map((type) => `\`${type}\``)
  .join(', ');

/**
 * Lets a row give a lone query without brackets. Wrapping and then flattening by one level yields
 * a list either way: 'o:mill,three' becomes a list of one, and ['c>=rg', 'c:r c:g'] comes out with
 * the same two strings. The string itself is not cut here; 'c:r c:g' stays one query until the
 * component splits it into terms.
 */
function example(key: string | string[], description: string): SearchHelpExample {
  return { key: [key].flat(), description };
}

/**
 * The order of the categories here has no effect on the page, but their titles do, through the
 * sorting. The spec finds sections by position: it expects 'Card Text' first, 'Colors & Color
 * Identity' fourth and 'Versions, Sets, and Promos' last, so a new title that sorts before or
 * after these can shift what it looks at.
 */
export const SEARCH_HELP_ITEMS: Readonly<Record<string, SearchHelpCategory>> = {
  'Card Text': {
    icon: 'newspaper-outline',
    description:
      'Look inside the rules text with `o:`, `oracle_text:` or `text:`. To keep words together, ' +
      'quote them or link them with plus signs: `o:"mill three"` equals `o:mill+three`.',
    items: [
      example('o:"mill three"', 'The text has "mill" and then "three".'),
      example('o="mill three"', 'The text reads "mill three", word for word.'),
      example('o:mill,three', 'The text has "mill", "three" or both.'),
      example('text:{G}{G}+{T}', 'The text has two green mana and a tap, as in an ability.'),
    ],
  },
  'Card Text Symbols': {
    icon: 'flask-outline',
    description:
      'After any keyword whose text can hold symbols, such as `o:` or `m:`, write a symbol in ' +
      'braces: `{U}`, `{B}`, `{W/U}`, `{W/P}`, `{2/W}` and so on.',
    items: [
      example(['{U}{W}{B}{R}{G}', '{C}'], 'Mana of each of the five colors, and colorless mana.'),
      example(['{U/P}', '{2/W}', '{G/B}'], 'Phyrexian mana, generic hybrid, two-color hybrid.'),
      example(['{1}', '{2}', '{15}'], 'Any amount of generic mana.'),
      example(['{T}', '{Q}'], 'Tap and untap.'),
    ],
  },
  'Card Types': {
    icon: 'finger-print-outline',
    description:
      '`t:` or `type:` finds a supertype, a card type or a subtype. A part of the word is enough.',
    items: [
      example('t:human t:legendary', 'Humans who are legendary.'),
      example('t:goblin !t:creature', 'Goblin cards other than creatures.'),
    ],
  },
  'Colors & Color Identity': {
    beta: true,
    icon: 'color-palette-outline',
    description:
      "Ask for a card's color with `c:` or `color:`, and for its color identity with `i:` or " +
      '`color_identity:`.',
    items: [
      example(['c>=rg', 'c:r c:g'], 'Red and green at once.'),
      example(
        'c<sultai i:r',
        'Some of blue, black and green but not all three, with red in the color identity.',
      ),
      example('c=esper', 'Blue, white and black, and nothing else.'),
      example(['-c:c', 'c:uwbrg'], 'Anything but colorless.'),
    ],
  },
  'Commanders & Oathbreakers': {
    beta: true,
    icon: 'shield-outline',
    description: 'Find a card to lead your deck with `is:commander` or `is:oathbreaker`.',
    items: [
      example('is:commander', 'Legendary creatures, and cards that say they can be a commander.'),
      example(
        'is:oathbreaker',
        'Legendary planeswalkers, and cards that say they can be an oathbreaker.',
      ),
    ],
  },
  'Mana Costs': {
    beta: true,
    icon: 'color-wand-outline',
    description:
      '`mc:` or `mana:` looks for symbols in the mana cost, in the order you write them. ' +
      'A symbol of several characters, like `{G/P}`, needs its braces.',
    items: [
      example('mana:{U}{B}', 'Costs at least one blue and one black.'),
      example('m:5GG', 'Costs at least five generic and two green.'),
      example('m:{U/P}', 'Costs at least one Phyrexian blue.'),
      example('m=ub mv>5', 'Costs just one blue and one black, at a mana value over five.'),
      example('mv=5 m:4', 'Mana value five, four of it generic.'),
    ],
  },
  'Mana Values': {
    icon: 'calculator-outline',
    description: 'Follow `mv`, `cmc` or `mana_value` with `>`, `<`, `=`, `>=`, `<=` or `!=`.',
    items: [
      example('mv>=3 t:legendary', 'Legendary, with a mana value of three and up.'),
      example('mv<loy', 'Starts with more loyalty than its mana value.'),
    ],
  },
  'Multi-faced Cards & Layouts': {
    beta: true,
    icon: 'copy-outline',
    description:
      'Choose a layout with `is:split`, `is:flip`, `is:transform`, `is:meld`, `is:leveler` ' +
      '(Level Up), `is:dfc` (double-faced) or `is:mdfc` (modal double-faced).',
    items: [
      example('is:multi', 'Flips, transforms or has more than one mode.'),
      example('is:leveler', 'Has a Level Up ability.'),
      example('is:meld', 'Melds with another card.'),
      example('is:funny -is:permanent', 'From a funny, un- or holiday set, and no permanent.'),
    ],
  },
  Name: {
    icon: 'newspaper-outline',
    description:
      'Search card names with `name`. To keep words together, quote them or link them with ' +
      'plus signs: `name:"agent of"` equals `name:agent+of`.',
    items: [
      example('fire blast', 'The name has "fire" and "blast", either way round.'),
      example('name:blast+fire', 'The name has "blast" and then "fire".'),
      example('name=blast+fire', 'The name begins with "blast", and "fire" follows.'),
    ],
  },
  'Power, Toughness, and Loyalty': {
    beta: true,
    icon: 'fitness-outline',
    description:
      'Compare `pow:` / `power`, `tou:` / `toughness` and `loy:` / `loyalty` (the starting ' +
      'loyalty) with a number, with one another or with `mv`.',
    items: [
      example('pow:3', 'A power of three.'),
      example('pow>mv', 'More power than mana value.'),
      example('tou>=pow', 'No less toughness than power.'),
    ],
  },
  Rarity: {
    icon: 'color-wand-outline',
    description: '`r` or `rarity` takes a rarity, and can be compared like a number.',
    items: [
      example('r:special', 'Printed at special rarity.'),
      example('r>=uncommon -rarity=r', 'Uncommon and up, without the rares.'),
    ],
  },
  'Spells, Permanents, and Effects': {
    beta: true,
    icon: 'color-wand-outline',
    description:
      'Pick a kind of card with `is:spell`, `is:permanent`, `is:historic`, `is:party` (creatures ' +
      'that can join a party), `is:modal`, `is:vanilla` or `is:bear` (a 2/2 for two mana).',
    items: [
      example('is:permanent', 'Every kind of permanent.'),
      example('is:modal pow>tough', 'Has several modes, and more power than toughness.'),
      example('is:vanilla', 'Creatures without any ability or keyword.'),
    ],
  },
  'Versions, Sets, and Promos': {
    beta: true,
    icon: 'list-outline',
    description: [
      "Give a set's code, like `zen` for Zendikar, after `s:`, `set:`, `e:`, `edition:` or `code:`.",
      'Give a collector number after `cn:`, `number:` or `collector_number:`, or a range of ' +
        'them with `>`, `<`, `>=` and `<=`.',
      "Give a set's name after `sn:` or `set_name:`.",
      'Give a kind of product after `in:`. That is `booster`, `promo`, or one of the promo ' +
        `types ${PROMO_TYPES}.`,
    ].join('\n'),
    items: [
      example('e:zen', 'Everything in Zendikar.'),
      example('e:zen in:booster', 'What Zendikar had in its booster boxes.'),
      example('in:prerelease is:fullart', 'Prerelease cards with full art, from every set.'),
      example('cn>200 is:borderless', 'Borderless, and numbered above 200.'),
    ],
  },
};
