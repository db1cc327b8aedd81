/*
 * Checks that the pipe looks up the key it is asked for, and gives the state's own text where the
 * table has none.
 */
import { SyncPipe } from './sync-pipe';

it.each([
  ['SAVING', 'icon-name', 'sync-outline'],
  ['OBSOLETE', 'icon-class', 'text-danger'],
  ['NEW', 'icon-name', 'NEW'],
  ['SYNCED', 'icon-class', 'SYNCED'],
  ['FAILED', undefined, 'FAILED'],
] as const)('SyncPipe shows %s with the option %s as %s', (state, convert, text) => {
  expect(new SyncPipe().transform(state, { convert })).toBe(text);
});
