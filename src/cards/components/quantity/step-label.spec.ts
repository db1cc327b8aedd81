/*
 * Checks the label for a split card, a foil without a count, and no card at all, where the name is
 * left out.
 */
import { stepLabel } from './step-label';

it.each([
  [{ name: 'Fire // Ice' }, 2, 'Increase quantity of Fire: 2'],
  [{ name: 'Opt', details: { finish: 'foil' } }, null, 'Increase quantity of Opt (foil): 0'],
  [null, '1 / 2', 'Increase quantity: 1 / 2'],
] as const)('labels the plus of %j at %s', (card, count, label) => {
  expect(stepLabel('Increase', card, count)).toBe(label);
});
