/*
 * Tests when the deck scores are requested, kept and renewed, and how raw scores become
 * percentages, sentences and lists. The `DeckScores` tests open the page several times within one
 * test: each opening builds a new instance, so whatever survives from one to the next comes from
 * the cache. Requests stay pending until the test answers or fails them.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { buildCard } from '#cards/core/testing';
import { mockHttp, pageOf, type RequestLine } from '#core/testing';
import type { PopulatedDeck } from '#decks/core';
import { buildDeck, buildPopulatedEntry, startDecks } from '#decks/core/testing';
import { DeckScores } from './deck-scores';
import { combinationList, explainScores, uniquenessOf } from './score-rules';

const scoresOf = (power: number, synergy: number) => ({
  power: { score: power },
  synergy: { score: synergy },
});

describe('DeckScores', () => {
  const SCORES = 'POST /cards/synergy-power';
  const deckOf = (quantity: number, format = 'modern') =>
    buildDeck({ format, main: [buildPopulatedEntry(buildCard({ name: 'Bolt' }), quantity)] });

  /** Gives the scores of a freshly opened page, and the requests that it has sent. */
  async function open(deck: PopulatedDeck, unloaded = 0) {
    // Two plain signals are all that `DeckScores` reads of a followed deck.
    const source = { deck: signal(deck), unloaded: signal(unloaded) };
    const scores = TestBed.runInInjectionContext(() => new DeckScores(source));
    // The tick lets the deck signal reach the observable pipeline. Only then does the 300 ms wait
    // begin, which the 400 ms below outlast.
    TestBed.tick();
    await vi.advanceTimersByTimeAsync(400);
    const requests = mockHttp.pending() as RequestLine[];
    const query = requests.find((line) => line.includes('synergy/query'));
    return { scores, requests, query };
  }

  beforeEach(async () => {
    await startDecks({ signedIn: false });
    vi.useFakeTimers();
  });
  afterEach(() => vi.useRealTimers());

  it('asks nothing for an empty deck, or one that lacks cards', async () => {
    // The first deck has no cards; the second has four, but two further copies are reported as not
    // loaded.
    expect((await open(buildDeck())).requests).toEqual([]);
    expect((await open(deckOf(4), 2)).requests).toEqual([]);
  });

  it('keeps the scores until a quantity or the format changes, and shows them if renewing fails', async () => {
    const { query } = await open(deckOf(4));
    const { body } = mockHttp.reply(SCORES, { doc: scoresOf(400, 100) });
    mockHttp.reply(query!, pageOf([{ score: 3 }, { score: -1 }]));
    expect(body).toEqual({
      formats: ['modern'],
      cards: [{ oracle_id: 'oracle-bolt', quantity: 4 }],
    });

    const again = await open(deckOf(4));
    // Uniqueness is |400 − 100| / 400 = 75 percent, and the ratings 3 and −1 add up to 2.
    expect([
      again.requests,
      again.scores.uniquenessScore(),
      again.scores.synergyScoreTotal(),
    ]).toEqual([[], 75, 2]);
    // Quantity and format are part of the checksum of the scores only. The synergy total depends
    // on the card ids alone, so its query is not sent again.
    for (const changed of [deckOf(3), deckOf(4, 'legacy')]) {
      const { scores, requests } = await open(changed);
      expect(requests).toEqual([SCORES]);
      mockHttp.fail(SCORES);
      // The new instance has no earlier value of its own, so the 75 beside the failure is the
      // stored one.
      expect([scores.hasFailed(), scores.uniquenessScore()]).toEqual([true, 75]);
    }
  });

  it('does not keep a failed synergy query as a total of 0', async () => {
    const { scores, query } = await open(deckOf(4));
    mockHttp.reply(SCORES, { doc: scoresOf(400, 100) });
    mockHttp.fail(query!, 0);
    expect([scores.hasFailed(), scores.synergyScoreTotal()]).toEqual([true, undefined]);
    // The scores were stored despite the other failure, so only the synergy query is repeated.
    expect((await open(deckOf(4))).requests).toEqual([query]);
  });
});

describe('score rules', () => {
  it('sums the scores up', () => {
    // A power of 0 is replaced by the synergy, which leaves no difference. For 100 and 300 the
    // result is 200 / 100, so 200 percent.
    expect([uniquenessOf(scoresOf(0, 300)), uniquenessOf(scoresOf(100, 300))]).toEqual([0, 200]);
    // Equal scores give a uniqueness of 0, the lowest step; a power of 1000 falls below 1200, and
    // a synergy of 1000 is past the last finite step.
    expect(explainScores(scoresOf(1000, 1000))).toBe(
      'This deck is very similar to others with similar themes. It uses some commonly played cards in combinations that are almost always seen together.',
    );
  });

  it('shows a card in its five best combinations only', () => {
    const cards = [...'abcdefg'].map((name) => buildCard({ name, oracle_id: name }));
    const explanation = [...'bcdefg'].map((id, score) => ({ oracleIds: ['a', id], score }));
    const list = combinationList({ synergy: { score: 0, explanation } }, cards);
    // Card a is in all six pairs. Its five best use up its limit, and the pair with score 0 falls
    // out.
    expect(list.map(({ score }) => score)).toEqual([5, 4, 3, 2, 1]);
  });
});
