/*
 * Picks the rulings of a card by testing its rules text against a table of patterns. The words may
 * stand anywhere, so a card that merely makes flying tokens gets the reminder on flying too,
 * unlike the keywords, which depend on their place in a line. The patterns carry no global flag,
 * so a test leaves no position behind for the next card.
 */
import type { BulkCard } from '../catalogue/bulk-card';
import type { CardDesign } from './read-card-lines';

/** Reminders of our own, each for the cards whose text holds the words. The dates are made up. */
const RULINGS: [words: RegExp, date: string, text: string][] = [
  [/flying/i, '2019-07-12', 'A creature with reach can block one with flying.'],
  [/first strike/i, '2020-01-24', 'A blocker that dies to first strike deals no combat damage.'],
  [/trample/i, '2020-09-25', 'With trample, each blocker must be assigned lethal damage first.'],
  [
    /\btarget/i,
    '2021-04-23',
    'If every target has become illegal, the effect does nothing at all.',
  ],
  [
    /\btoken/i,
    '2022-02-18',
    'A token that leaves the battlefield ceases to exist soon afterwards.',
  ],
  [/transform/i, '2022-11-18', 'Counters and Auras stay on a permanent when it transforms.'],
  [/\{X\}|\bX\b/, '2023-06-23', 'Anywhere but on the stack, {X} in a mana cost counts as 0.'],
];

export function rulingsOfDesign({ faces }: CardDesign): BulkCard['rulings'] {
  // All faces are searched together; a face without text adds only an empty line.
  const rulesText = faces.map((face) => face.oracle_text).join('\n');
  // Each ruling appears once at most, in table order. Fireball gets two, for "targets" and for the
  // X in its text; the mana cost itself is not searched.
  return RULINGS.filter(([words]) => words.test(rulesText)).map(([, date, text]) => ({
    date,
    text,
  }));
}
