/*
 * Checks that marked words land at the odd indexes, with empty pieces where a mark opens or closes
 * the text.
 */
import { flavorPieces } from './flavor-text';

it.each([
  ['with a *cold* rock', ['with a ', 'cold', ' rock']],
  ['*All* of *it*', ['', 'All', ' of ', 'it', '']],
  ['5 * 5', ['5 * 5']],
  [undefined, []],
])('splits %j at its marked words', (text, pieces) => {
  expect(flavorPieces(text)).toEqual(pieces);
});
