/*
 * Times the search for card names, as it runs while someone types, against a plain substring scan
 * of the same generated names. `type` cuts a text into the terms that its keystrokes would produce
 * and sends them through both searches. The rows cover a text with and without a limit, and one
 * that matches nothing.
 */
import { matchNames } from '#cards/core/pure';
import { type Benchmark, measure, within } from './harness';

const NAMES = 30_000;

const WORDS = `Ancient Angel Ashen Blade Blazing Bolt Brood Cinder Court Crypt Dawn Dragon Drake
Elder Ember Fang Forge Gale Giant Goblin Grove Harbor Herald Hollow Iron Knight Lantern Lightning
Marsh Mind Moon Oracle Pact Raven Rite Ruin Sage Scout Serpent Shade Spire Storm Thorn Tide Tower
Vault Veil Warden Wisp Wolf`.split(/\s/);

const population = Array.from({ length: NAMES }, (_, position) => {
  // Reads `position * 7919` as a number in base 50, the count of the words, and takes the digit at
  // `place`. Position 1 gives the digits 19, 8 and 3, hence `Goblin Court of the Blade`. As 7919
  // shares no factor with 50, no two of the 30,000 names are equal.
  const word = (place: number) =>
    WORDS[Math.floor((position * 7919) / WORDS.length ** place) % WORDS.length];
  const name = `${word(0)} ${word(1)} of the ${word(2)}`;
  return { id: `printing-${position}`, oracle_id: `card-${position}`, name };
});

/** Each row is the mean over the keystrokes that spell the text. */
async function type(text: string, limit?: number) {
  // For `zzyzx` these are `z`, `zz`, `zzy`, `zzyz` and `zzyzx`.
  const terms = [...text].map((_, end) => text.slice(0, end + 1));
  const perKeystroke = async (search: (term: string) => unknown) =>
    (await measure(() => terms.forEach(search))) / terms.length;
  return within(2, {
    work: `quick search: 30,000 names, a keystroke of "${text}", limit ${limit ?? 'none'}`,
    ours: await perKeystroke((term) => matchNames(term, { population, limit, sort: 'position' })),
    reference: await perKeystroke((term) =>
      population.filter(({ name }) => name.toLowerCase().includes(term)),
    ),
    against: 'a lower-case includes scan',
  });
}

const benchmark: Benchmark = async () => [
  await type('lightning bolt', 25),
  // Nothing matches, so no limit shortens the walk.
  await type('zzyzx', 25),
  await type('lightning bolt'),
];

export default benchmark;
