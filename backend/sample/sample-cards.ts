/*
 * Builds the whole sample catalogue: card texts become designs, each design is printed in one or
 * more sets, and the finished cards are then linked to their tokens, emblems and meld partners.
 * Chance is drawn from generators seeded by the card name or the printing's identifier, so the
 * same texts give the same cards on each run, apart from dates counted from today. Sets are
 * compared as objects, so everything must work with the result of a single sampleSets call.
 * Linking comes last because it needs the identifiers of all cards.
 */
import { createHash } from 'node:crypto';
import type { BulkCard, BulkCardPart } from '../catalogue/bulk-card';
import { SeededRandom } from '../random/seeded-random';
import { BLACK } from './cards/black';
import { BLUE } from './cards/blue';
import { COLORLESS } from './cards/colorless';
import { GOLD } from './cards/gold';
import { GREEN } from './cards/green';
import { IMPORT_EXAMPLES } from './cards/import-examples';
import { LANDS } from './cards/lands';
import { LAYOUTS, TOKEN_LAYOUTS } from './cards/layouts';
import { MECHANICS } from './cards/mechanics';
import { RED } from './cards/red';
import { WHITE } from './cards/white';
import { type CardDesign, readCardLines } from './read-card-lines';
import { RESERVED, rulesOfDesign } from './rules-of-design';
import { dayFromNow, type SampleSet, sampleSets } from './sample-sets';

/**
 * Taken from the function itself, so that named sets such as oldest or promos are checked by the
 * compiler.
 */
type Sets = ReturnType<typeof sampleSets>;

const ARTISTS = [
  'Ines Varga',
  'Tomas Okafor',
  'Mirel Sand',
  'Yuna Castell',
  'Piet Halloran',
  'Noor Lindqvist',
];

/** A version 4 identifier in form, but always the same for the same words. */
function idOf(words: string): string {
  const hex = createHash('sha1').update(words).digest('hex');
  // Uses 32 of the 40 hex digits: two are skipped to make room for the fixed 4 and 8 that mark
  // version and variant, and the tail is dropped. In the identifier pinned by the spec they open
  // the groups 458b and 8287.
  return hex.replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12}).*/, '$1-$2-4$3-8$4-$5');
}

/** The sets in which a card is printed, the first printing first. */
function setsOf({ name, layout, faces, price, rarity }: CardDesign, sets: Sets): SampleSet[] {
  // The fixed cases run from here down to the random choice, and the first that applies wins.
  // Tokens get a single printing, so a card that makes one is linked to it once.
  if (layout in TOKEN_LAYOUTS) return [sets.tokens];
  if (/host|augment|planar|scheme|vanguard|art_series/.test(layout)) return [sets.oddities];
  if (faces[0].type_line?.endsWith('Attraction')) return [sets.oddities];
  if (layout === 'meld') return [sets.latest];
  // One printing only, which also keeps these cards out of every format that later sets would
  // open.
  if (RESERVED.includes(name)) return [sets.oldest];
  if (faces[0].type_line?.startsWith('Basic Land —')) return [...sets.regular, sets.upcoming];
  // Fixed by hand so that the card has several printings, with the oldest in front.
  if (name === 'Lightning Bolt') return [sets.oldest, sets.masters, sets.latest, sets.promos];

  // Seeded by name, so a card keeps its sets between runs. Changing the regular sets or the
  // chances can move cards to other sets, and with them the identifiers that stored decks hold.
  const random = new SeededRandom(name);
  const first = random.pick(sets.regular);
  // Each set is drawn for separately. A mythic at 4.2 dollars has an even chance of a masters
  // printing and 0.3 of a promo, provided its first printing is older than those sets.
  const chances: [SampleSet, number][] = [
    ...sets.regular.map((set): [SampleSet, number] => [set, 0.07]),
    [sets.digital, 0.06],
    [sets.masters, price > 3 ? 0.5 : 0.05],
    [sets.commander, 0.12],
    [sets.promos, rarity === 'mythic' ? 0.3 : 0],
    [sets.upcoming, 0.08],
  ];
  // The draw stands before the date test so that each entry uses one draw whatever the dates are;
  // swapped, the dates would shift the draws of later entries. The strict comparison also drops
  // the first set itself. Dates in year-month-day form compare correctly as text.
  const reprints = chances.filter(
    ([set, chance]) => random.chance(chance) && set.released > first.released,
  );
  // The first printing has to lead, since print marks all others as reprints. Those follow in the
  // order of the chances, not by date.
  return [first, ...reprints.map(([set]) => set)];
}

function finishesIn(set: SampleSet, sets: Sets): string[] {
  if (set === sets.promos) return ['foil'];
  if (set === sets.masters) return ['nonfoil', 'foil', 'etched'];
  return [sets.oldest, sets.commander, sets.digital].includes(set)
    ? ['nonfoil']
    : ['nonfoil', 'foil'];
}

function pricesOf(dollars: number, finishes: string[], random: SeededRandom): BulkCard['prices'] {
  // Two cents is the floor, so that a cheap card does not come out as 0.00.
  const text = (amount: number) => Math.max(0.02, amount).toFixed(2);
  // A finish the printing lacks gets null rather than a price.
  const asFinish = (finish: string, amount: number) =>
    finishes.includes(finish) ? text(amount) : null;
  // Always dearer than the plain card: 1 dollar gives a foil price between 1.45 and 2.75. Etched
  // and euro foil prices build on this same figure.
  const foil = dollars * random.between(1.3, 2.6) + 0.15;
  const euro = random.between(0.75, 1);
  return {
    usd: asFinish('nonfoil', dollars),
    usd_foil: asFinish('foil', foil),
    usd_etched: asFinish('etched', foil * 1.2),
    eur: asFinish('nonfoil', dollars * euro),
    eur_foil: asFinish('foil', foil * euro),
    tix: text(Math.min(60, dollars * random.between(0.05, 0.5))),
  };
}

/** The sample's printings are nowhere for sale, so its links look for the card by name. */
function purchaseLinksOf({ faces: [{ name }] }: CardDesign): Record<string, string> {
  // Searches by the name of the front face alone, encoded because names may hold spaces, commas
  // and apostrophes.
  const term = encodeURIComponent(name);
  return {
    tcgplayer: `https://www.tcgplayer.com/search/magic/product?q=${term}`,
    cardmarket: `https://www.cardmarket.com/en/Magic/Products/Search?searchString=${term}`,
  };
}

function print(design: CardDesign, sets: Sets, nextNumber: (set: SampleSet) => number): BulkCard[] {
  const printedIn = setsOf(design, sets);
  // Worked out once from all the sets of the card, so its printings agree on legalities.
  const rules = rulesOfDesign(design, printedIn);
  return printedIn.map((set, index) => {
    const id = idOf(`${set.code} ${design.name}`);
    // A fresh generator for each printing, so its price and artist do not depend on which cards
    // were printed before it.
    const random = new SeededRandom(id);
    const finishes = finishesIn(set, sets);
    const forSale = set !== sets.upcoming && set !== sets.digital;
    // The design's price varies by printing from 0.8 to 1.3 times, and doubles in the oldest set:
    // a card at 10 dollars costs 16 to 26 there.
    const dollars = design.price * random.between(0.8, 1.3) * (set === sets.oldest ? 2 : 1);
    // Commons become special only as promos, and they take no draw here.
    const isSpecial = set === sets.promos || (design.rarity !== 'common' && random.chance(0.3));
    // Six hex digits give a number below 16,777,216; ff85a3 gives 16745891. The same number serves
    // for both online games.
    const serial = parseInt(id.slice(0, 6), 16);
    // Fields are evaluated from top to bottom and share one generator, so the preview date and
    // artist are drawn before the prices; reordering them would change the values. The oracle
    // identifier leaves out the set, so printings share it, but includes the layout, which keeps a
    // token apart from a card of the same name.
    return {
      ...rules,
      id,
      oracle_id: idOf(`${design.layout} ${design.name}`),
      name: design.name,
      layout: design.layout,
      lang: 'en',
      set: set.code,
      set_name: set.name,
      set_type: set.type,
      parent_set_code: set.parent,
      released_at: set.released,
      preview:
        set === sets.upcoming ? { previewed_at: dayFromNow(-random.whole(0, 4)) } : undefined,
      collector_number: nextNumber(set) + (design.name === 'Chittering Host' ? 'b' : ''),
      rarity: design.rarity,
      artist: random.pick(ARTISTS),
      border_color: set === sets.oddities ? 'silver' : isSpecial ? 'borderless' : 'black',
      frame: '2015',
      games: set.games,
      finishes,
      booster: ['core', 'expansion', 'masters', 'funny'].includes(set.type),
      digital: set === sets.digital,
      promo: set === sets.promos,
      reprint: index > 0,
      prices: forSale ? pricesOf(dollars, finishes, random) : {},
      purchase_uris: forSale ? purchaseLinksOf(design) : {},
      arena_id: set.games.includes('arena') ? serial : undefined,
      mtgo_id: set.games.includes('mtgo') ? serial : undefined,
    };
  });
}

function partOf({ id, name, type_line = '' }: BulkCard, component: string): BulkCardPart {
  return { id, component, name, type_line };
}

/** Names the tokens and emblems that each card makes, and the cards that meld. */
function linkParts(cards: BulkCard[]): void {
  const tokens = cards.filter(({ layout }) => layout === 'token');
  const emblems = cards.filter(({ layout }) => layout === 'emblem');
  const melding = cards.filter(({ layout }) => layout === 'meld');
  for (const card of cards) {
    // Cards of several faces hold their text in the faces, others on the card itself.
    const text = (card.card_faces ?? [card]).map((face) => face.oracle_text).join('\n');
    // The token search is by substring, so "Goblin tokens" matches as well. An emblem is found by
    // the card's full name followed by "Emblem". Meld cards list the whole group, themselves
    // included, and the one without a mana cost is the result.
    const parts = [
      ...tokens
        .filter(({ name }) => text.includes(`${name} token`))
        .map((token) => partOf(token, 'token')),
      ...emblems
        .filter(({ name }) => name === `${card.name} Emblem`)
        .map((emblem) => partOf(emblem, 'combo_piece')),
      ...(card.layout === 'meld' ? melding : []).map((part) =>
        partOf(part, part.mana_cost ? 'meld_part' : 'meld_result'),
      ),
    ];
    // Cards without related parts do not get the field at all.
    if (parts.length) card.all_parts = parts;
  }
}

/** The catalogue that serves when no card file is given. Sets, artists and prices are made up. */
export function sampleCards(): BulkCard[] {
  const sets = sampleSets();
  // The locale is fixed so that the order, and with it the collector numbers, is the same on every
  // machine.
  const byName = (a: CardDesign, b: CardDesign) => a.name.localeCompare(b.name, 'en');
  const ordinary = (lines: string) => readCardLines(lines).sort(byName);
  // This order decides the collector numbers. A new card shifts the numbers of those after it in
  // the same sets, but not their identifiers. The layout groups keep the order in which they are
  // written.
  const designs = [
    ...[WHITE, BLUE, BLACK, RED, GREEN, GOLD].flatMap(ordinary),
    ...Object.entries({ ...LAYOUTS, ...TOKEN_LAYOUTS }).flatMap(([layout, lines]) =>
      readCardLines(lines, layout),
    ),
    ...[COLORLESS, LANDS, IMPORT_EXAMPLES, MECHANICS].flatMap(ordinary),
  ];

  // Keyed by the set object, so each set counts its own cards from 1.
  const counts = new Map<SampleSet, number>();
  const nextNumber = (set: SampleSet) => {
    const number = (counts.get(set) ?? 0) + 1;
    counts.set(set, number);
    return number;
  };
  const cards = designs.flatMap((design) => print(design, sets, nextNumber));
  // Adds to the cards in place, and can run only when all of them have been printed.
  linkParts(cards);
  return cards;
}
