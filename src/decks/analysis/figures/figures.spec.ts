/*
 * Pins the numbers that the figure functions give for small hand-made decks. One deck of six
 * entries serves the colour counts, the mana sources and the curve, so a change to it moves the
 * expected values of two tests. The distribution and the opening odds get their own cards, chosen
 * so that each result can be worked out by hand.
 */
import { buildCard, buildFace, type CardFixture } from '#cards/core/testing';
import { distributionOf } from './distribution';
import { getColorDistData, getManaCurve, getManaSourceDistData } from './mana-counts';
import { openingOdds } from './opening-odds';

const card = (name: string, quantity: number, fields: CardFixture = {}) =>
  buildCard({ name, quantity, ...fields });

describe('the figures of a main deck', () => {
  const deck = [
    card('Verdict', 2, { mana_cost: '{W}{W}{U}' }),
    card('Elf', 3, { mana_cost: '{G}', oracle_text: '{T}: Add {G}.' }),
    card('Colossus', 1, { mana_cost: '{11}' }),
    card('Thopter', 4, { mana_cost: '{0}' }),
    card('Plains', 5, { type_line: 'Basic Land — Plains', color_identity: ['W'] }),
    card('Arid Mesa', 2, { type_line: 'Land' }),
  ];

  it('counts costs by cards or by pips, and sources with what a land can fetch', () => {
    // The six places are W, U, B, R, G and C. Verdict adds its 2 copies to both W and U, Colossus
    // its single copy to C, and Thopter nothing, as its cost is 0.
    expect(getColorDistData(deck, { mode: 'cards' })).toEqual([2, 2, 0, 0, 3, 1]);
    // Only W differs from the line above: 2 copies with two white symbols each make 4.
    expect(getColorDistData(deck, { mode: 'pips' })).toEqual([4, 2, 0, 0, 3, 1]);
    // W is 5 Plains and 2 Arid Mesa. G is the 3 Elves, which count because of their mana ability.
    expect(getManaSourceDistData(deck)).toEqual([7, 0, 0, 0, 3, 0]);
  });

  it('puts every copy into one bar and one colour', () => {
    const { labels, series } = getManaCurve(deck);
    const used = series.filter(({ counts }) => counts.some(Boolean));
    // Bars without cards are missing, and the bar for 0 comes after "7+".
    expect(labels).toEqual(['1', '3', '7+', '0', 'Lands']);
    expect(Object.fromEntries(used.map(({ color, counts }) => [color.title, counts]))).toEqual({
      White: [0, 0, 0, 0, 7],
      Green: [3, 0, 0, 0, 0],
      Colorless: [0, 0, 1, 4, 0],
      Multi: [0, 2, 0, 0, 0],
    });
  });

  it('gives a row exactly the cards that it counted, however they spell its key', () => {
    const cards = [
      card('A', 3, { cmc: 1, keywords: ['Time Travel', 'time travel '] }),
      card('B', 1, { cmc: 5, keywords: ['Time travel', 'Flying'] }),
    ];
    // Card A spells the keyword twice but counts once: 3 + 1 copies make 4, and the average is (3
    // × 1 + 1 × 5) / 4 = 2.
    expect(distributionOf(cards, 'keywords')).toEqual([
      { key: 'Flying', count: 1, average: 5, cards: [cards[1]] },
      { key: 'Time travel', count: 4, average: 2, cards },
    ]);
  });

  it('counts a type on two faces once, and averages over both', () => {
    const card_faces = ['{1}', '{4}'].map((mana_cost) =>
      buildFace({ type_line: 'Instant', mana_cost }),
    );
    // Two copies stay 2 although both faces match, and the average is (1 + 4) / 2 = 2.5.
    expect(distributionOf([card('Split', 2, { card_faces })], 'types')).toMatchObject([
      { key: 'Instant', count: 2, average: 2.5 },
    ]);
  });

  it('works out the odds of 20 lands in 60 cards, and none past the end of the deck', () => {
    const { chance, table } = openingOdds([card('Land', 20)], 60);
    // The first value is for a land among seven cards; the others are for at least four lands
    // after 8, 9 and 10 draws.
    expect([chance, ...table[3]!.chances].map((value) => value?.toFixed(2))).toEqual([
      '95.17',
      '24.60',
      '34.18',
      '44.05',
    ]);
    // Eight draws take the whole deck, hence 100; nine and ten are more than it holds, hence null.
    expect(openingOdds([card('One', 1)], 8).table).toEqual([
      { wanted: 1, orMore: false, chances: [100, null, null] },
    ]);
  });
});
