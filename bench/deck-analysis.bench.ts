/*
 * Times the charts and lists of a deck in this process, and the scoring of cards among published
 * decks over HTTP. Both take their cards from one search of a test back end. Each is run at two
 * sizes, so the rows limit both the time itself and how it grows with the size.
 */
import { randomUUID } from 'node:crypto';
import { TestBackend } from '#backend/testing';
import type { CardListCard } from '#cards/core/pure';
import type { PagedResult } from '#util';
import {
  distributionOf,
  getColorDistData,
  getManaCurve,
  getManaSourceDistData,
} from '#decks/analysis/pure';
import { type Benchmark, measure, type Row, under, within } from './harness';

const LISTS = ['keywords', 'tags', 'types', 'supertypes', 'subtypes'] as const;

async function measureFigures(cards: CardListCard[]): Promise<Row[]> {
  const timeOf = (count: number) => {
    // Steps of 7 wrap round the cards, so a short list of cards repeats. Quantities go from 1 to 4
    // and tags through nine names.
    const entries = Array.from({ length: count }, (_, at) => ({
      ...cards[(at * 7) % cards.length]!,
      quantity: 1 + (at % 4),
      details: { tags: [`tag ${at % 9}`] },
    }));
    return measure(() => {
      getColorDistData(entries, { mode: 'pips' });
      getManaSourceDistData(entries);
      getManaCurve(entries);
      for (const kind of ['types', ...LISTS] as const) distributionOf(entries, kind);
    });
  };
  const [large, small] = [await timeOf(1000), await timeOf(250)];
  // Four times the entries may take five times as long, which leaves room for linear work but not
  // for quadratic, at about sixteen times.
  return [
    under(10, { work: 'charts and lists of 250 entries', ours: small }),
    within(5, {
      work: 'charts and lists of 1,000 entries',
      ours: large,
      reference: small,
      against: '250 entries',
    }),
  ];
}

async function measureScores(backend: TestBackend, cards: CardListCard[]): Promise<Row[]> {
  const { user, token } = await backend.signUp();
  // The seed sets both start and step, so decks overlap in part: seed 4 starts at 124 and takes
  // every second card, seed 5 starts at 155 and takes every third.
  const entriesFrom = (seed: number) =>
    Array.from({ length: 100 }, (_, at) => {
      const { id, oracle_id } = cards[(seed * 31 + at * (1 + (seed % 3))) % cards.length]!;
      return { id, oracle_id, quantity: 1 };
    });
  const body = { cards: entriesFrom(0), formats: ['vintage'] };
  // Kept across calls, so the second call adds 4,950 decks to the 50 already there. The smaller
  // size must therefore be timed first.
  let published = 0;
  const timeAmong = async (decks: number) => {
    for (; published < decks; published++) {
      const deck = { id: randomUUID(), format: 'vintage', main: entriesFrom(published) };
      const { status } = await backend.request(`PUT /api/users/${user.id}/decks/${deck.id}`, {
        token,
        body: deck,
      });
      // A deck that was not saved would leave fewer decks than the row claims.
      if (status !== 200) throw new Error(`Saving a deck was answered with ${status}.`);
    }
    return measure(() => backend.request('POST /api/cards/synergy-power', { body }), { runs: 51 });
  };
  const [few, many] = [await timeAmong(50), await timeAmong(5000)];
  const work = 'scores of 100 cards among 5,000 decks';
  return [
    under(30, { work, ours: many }),
    within(2, { work, ours: many, reference: few, against: 'among 50' }),
  ];
}

const benchmark: Benchmark = async () => {
  const backend = await TestBackend.start();
  try {
    const { body } = await backend.request<PagedResult<CardListCard>>(
      'POST /api/cards?unique=true&limit=1000',
      { body: { q: [] } },
    );
    return [...(await measureFigures(body.docs)), ...(await measureScores(backend, body.docs))];
  } finally {
    await backend.stop();
  }
};

export default benchmark;
