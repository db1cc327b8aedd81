/*
 * Renders the footer for a signed-in member with a mocked chat action, then switches the mode and
 * counts the parts that remain.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideTestCore, signIn } from '#core/testing';
import { render } from '../testing';
import { FOOTER_ACTIONS } from './footer-actions';
import { NavFooterComponent } from './nav-footer-component';

it('NavFooterComponent shows the parts of its mode, and no sign-in link to a member', async () => {
  const showNewMessage = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideTestCore(),
      provideRouter([]),
      { provide: FOOTER_ACTIONS, useValue: { showNewMessage } },
    ],
  });
  // Comes before the render, for the links asserted below are those of a member.
  await signIn();
  const { fixture, find, texts } = render(NavFooterComponent);
  expect(texts('section:nth-child(2) a')).toEqual(['My account', 'My decks', 'My cards']);
  find('.contact').click();
  expect(showNewMessage).toHaveBeenCalledOnce();

  // Each row counts the contact part, the navigation and the notices for one mode. A mode outside
  // the known ones, such as 'other', shows none of them.
  const parts = ['contact', 'legal', 'policy', 'other'].map((mode) => {
    fixture.componentRef.setInput('displayMode', mode);
    return ['.contact', 'nav', '.notice'].map((part) => texts(part).length);
  });
  expect(parts).toEqual([
    [1, 0, 0],
    [0, 0, 1],
    [0, 0, 2],
    [0, 0, 0],
  ]);
});
