import type { CardFace, CardTag } from '#cards/core/pure';
import type { BulkCard } from './bulk-card';

/** The kinds of card that raise a commander deck's bracket. */
export const BRACKET_TAGS = {
  gameChanger: { id: 'game-changer', name: 'Game Changer', group: 'bracket' },
  massLandDenial: { id: 'mass-land-denial', name: 'Mass Land Denial', group: 'bracket' },
  extraTurn: { id: 'extra-turn', name: 'Extra Turn', group: 'bracket' },
  tutor: { id: 'tutor', name: 'Tutor', group: 'bracket' },
} as const satisfies Record<string, CardTag>;

const MASS_LAND_DENIAL =
  /(?:destroy|exile|sacrifices?) all (?:[\w-]+,? ){0,4}lands\b|(?:^|nonbasic )lands (?:are Mountains|don't untap)/im;
const EXTRA_TURN = /(?:takes?|gives you) (?:an|two|three|X) extra turns?/i;
/** A search for lands alone makes no tutor. */
const TUTOR =
  /search your library for (?![^.]{0,40}?\b(?:land|Plains|Island|Swamp|Mountain|Forest|Gate)\b)/i;

/** Card files mark the game changers. The other kinds are told by their rules text. */
export function bracketTagsOf(bulk: BulkCard, faces: CardFace[]): CardTag[] {
  // Reminder text explains keywords such as cycling, and is not what the card is for.
  const text = faces
    .map(({ oracle_text = '' }) => oracle_text.replace(/\([^()]*\)/g, ''))
    .join('\n');
  return [
    bulk.game_changer && BRACKET_TAGS.gameChanger,
    MASS_LAND_DENIAL.test(text) && BRACKET_TAGS.massLandDenial,
    EXTRA_TURN.test(text) && BRACKET_TAGS.extraTurn,
    TUTOR.test(text) && BRACKET_TAGS.tutor,
  ].filter((tag) => !!tag);
}
