/*
 * Renders the criteria of a made-up bracket and checks their order, the button that opens or
 * closes all, and a single toggle.
 */
import { DEFAULT_BRACKET } from '#decks/core';
import { startDecks } from '#decks/core/testing';
import { render } from '#ui/testing';
import { BracketCriteriaComponent } from './bracket-criteria-component';

it('lists the criteria that pass first, and opens or closes all that have cards', async () => {
  await startDecks({ signedIn: false });
  const criteria = [
    { key: 'a', rule: 'Fails', pass: false },
    { key: 'c', rule: 'Third', pass: true },
    { key: 'b', rule: 'Second', pass: true },
  ];
  // Criterion b has no cards, so its row never gets an expanded state and stays null below.
  const bracket = { ...DEFAULT_BRACKET, criteria, totals: { a: 2, b: 0, c: 1 } };
  const view = render(BracketCriteriaComponent, { bracket });
  const states = () => view.all('li > button').map(({ ariaExpanded }) => ariaExpanded);
  expect(view.texts('.rule')).toEqual(['Second.', 'Third.', 'Fails.']);

  view.find('ion-button').click();
  expect(states()).toEqual([null, 'true', 'true']);
  // Closes c while a stays open, so the button still offers to collapse.
  view.all('li > button')[1]?.click();
  expect(view.texts('ion-button')).toEqual(['Collapse all']);
  view.find('ion-button').click();
  expect(states()).toEqual([null, 'false', 'false']);
});
