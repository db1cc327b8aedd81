/*
 * Checks which badges appear, and in which order, by their joined texts.
 */
import { render } from '#ui/testing';
import { CardIndicatorsComponent } from './card-indicators-component';

describe('CardIndicatorsComponent', () => {
  const card = { lang: 'ja', reserved: true, promo: true, games: ['arena'] };
  const flags = { nonfoil: true, etched: true, foil: true };

  // English gets no language badge, a show flag overrides its finish, and without a card the
  // finishes are left out.
  it.each([
    [{ card, ...flags, showAlchemy: true, custom: 'a', suffix: 'z' }, 'A JA RL N E F P A Z'],
    [{ card: { ...card, lang: 'en' }, foil: true, showFoil: false }, 'RL P'],
    [{ ...flags, custom: 'Low' }, 'LOW'],
  ])('marks %j with %s', (inputs, marks) => {
    expect(render(CardIndicatorsComponent, inputs).texts('span').join(' ')).toBe(marks);
  });
});
