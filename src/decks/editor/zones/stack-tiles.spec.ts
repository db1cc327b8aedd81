/*
 * Checks that the limit on tiles applies to each entry: 10,000 rats shrink to 100, while the 5
 * bears keep all theirs.
 */
import { buildCard } from '#cards/core/testing';
import { buildPopulatedEntry } from '#decks/core/testing';
import { stackTiles } from './stack-tiles';

it('draws a hundred tiles at most for one entry', () => {
  const [rat, bear] = ['Rat', 'Bear'].map((name) => buildCard({ name }));
  const entries = [buildPopulatedEntry(rat!, 10_000), buildPopulatedEntry(bear!, 5)];
  const tiles = stackTiles(entries, 'default').flat();
  // Comparing by identity also shows that tiles carry the given entries, not copies.
  const counts = entries.map((entry) => tiles.filter((tile) => tile.entry === entry).length);
  expect(counts).toEqual([100, 5]);
});
