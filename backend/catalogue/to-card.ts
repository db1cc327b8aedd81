/*
 * Turns a checked bulk record into the form the catalogue stores, without keeping any state. The
 * faces are converted first, because the copy limit, the tags and a missing mana value are derived
 * from them. Other gaps, such as the oracle id, colors or mana cost, are filled from the raw front
 * face, and after that with empty values. A record with no oracle id in either place gives
 * `undefined`, which the loader counts as skipped.
 */
import type { CardAnnotation, CardFace, CardPart, Finish } from '#cards/core/pure';
import { toPrices } from '../prices/to-prices';
import { bracketTagsOf } from './bracket-tags';
import type { BulkCard, BulkCardPart } from './bulk-card';
import type { FullCard } from './full-card';
import { toFaces } from './to-faces';

/**
 * Each word stands at the index of its own value, so "seven" is found at 7. Keep the order.
 */
const NUMBER_WORDS = 'zero one two three four five six seven eight nine ten'.split(' ');
/**
 * Must equal what `indexOf` returns for a missing word, as `maxQuantityOf` relies on that.
 */
const ANY_NUMBER = -1;

const CONTENT_WARNING: CardAnnotation = {
  type: 'censor',
  text: 'The picture or the name of this card may offend.',
  links: [],
};

/** Basic lands and a few other cards set the limit of their copies themselves. */
function maxQuantityOf([face]: CardFace[]): number | undefined {
  // Looks at the front face alone, and at its parsed supertypes rather than the type line.
  if (face?.supertypes?.includes('Basic')) return ANY_NUMBER;
  const rule = /deck can have (?:any number of|(?:up to|only) (\w+)) cards? named/.exec(
    face?.oracle_text ?? '',
  );
  // "any number of" captures no word, so the search for an empty text gives -1, which is
  // `ANY_NUMBER`. "up to seven" gives 7. Without such a rule the limit stays `undefined`.
  return rule ? NUMBER_WORDS.indexOf(rule[1] ?? '') : undefined;
}

function finishesOf({ finishes, nonfoil, foil }: BulkCard): Finish[] {
  // Records without `finishes` are read by their two flags; if neither is set, the card counts as
  // nonfoil. `toCard` then derives both flags from this list, so they agree with it.
  if (finishes) return finishes as Finish[];
  return foil ? (nonfoil ? ['nonfoil', 'foil'] : ['foil']) : ['nonfoil'];
}

function toPart({ id, name, component, type_line }: BulkCardPart): CardPart {
  return { id, name, type_line, component: /^Emblem/.test(type_line) ? 'emblem' : component };
}

/** A meld card keeps its own entry, which tells whether it is a part or the result. */
function partsOf(card: BulkCard): CardPart[] {
  return (card.all_parts ?? [])
    .filter(({ id, component }) => id !== card.id || /^meld/.test(component))
    .map(toPart);
}

/** Our record of a printing, or nothing for one that belongs to no card. */
export function toCard(bulk: BulkCard): FullCard | undefined {
  const front = bulk.card_faces?.[0];
  // Reversible cards may carry the oracle id on their sides only.
  const oracle_id = bulk.oracle_id ?? front?.oracle_id;
  if (!oracle_id) return undefined;
  const card_faces = toFaces(bulk);
  const finishes = finishesOf(bulk);
  // The two sides of a reversible card are one card, which lists know by its plain name.
  const isDoubled =
    bulk.layout === 'reversible_card' && bulk.name === `${front?.name} // ${front?.name}`;
  // "A // A" becomes "A", while "Front // Back" stays whole, since its two sides differ.
  const name = (isDoubled && front?.name) || bulk.name;
  // What `FullCard` requires gets a value even if the record lacks it. Optional fields such as
  // `released_at` may stay `undefined`, and these vanish when the card is stored as JSON. The set
  // code is put in lower case, so that keys built from it match across files.
  return {
    id: bulk.id,
    oracle_id,
    name,
    flavor_name: bulk.flavor_name ?? front?.flavor_name,
    quivane_id: bulk.id,
    quivane_name: name,
    lang: bulk.lang ?? 'en',
    layout: bulk.layout ?? 'normal',

    set_code: bulk.set.toLowerCase(),
    set_name: bulk.set_name ?? bulk.set.toUpperCase(),
    collector_number: bulk.collector_number,
    released_at: bulk.released_at,
    preview: bulk.preview?.previewed_at ? { previewed_at: bulk.preview.previewed_at } : undefined,
    rarity: bulk.rarity ?? 'common',
    border_color: bulk.border_color,
    frame: bulk.frame,
    frame_effects: bulk.frame_effects ?? [],
    promo: !!bulk.promo,
    promo_types: bulk.promo_types ?? [],
    reprint: !!bulk.reprint,
    variation: !!bulk.variation,
    booster: !!bulk.booster,
    oversized: !!bulk.oversized,
    digital: !!bulk.digital,
    reserved: !!bulk.reserved,
    full_art: !!bulk.full_art,
    textless: !!bulk.textless,
    story_spotlight: !!bulk.story_spotlight,
    games: bulk.games ?? [],
    finishes,
    foil: finishes.includes('foil'),
    nonfoil: finishes.includes('nonfoil'),

    cmc: bulk.cmc ?? card_faces[0]?.cmc ?? 0,
    mana_cost: bulk.mana_cost ?? front?.mana_cost ?? '',
    colors: bulk.colors ?? front?.colors ?? [],
    color_identity: bulk.color_identity ?? [],
    keywords: bulk.keywords ?? [],
    legalities: (bulk.legalities ?? {}) as FullCard['legalities'],
    max_quantity: maxQuantityOf(card_faces),
    card_faces,
    all_parts: partsOf(bulk),
    rulings: bulk.rulings ?? [],
    annotations: bulk.content_warning ? [CONTENT_WARNING] : [],
    tags: bracketTagsOf(bulk, card_faces),

    prices: toPrices(bulk),
    purchase_uris: bulk.purchase_uris ?? {},
    tcgplayer_id: bulk.tcgplayer_id,
    tcgplayer_etched_id: bulk.tcgplayer_etched_id,
    arena_id: bulk.arena_id,
    mtgo_id: bulk.mtgo_id,
    mtgo_foil_id: bulk.mtgo_foil_id,
    multiverse_ids: bulk.multiverse_ids ?? [],
  };
}
