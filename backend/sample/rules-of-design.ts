/*
 * Derives from a design what does not depend on the single printing: mana value, colour identity,
 * keywords, rulings and legalities, and how the faces are laid out. The sets passed in are those
 * the card is printed in, since they open formats to it. Cards of one face come out flat; others
 * carry card_faces, and the layout decides whether cost and colours also stand at the top level.
 * The name lists are compared with the full name of the design, joined faces included.
 */
import type { BulkCard } from '../catalogue/bulk-card';
import { type CardDesign, colorsIn, manaValueOf } from './read-card-lines';
import { rulingsOfDesign } from './rulings-of-design';
import type { SampleSet } from './sample-sets';

/**
 * Matches are reported in the order of this list, so keep it alphabetical; the spec expects the
 * keywords of Baneslayer Angel in exactly that order.
 */
const KEYWORDS = (
  'Annihilator,Augment,Bushido,Cascade,Companion,Crew,Cumulative upkeep,Dash,Deathtouch,Defender,' +
  'Delve,Double strike,Enchant,Equip,Evoke,Exalted,First strike,Flash,Flashback,Flying,Fuse,Haste,' +
  'Indestructible,Infect,Kicker,Landfall,Level up,Lifelink,Menace,Overload,Partner,Persist,' +
  'Protection,Prowess,Reach,Rebound,Scry,Surveil,Suspend,Trample,Vigilance'
).split(',');

/**
 * Open to each design whatever its sets, unless the layout keeps it out of decks.
 */
const ETERNAL = ['legacy', 'vintage', 'commander', 'duel', 'oathbreaker'];
const FOR_COMMONS = ['pauper', 'paupercommander'];
const BY_SET = [
  'standard',
  'future',
  'standardbrawl',
  'alchemy',
  'brawl',
  'historic',
  'timeless',
  'gladiator',
  'explorer',
  'pioneer',
  'modern',
  'premodern',
  'oldschool',
  'penny',
];
/**
 * Tested against the layout without anchors, so "token" also covers double_faced_token.
 */
const NEVER_IN_A_DECK = /token|emblem|planar|scheme|vanguard|art_series|host|augment/;

/** Too old for reprints: banned everywhere, or restricted where the oldest cards are at home. */
export const RESERVED = ['Black Lotus', 'Ancestral Recall'];
/**
 * Serves two purposes in statusIn: these names are restricted in vintage and oldschool, and banned
 * in the other open formats except commander, which has its own list.
 */
const RESTRICTED = [...RESERVED, 'Balance', 'Demonic Tutor', 'Sol Ring', 'Wheel of Fortune'];
const BANNED_FOR_COMMANDERS = [
  ...RESERVED,
  'Balance',
  'Griselbrand',
  'Emrakul, the Aeons Torn',
  'Primeval Titan',
];

const GAME_CHANGERS = [
  'Consecrated Sphinx',
  'Cyclonic Rift',
  'Demonic Tutor',
  'Enlightened Tutor',
  'Force of Will',
  'Mystical Tutor',
  'Orcish Bowmasters',
  'Rhystic Study',
  'Smothering Tithe',
  "Teferi's Protection",
  "Thassa's Oracle",
  'Vampiric Tutor',
  'Worldly Tutor',
];

/**
 * On these layouts each side keeps its own cost and colours, so the card as a whole is given
 * neither.
 */
const TWO_SIDED = /transform|battle|modal_dfc|double_faced_token|reversible_card|art_series/;

function keywordsOf(text: string): string[] {
  // A keyword counts at the start of a line or after one or two items ending in commas, so
  // "Flying, first strike, lifelink" yields all three, while "Your Goblins have haste" yields
  // none. The closing word boundary keeps Flash from matching Flashback.
  return KEYWORDS.filter((word) =>
    new RegExp(`(^|^[\\w ]+, |^[\\w ]+, [\\w ]+, )${word}\\b`, 'im').test(text),
  );
}

function legalitiesOf(design: CardDesign, sets: SampleSet[]): Record<string, string> {
  // A card is legal wherever any one of its printings is: a reprint in a recent set opens the
  // newer formats to an old card as well.
  const open = new Set([...ETERNAL, ...sets.flatMap(({ formats }) => formats)]);
  if (design.rarity === 'common') FOR_COMMONS.forEach((format) => open.add(format));
  if (design.price < 0.2) open.add('penny');

  const statusIn = (format: string) => {
    // This test must come first, so that a ban or restriction shows only where the card could be
    // played at all. Black Lotus, printed in the oldest set alone, is not_legal in modern rather
    // than banned.
    if (!open.has(format) || NEVER_IN_A_DECK.test(design.layout)) return 'not_legal';
    if (format === 'commander')
      return BANNED_FOR_COMMANDERS.includes(design.name) ? 'banned' : 'legal';
    // Reached by the formats other than commander. Sol Ring thus ends up legal in commander,
    // restricted in vintage and banned in legacy.
    if (!RESTRICTED.includes(design.name)) return 'legal';
    return format === 'vintage' || format === 'oldschool' ? 'restricted' : 'banned';
  };
  // Names each format, the closed ones too, so a reader finds "not_legal" instead of a gap.
  return Object.fromEntries(
    [...BY_SET, ...ETERNAL, ...FOR_COMMONS].map((format) => [format, statusIn(format)]),
  );
}

/** What all printings of a card share, laid out as the bulk format does it for each layout. */
export function rulesOfDesign(design: CardDesign, sets: SampleSet[]): Partial<BulkCard> {
  const { faces, layout } = design;
  const [front] = faces;
  // Empty or absent fields become an empty array and vanish in flatMap, so a back without a cost
  // leaves no dangling separator.
  const joined = (field: 'mana_cost' | 'type_line' | 'oracle_text', by: string) =>
    faces.flatMap((face) => face[field] || []).join(by);
  // Both halves of a split card count towards its mana value: {1}{R} and {1}{U} make 4. They are
  // joined by nothing because " // " would itself be counted as a symbol worth 1. Other layouts
  // use the cost of the front.
  const cost = (layout === 'split' ? joined('mana_cost', '') : front.mana_cost) ?? '';
  const text = joined('oracle_text', '\n');
  // Puts the letters back in braces so that colorsIn can read them along with the symbols in the
  // text. Lingering Souls is {W} by cost and has {B} in its flashback, which gives B and W.
  const ownColors = faces
    .flatMap((face) => face.colors ?? [])
    .map((color) => `{${color}}`)
    .join('');
  const common = {
    cmc: manaValueOf(cost),
    color_identity: colorsIn(ownColors + text),
    keywords: keywordsOf(text),
    rulings: rulingsOfDesign(design),
    legalities: legalitiesOf(design, sets),
    game_changer: GAME_CHANGERS.includes(design.name),
    reserved: RESERVED.includes(design.name),
  };
  if (faces.length === 1) return { ...front, ...common };

  const several = { ...common, type_line: joined('type_line', ' // ') };
  // Faces that share one side, as on a split card, also get a joined cost and colours at the top
  // level. For layouts other than split those colours come from the front's cost alone.
  if (!TWO_SIDED.test(layout)) {
    return {
      ...several,
      mana_cost: joined('mana_cost', ' // '),
      colors: colorsIn(cost),
      card_faces: faces,
    };
  }
  // A back that is reached by turning the card has no cost, and keeps the colours of its front.
  const turned = layout === 'transform' || layout === 'battle';
  // Land backs are left as they are, since lands take no colour from the front. The others are
  // changed in a copy, so the faces held by the design stay untouched.
  const card_faces = faces.map((face) =>
    turned && face !== front && !face.type_line?.includes('Land')
      ? { ...face, colors: front.colors, color_indicator: front.colors }
      : face,
  );
  return { ...several, card_faces };
}
