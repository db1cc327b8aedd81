/*
 * Draws the sample cards and three awkward records, and checks that the art differs between cards,
 * that a repeated drawing is identical, and that neither failed calculations nor markup from a
 * record reach the SVG.
 */
import { XMLValidator } from 'fast-xml-parser';
import { sampleCards } from '../sample';
import { drawCard, type DrawnCard } from './draw-card';

const front = { face: 0, artCrop: false };

describe('drawCard', () => {
  it('draws every sample card as a sound image of its own, the same each time', () => {
    // A card without a list of faces becomes its own single face, since costs, types and rules are
    // read from faces.
    const cards = sampleCards().map((card) => ({ ...card, card_faces: card.card_faces ?? [card] }));
    const arts = cards.map((card) => drawCard(card, { ...front, artCrop: true }));
    expect(new Set(arts).size).toBe(cards.length);
    for (const card of cards) {
      // The last face, so that the backs of two-faced cards are drawn too.
      const svg = drawCard(card, { ...front, face: card.card_faces.length - 1 });
      expect(/NaN|undefined|Infinity/.test(svg), card.name).toBe(false);
    }
    const [first] = cards as [(typeof cards)[number]];
    expect(drawCard(first, front)).toBe(drawCard(first, front));
  });

  it.each<DrawnCard>([
    { id: 'bare' },
    {
      id: 'markup',
      card_faces: [{ name: '"><script>x</script>', mana_cost: '{<b>}{constructor}' }],
    },
    {
      id: 'endless',
      colors: ['constructor'],
      card_faces: [{ oracle_text: '稲妻 word '.repeat(900) }],
    },
  ])('makes a harmless image of the record "$id"', (card) => {
    const svg = drawCard(card, front);
    // eslint-disable-next-line @typescript-eslint/no-deprecated -- its successor is another package
    expect(XMLValidator.validate(svg)).toBe(true);
    // Even an escaped `script` would fail here.
    expect(svg).not.toMatch(/script|NaN|undefined/);
  });
});
