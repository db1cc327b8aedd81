/*
 * Makes up card records from a running number and writes them to a file as one JSON array. Fields
 * come from arithmetic on that number or from generators seeded with it. The writer asks the
 * function it is given for one card at a time, so the whole array is never held in memory.
 */
import { closeSync, openSync, writeSync } from 'node:fs';
import { buildBulkCard, type BulkCard } from '#backend/testing';
import { SeededRandom } from '../backend/random/seeded-random';

const NAMES = 30_000;

/**
 * A name reads the game number as three base-40 digits, lowest first, so this needs 40 words:
 * 1,641 gives 1, 1, 1, or "angel angel angel".
 */
const WORDS =
  `ancient angel blade bolt cinder dragon dream ember fang forge frost ghost goblin grove
  herald hollow iron knight lantern lightning marsh mirror moon oath oracle raven relic river rune
  sage serpent shadow spire storm thorn tide titan warden wild wisp`.split(/\s+/);
const TYPES = [
  'Creature — Elf',
  'Creature — Goblin',
  'Legendary Creature — Angel',
  'Instant',
  'Sorcery',
  'Artifact',
  'Land',
];
const FORMATS =
  'standard future historic pioneer modern legacy pauper vintage commander brawl'.split(' ');
const SIZES = ['small', 'normal', 'large', 'png', 'art_crop', 'border_crop'];

export function printing(number: number): BulkCard {
  const game = number % NAMES;
  // Seeded by the game, so printings 5 and 30,005 share colour, cost, type and rules text. An
  // extra draw would change the ones after it.
  const random = new SeededRandom(`card ${game}`);
  const price = new SeededRandom(`printing ${number}`).between(0, 1);
  const colors = [random.pick([...'WUBRG'])];
  const generic = random.whole(0, 5);
  // The sixth power keeps most prices low: a draw of 0.5 gives 0.05 + 0.015625 * 80 = 1.30.
  const usd = (0.05 + price ** 6 * 80).toFixed(2);
  return buildBulkCard({
    name: [1, 40, 1600].map((place) => WORDS[Math.floor(game / place) % 40]).join(' '),
    set: `s${Math.floor(number / 250)}`,
    collector_number: String((number % 250) + 1),
    released_at: `${1995 + (number % 30)}-06-01`,
    type_line: random.pick(TYPES),
    mana_cost: `{${generic}}{${colors[0]}}`,
    cmc: generic + 1,
    colors,
    color_identity: colors,
    oracle_text: Array.from({ length: 40 }, () => random.pick(WORDS)).join(' '),
    flavor_text: `Printing ${number}: ${WORDS.slice(0, 12).join(' ')}`,
    artist: `Artist ${number % 2000}`,
    tcgplayer_id: number,
    multiverse_ids: [number],
    legalities: Object.fromEntries(
      FORMATS.map((format, at) => [format, game % 11 > at ? 'not_legal' : 'legal']),
    ),
    prices: { usd, usd_foil: String(Number(usd) * 2), eur: usd, tix: '0.03' },
    image_uris: Object.fromEntries(
      SIZES.map((size) => [
        size,
        `https://pictures.example/${size}/front/${number}.jpg?${'0'.repeat(50)}`,
      ]),
    ),
    purchase_uris: { tcgplayer: `https://shop.example/${number}?${'x'.repeat(400)}` },
  });
}

export function writeBulkFile(file: string, size: number, card: typeof printing): void {
  const descriptor = openSync(file, 'w');
  for (let number = 0; number < size; number++) {
    // The opening bracket comes with card 0, so `size` has to be at least 1.
    writeSync(descriptor, `${number ? ',' : '['}\n${JSON.stringify(card(number))}`);
  }
  writeSync(descriptor, '\n]');
  closeSync(descriptor);
}
