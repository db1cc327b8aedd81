/*
 * Tests which decks a typed term finds, and what is returned of them. Decks are either passed in
 * the options or stored first and then read as the active decks. `search` takes the first
 * delivery, because results from the store follow its changes.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { buildCard } from '#cards/core/testing';
import { TEST_USER_ID } from '#core/testing';
import type { Deck } from '../records';
import type { DecksService } from '../service';
import { buildDeck, buildEntry, buildSavedDeck, startDecks } from '../testing';
import { DeckQuickSearch, type DeckQuickSearchOptions } from './deck-quick-search';

const bolt = buildEntry('Lightning Bolt', 4);
const burn = buildDeck({ name: 'Mono Red Burn', tags: ['very', 'cheap (old)'], sb: [bolt] });

let decks: DecksService;

const search = (term: string, options?: DeckQuickSearchOptions) =>
  firstValueFrom(TestBed.inject(DeckQuickSearch).getQuickSearchResults(term, options));

beforeEach(async () => void ({ decks } = await startDecks()));

describe('DeckQuickSearch', () => {
  // Words in order match within one text, as in "red burn". Otherwise the parts may be spread over
  // fields, and the match names those fields. One part found nowhere, such as "vintage", rules the
  // deck out, and brackets count as text.
  it.each([
    ['red burn', ['name: Red Burn']],
    ['burn red', ['matched: name']],
    ['red modern', ['matched: name, format']],
    ['very cheap', ['tags: very cheap']],
    ['(old)', ['tags: (old)']],
    ['(burn)', []],
    ['red vintage', []],
    ['', []],
  ])('finds "%s" as %j', async (term, expected) => {
    const matches = (await search(term, { decks: [burn] })).flatMap((result) => result.matches);
    expect(matches.map(({ location, exerpt }) => `${location}: ${exerpt}`)).toEqual(expected);
  });

  it('gives the latest active decks, whole only where a card matched', async () => {
    const deck = (id: string, year: number, fields?: Partial<Deck>) =>
      buildSavedDeck(TEST_USER_ID, {
        id,
        name: 'Bolts',
        main: [bolt],
        updated: `${year}-01-01`,
        ...fields,
      });
    decks.storeDecks([
      deck('old', 2020),
      deck('named', 2022),
      deck('holding', 2021, { name: 'Burn' }),
      deck('shelved', 2023, { tags: ['Archived'] }),
    ]);
    const cards = [buildCard({ name: 'Lightning Bolt' })];
    // The archived deck is skipped and the limit cuts off the oldest. "Bolts" matches by name and
    // comes without entries, "Burn" matches through its card and keeps them.
    expect(await search('bolt', { cards, limit: 2 })).toMatchObject([
      { id: 'named', deck: { main: [] } },
      { id: 'holding', deck: { main: [bolt] }, matches: [{ location: 'main', exerpt: 'Bolt' }] },
    ]);
    // The held card decides here: "Lightning Bolt" lacks the words, and the parts are not tried on
    // the fields afterwards.
    expect(await search('burn red', { cards, decks: [burn] })).toEqual([]);
    expect((await search('burn', { decks: [burn] }))[0]?.deck).toBe(burn);
  });

  it('gives up at once on a text over which a pattern would backtrack for hours', async () => {
    // The final "z" occurs nowhere in these 10,000 characters, which forces a backtracking pattern
    // through the ways to place the eight others.
    const wordy = buildDeck({ description: 'a '.repeat(5000) });
    expect(await search('a a a a a a a a z', { decks: [wordy] })).toEqual([]);
  });
});
