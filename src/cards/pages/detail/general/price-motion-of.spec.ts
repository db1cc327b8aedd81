/*
 * Checks how a printing's finish, a period and a price point together select the series, the
 * change and whether a chart is offered.
 */
import type { Finish } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import { priceMotionOf } from './price-motion-of';

/**
 * Zero and undefined don't count as prices: market has three, one short of a chart, while foil has
 * five.
 */
const price_motion = {
  daily: [1, 2, 3, 0, undefined].map((market) => ({ date: '', market, foil: 5 })),
  motion: { difference: { daily: { market: -1.5 } }, percent: { daily: { market: -3.456 } } },
};

// Only the listed properties are compared. In the third row the series is read at foil, but the
// change still at the chosen market.
it.each<[Finish, string, string, object]>([
  ['nonfoil', 'daily', 'market', { point: 'market', available: false, percent: -3.456 }],
  ['nonfoil', 'daily', 'foil', { point: 'foil', available: true, difference: 0 }],
  ['foil', 'daily', 'market', { point: 'foil', available: true, difference: -1.5 }],
  ['etched', 'daily', 'eur', { point: 'eur_foil', available: false }],
  ['nonfoil', 'yearly', 'foil', { series: [], available: false, isChangeKnown: false }],
])('a %s printing, %s at %s, gives %j', (finish, period, point, expected) => {
  const card = buildCard({ finishes: [finish], price_motion });
  expect(priceMotionOf(card, { period, point })).toMatchObject(expected);
});
