import type { CardLike } from '#cards/core/pure';
import type { DeckViolation } from './deck-violation';

export interface DeckBracketCriterion {
  key: string;
  pass: boolean;
  /** The criterion in words. */
  rule?: string;
  [field: string]: unknown;
}

/** A power level of commander decks, and how one deck measures against it. */
export interface DeckBracket {
  /** 1 to 5; 0 stands for "detect it", and for a deck that has not been assessed. */
  tier: number;
  name: string;
  description: string;
  explanation: string;
  criteria: DeckBracketCriterion[];
  /** The rules by criterion key. The next two fields are keyed likewise. */
  rules: Record<string, unknown>;
  /** The cards that count for a criterion. */
  breakdown: Record<string, CardLike[]>;
  totals: Record<string, number>;
  violations?: DeckViolation[];
}

/** A card tag that counts for a bracket criterion. */
export interface DeckBracketTag {
  name: string;
  group?: string;
  [field: string]: unknown;
}

export const DEFAULT_BRACKET: DeckBracket = bracket(0, 'Unknown', 'Unknown');

export const BRACKETS = {
  AUTO: bracket(0, 'Automatic / Detect', 'Automatically determine your decks tier.'),
  EXHIBITION: bracket(
    1,
    'Exhibition',
    'Low power. Ultra casual. Whatever I can find in my box of cards.',
  ),
  CORE: bracket(
    2,
    'Core',
    'Fun and personal. About the power level of a current preconstructed deck.',
  ),
  UPGRADED: bracket(
    3,
    'Upgraded',
    'Full of carefully selected cards. Fun combos and a few powerful cards.',
  ),
  OPTIMIZED: bracket(
    4,
    'Optimized',
    'Your strongest decks and extremely synergistic cards. Go for the throat.',
  ),
  COMPETITIVE: bracket(
    5,
    'Competitive',
    'The most ultra-competitive decks focused on beating the meta. You may lose on turn one.',
  ),
} as const;

/** The commander brackets in the order of their tiers. */
export const BRACKETS_LIST: readonly DeckBracket[] = Object.values(BRACKETS);

/** What the bracket pickers offer. */
export const BRACKET_OPTIONS = BRACKETS_LIST.map(({ name, tier }) => ({
  name,
  value: String(tier),
}));

function bracket(tier: number, name: string, description: string): DeckBracket {
  return {
    tier,
    name,
    description,
    explanation: '',
    criteria: [],
    rules: {},
    breakdown: {},
    totals: {},
  };
}
