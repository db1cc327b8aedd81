import type { CardFace } from '#cards/core/pure';
import type { BulkCard, BulkCardFace } from './bulk-card';

const SUPERTYPES = new Set(['Basic', 'Elite', 'Host', 'Legendary', 'Ongoing', 'Snow', 'World']);

/** Layouts whose second face has no cost, and counts the mana value of the first. */
const SHARES_MANA_VALUE = new Set(['flip', 'transform', 'battle']);

function manaValueOf(cost: string): number {
  let total = 0;
  for (const [, symbol = ''] of cost.matchAll(/\{([^}]+)\}/g)) {
    if (/^\d/.test(symbol)) total += parseInt(symbol, 10);
    else if (/^(H.|½)$/.test(symbol)) total += 0.5;
    else if (!/^[XYZ]$/.test(symbol)) total += 1;
  }
  return total;
}

function typesOf(typeLine: string): Pick<CardFace, 'supertypes' | 'types' | 'subtypes'> {
  const [before = '', after = ''] = typeLine.split('—');
  const words: string[] = before.match(/\S+/g) ?? [];
  return {
    supertypes: words.filter((word) => SUPERTYPES.has(word)),
    types: words.filter((word) => !SUPERTYPES.has(word)),
    // A plane has one subtype, however many words it takes.
    subtypes: after.trim().match(words.includes('Plane') ? /.+/g : /Time Lord|\S+/g) ?? [],
  };
}

function toFace(face: BulkCardFace, card: BulkCard, cmc: number): CardFace {
  const { name, flavor_name, flavor_text, power, toughness, loyalty, defense, color_indicator } =
    face;
  const type_line = face.type_line ?? '';
  return {
    name,
    flavor_name,
    mana_cost: face.mana_cost ?? '',
    cmc,
    type_line,
    ...typesOf(type_line),
    oracle_text: face.oracle_text ?? '',
    flavor_text,
    power,
    toughness,
    loyalty,
    defense,
    color_indicator,
    artist: face.artist ?? card.artist,
    watermark: face.watermark ?? card.watermark,
  };
}

/**
 * Converts a bulk card to its faces, at least one. Of faces on the same side, the first has the
 * image.
 */
export function toFaces(card: BulkCard): CardFace[] {
  const faces = card.card_faces?.length ? card.card_faces : [card];
  return faces.map((face, index) => {
    const costing = face.mana_cost || !SHARES_MANA_VALUE.has(card.layout) ? face : faces[0];
    const cmc = face.cmc ?? manaValueOf(costing?.mana_cost ?? '');
    const image_uris = face.image_uris ?? (index === 0 ? card.image_uris : undefined);
    return { ...toFace(face, card, cmc), image_uris };
  });
}
