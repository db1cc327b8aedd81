/*
 * Checks, on fake timers and a mocked back end, that a slow request neither blocks the deck page
 * nor gets sent twice. The resolver stops waiting first, and two later loads of the same deck then
 * join the request that is still pending.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { mockHttp, OTHER_USER_ID } from '#core/testing';
import { NOT_FOUND_DECK } from '../records';
import { buildSavedDeck, startDecks } from '../testing';
import { DeckResolver } from './deck-resolver';

const DECK_ID = '7b0c3e52-94a1-4d6f-8e27-1f5a60c9d3b8';

describe('DeckResolver', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it('opens the page of a deck that is late, which then shares the request', async () => {
    const { decks } = await startDecks({ signedIn: false });
    const resolved = firstValueFrom(
      TestBed.inject(DeckResolver).resolve({ params: { name: 'burn', id: DECK_ID } }),
    );
    await vi.advanceTimersByTimeAsync(5000);
    expect(await resolved).toBe(NOT_FOUND_DECK);
    expect(mockHttp.pending()).toEqual(['POST /decks/bulk']);

    const load = () =>
      firstValueFrom(decks.loadDeck(DECK_ID, { debounce: 2000, errorOnFail: true }));
    const shown = Promise.all([load(), load()]);
    // By now 8000 ms have passed, 3000 of them since these two loads. That is more than the
    // debounce of 2000, so a second POST would show up here.
    await vi.advanceTimersByTimeAsync(3000);
    expect(mockHttp.pending()).toEqual(['POST /decks/bulk']);
    const deck = buildSavedDeck(OTHER_USER_ID, { id: DECK_ID });
    mockHttp.reply('POST /decks/bulk', { docs: [deck] });
    expect(await shown).toMatchObject([deck, deck]);
  });
});
