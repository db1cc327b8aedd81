/*
 * Renders the name with the inputs of a row, compares the full text, then takes the card away and
 * expects no change.
 */
import { render } from '#ui/testing';
import { CardNameComponent } from './card-name-component';

describe('CardNameComponent', () => {
  const card = { name: 'N', flavor_name: 'F' };

  it.each([
    [{}, 'Unknown Card'],
    [{ card, display: 'other' }, 'F'],
    [{ card, display: 'expanded' }, 'F [N]'],
    [{ card, display: 'disambiguate' }, 'N [F]'],
    [{ card, display: 'expanded', text: 'Own' }, 'Own'],
    [{ card: { name: 'A-Fire // Ice' } }, 'Fire // Ice'],
    [{ card: { name: 'Fire // Ice' }, shorten: true }, 'Fire'],
  ])('writes %j as %s, also once the card has gone', (inputs, name) => {
    const { root, set } = render(CardNameComponent, inputs);
    expect(root.textContent).toBe(name);
    // The last card that was not null goes on supplying the name; the "Unknown Card" row never had
    // one.
    set({ card: null });
    expect(root.textContent).toBe(name);
  });
});
