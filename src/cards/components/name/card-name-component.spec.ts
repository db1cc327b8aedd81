import { showPiece } from '../testing/show-piece';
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
    const { host, set } = showPiece(CardNameComponent, inputs);
    expect(host.textContent).toBe(name);
    set({ card: null });
    expect(host.textContent).toBe(name);
  });
});
