/*
 * Turns the command zone and the colours of the deck into violations. Leaders are first told apart
 * from signature spells and tested as a group. The union of their colours then limits the main
 * deck, the command zone and the companion. Findings about the group name the zone alone, while
 * those about fitness and colours name a card.
 */
import { cardIsType } from '#cards/core/pure';
import {
  canBeCommander,
  type DeckFormat,
  type DeckViolation,
  FORMATS,
  isBackground,
  SIGNATURE_SPELL_TYPES,
} from '#decks/core/pure';
import type { FullCard } from '../catalogue/full-card';
import { type PlayedCards, violationOf, withCommanders } from './played-cards';

/**
 * Checks that the commanders are legal, alone and as a pair, and that the deck keeps to their
 * colours.
 */
export function checkCommanders(deck: PlayedCards, format: DeckFormat): DeckViolation[] {
  const known = deck.command.flatMap(({ card }) => card ?? []);
  // A commander that the catalogue lacks is reported as such, and nothing can follow from it.
  if (known.length < deck.command.length) return [];
  const hasSpells = format === FORMATS.OATHBREAKER;
  // Signature spells share the zone. Left out here, they count neither towards the two commanders
  // allowed nor towards the colours.
  const leaders = known.filter((card) => !hasSpells || !cardIsType(card, SIGNATURE_SPELL_TYPES));

  const problems = [leadershipProblem(leaders)];
  // One oathbreaker with one spell makes 2 cards, as 2 * 1 asks; a second spell makes 3 and is
  // reported. An empty zone passes with 0 on both sides, since leadershipProblem already reports
  // it.
  if (hasSpells && known.length !== 2 * leaders.length) {
    problems.push('Each oathbreaker needs one signature spell.');
  }
  const unfit = deck.command.filter(({ card }) => !canBeCommander({ format: format.value }, card));
  return [
    ...problems.flatMap((message) => (message ? { zone: 'command', message } : [])),
    ...unfit.map((played) =>
      violationOf(played, `${played.name} cannot be a commander in ${format.name}.`),
    ),
    ...(leaders.length ? checkColors(deck, leaders) : []),
  ];
}

function leadershipProblem([first, second, ...more]: FullCard[]): string | undefined {
  if (!first) return 'The deck needs a commander.';
  if (more.length) return 'A deck may have two commanders at most.';
  if (!second) {
    return isBackground(first) ? 'A Background needs a commander that chooses it.' : undefined;
  }
  if (teamsUpWith(first, second) || teamsUpWith(second, first)) return undefined;
  return `${first.name} and ${second.name} cannot be commanders together.`;
}

function teamsUpWith(card: FullCard, other: FullCard): boolean {
  // These abilities need the same line on both cards. A line "partner with ..." does not match,
  // because a space follows the word, and is compared with the other card's name instead.
  const shared = (ability: string) => /^(?:partner(?:$|—)|friends forever$)/.test(ability);
  return abilitiesOf(card).some(
    (ability) =>
      (shared(ability) && abilitiesOf(other).includes(ability)) ||
      ability === `partner with ${other.name.toLowerCase()}` ||
      (ability === 'choose a background' && isBackground(other)) ||
      (ability === "doctor's companion" && cardIsType(other, 'doctor', { prop: 'subtypes' })),
  );
}

/** The lines of the front's text, without their reminders. */
function abilitiesOf({ card_faces: [front] }: FullCard): string[] {
  // The patterns in teamsUpWith rely on this lower case. A front without text has no abilities.
  const lines = front?.oracle_text?.toLowerCase().split('\n') ?? [];
  return lines.map((line) => line.replace(/\(.*/, '').trim());
}

function checkColors(deck: PlayedCards, leaders: FullCard[]): DeckViolation[] {
  // Colourless leaders leave this set empty, and then each coloured card is a violation.
  const identity = new Set(leaders.flatMap(({ color_identity }) => color_identity));
  return [...withCommanders(deck), ...deck.companion]
    .filter(({ card }) => card?.color_identity.some((color) => !identity.has(color)))
    .map((played) =>
      violationOf(played, `${played.name} is outside the commander's color identity.`),
    );
}
