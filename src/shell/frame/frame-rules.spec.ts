/*
 * Checks the rules of a frame that need no rendering: which URLs are top level, where a back
 * button may lead, how a width is divided into columns and by what means a modal is swiped away.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { backUrlOf, isTopLevelUrl } from './frame-url';
import { columnGrid } from './master-detail/column-grid';
import { ModalSwipeOptions } from './modal-swipe-options';

afterEach(() => vi.unstubAllGlobals());

describe('URLs of a frame', () => {
  // Slashes inside the query or the outlets' brackets don't count, but a segment behind the
  // brackets does.
  it.each([
    ['/', true],
    ['/decks?backURL=/cards/sets', true],
    ['/decks(detail:decks/decklist-tools/1)', true],
    ['/decks/abc', false],
    ['/decks(detail:decks/1)/abc', false],
  ])('%s is top level: %s', (url, expected) => expect(isTopLevelUrl(url)).toBe(expected));

  // Commands become a URL with a leading slash, while a text comes back as written.
  it.each([
    [['decks', 1], '/decks/1'],
    ['tourneys(detail:tourneys/host)', 'tourneys(detail:tourneys/host)'],
    [' ', undefined],
    ['https://evil.example', undefined],
    [' //evil.example', undefined],
  ])('%j leads back to %s', (target, expected) => {
    expect(backUrlOf(TestBed.inject(Router), target)).toBe(expected);
  });
});

describe('columnGrid', () => {
  // 569 px is one short of three columns of 190, hence 2; even 100 px gets 2. 2560 px would hold
  // 21 of 120, but 10 is the limit. `constructor` is a name that plain objects inherit, so it
  // checks that an unknown size gets a base width of 190 and not an inherited member.
  it.each([
    ['small', 100, 190, 2, 0],
    ['small', 569, 190, 2, 0],
    ['large', 735, 245, 4, 0],
    ['large', 768, 245, 4, 2],
    ['tiny', 390, 120, 3, 0],
    ['tiny', 2560, 120, 10, 3],
    ['constructor', 1440, 190, 7, 2],
  ])('%s at %i px', (size, width, baseWidth, columns, detailColumns) => {
    expect(columnGrid(size, width)).toEqual({ baseWidth, columns, detailColumns });
  });
});

describe('ModalSwipeOptions', () => {
  it.each([
    [390, 844, true, 'breakpoints'],
    [1024, 700, true, 'breakpoints'],
    [1280, 800, true, 'presentingElement'],
    [390, 844, false, undefined],
    [1280, 800, false, undefined],
  ])('%i by %i, swiping %s: by %s', (width, height, swipeEnabled, means) => {
    vi.stubGlobal('innerWidth', width);
    vi.stubGlobal('innerHeight', height);
    const options = ModalSwipeOptions.swipeToCloseOpts({ swipeEnabled });
    // `in` finds a key even if its value is undefined, so the means is told by the key alone.
    expect(['breakpoints', 'presentingElement'].find((name) => name in options)).toBe(means);
  });
});
