/*
 * Checks the layout of the deck graphic and its figures on small decks built in memory. Most cases
 * pass entries to `graphicPiles` and read back pile sizes, order and numbers of images; the last
 * one reads `graphicStats`. An entry is a one-mana instant unless a case says otherwise.
 */
import { buildCard } from '#cards/core/testing';
import { buildDeck, buildPopulatedEntry } from '#decks/core/testing';
import { graphicPiles } from './graphic-piles';
import { graphicStats } from './graphic-stats';

const entry = (name: string, quantity: number, type_line = 'Instant', mana_cost = '{R}') =>
  buildPopulatedEntry(buildCard({ name, type_line, mana_cost }), quantity);

describe('the deck graphic', () => {
  it.each([
    [2, '2'],
    [7, '43'],
    [23, '44555'],
    [41, '4444444445'],
    [24, '444444'],
  ])('lays %i copies into piles of %s', (copies, sizes) => {
    // Of 23 copies, the 3 beyond a full row of 20 become fifth copies on the last three of five
    // piles. With 24, the 4 left over fill a pile of their own.
    const { main } = graphicPiles(buildDeck({ main: [entry('Shock', copies)] }));
    expect(main.map(({ length }) => length).join('')).toBe(sizes);
  });

  it('draws each copy once, in the order of the types, and the commander apart', () => {
    const boss = entry('Boss', 1, 'Legendary Creature');
    const main = [
      entry('Arbor', 1, 'Land Creature'),
      entry('Shock', 2),
      boss,
      entry('Golem', 1, 'Artifact Creature'),
    ];
    const piles = graphicPiles(
      buildDeck({ format: 'commander', main, command: [boss], sb: [entry('Side', 1)] }),
    );
    const names = piles.main.flat().map(({ name }) => name);
    expect([...names].sort()).toEqual(['Arbor', 'Golem', 'Shock', 'Shock']);
    expect(names.indexOf('Golem')).toBeLessThan(names.indexOf('Shock'));
    expect([piles.commanders, piles.sideboard]).toEqual([[boss], []]);
  });

  it('draws at most 1,000 copies', () => {
    const piles = graphicPiles(
      buildDeck({ main: [entry('Rats', 1_000_000)], sb: [entry('Side', 5)] }),
    );
    // Main uses up the whole limit, so the sideboard gets no image: 1,000,005 copies less 1,000
    // drawn leaves 999,005.
    expect([piles.main.flat().length, piles.sideboard.length, piles.omitted]).toEqual([
      1000, 0, 999_005,
    ]);
  });

  it('draws high mana values as 6+, and leaves lands out of their average', () => {
    const { manaValues, average } = graphicStats([
      entry('Big', 1, 'Sorcery', '{9}'),
      entry('Small', 1),
      entry('Plot', 8, 'Land', ''),
    ]);
    // The two spells average (9 + 1) / 2 = 5, while the eight lands still count in the bar for 0.
    expect([manaValues.map(({ name }) => name).join(' '), average]).toEqual(['0 1 2 3 4 5 6+', 5]);
    expect(graphicStats([])).toMatchObject({ average: 0, colors: ['C'], types: [] });
  });
});
