/*
 * Checks that old records are upgraded as copies, while current and absent ones are passed
 * through.
 */
import type { Card } from './card';
import { CardUpdater } from './card-updater';

describe('CardUpdater', () => {
  it('lists the finishes of old records and marks them stale, leaving current ones alone', () => {
    // Frozen, so that an upgrade in place would throw.
    const old: Partial<Card> = Object.freeze({ foil: true, nonfoil: true, queried: 5 });
    // An empty list of finishes already counts as current.
    const current: Partial<Card> = { finishes: [], queried: 5 };
    const [upgraded, same, bare] = CardUpdater.update([old, current, {}]);
    expect(upgraded).toMatchObject({ finishes: ['foil', 'nonfoil'], queried: null });
    expect(same).toBe(current);
    expect(bare).toEqual({ finishes: [], queried: null });
    expect(CardUpdater.update(undefined)).toBeUndefined();
  });
});
