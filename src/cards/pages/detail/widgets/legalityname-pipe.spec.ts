/*
 * Covers the fixed short names, the title-cased fallback and a missing format.
 */
import { LegalitynamePipe } from './legalityname-pipe';

it.each([
  ['modern', 'Modern'],
  ['competitivebrawl', 'Comp. Brawl'],
  ['tlr', 'TLR'],
  ['new_format', 'New Format'],
  [null, 'Unknown'],
])('writes the format %s as %s', (format, name) => {
  expect(new LegalitynamePipe().transform(format)).toBe(name);
});
