/*
 * Checks which colours a deck's commanders allow, how these become an excluding filter, and how
 * both reach a recommendation request. The decks are built in memory from two legendary cards with
 * different mana costs, so that a colour from the wrong card would show in the result.
 */
import { buildCard } from '#cards/core/testing';
import type { PopulatedDeck } from '#decks/core';
import { buildDeck, buildPopulatedEntry } from '#decks/core/testing';
import { recommendationRequest } from './deck-recommendations';
import { getColorRestriction, getDefaultFilters } from './default-filters';

const entry = (name: string, mana_cost = '') => buildPopulatedEntry(buildCard({ name, mana_cost }));
const [meren, lurrus] = [entry('Meren', '{B}{G}'), entry('Lurrus', '{W}{B}')];

describe('the conditions that a deck adds', () => {
  // Lurrus is in the command zone and the sideboard, which marks a companion: its white is missing
  // from "BG", and alone it sets no limit.
  it.each<[string, Partial<PopulatedDeck>, string]>([
    ['its commander', { command: [meren, lurrus], sb: [lurrus] }, 'BG'],
    ['a colourless commander', { command: [entry('Karn', '{5}')] }, 'C'],
    ['a companion alone', { command: [lurrus], sb: [lurrus] }, ''],
    ['The Prismatic Piper', { command: [meren, entry('The Prismatic Piper', '{5}')] }, ''],
    ['another format', { format: 'modern', main: [meren] }, ''],
  ])('limit the colours by %s', (_, fields, colors) => {
    const deck = buildDeck({ format: 'commander', ...fields });
    // Sorted, so that the order of the colours doesn't matter.
    expect(getColorRestriction(deck).sort().join('')).toBe(colors);
  });

  it("rule out the other colours, unless the user's filters speak of them", () => {
    // Colourless is always allowed along with the deck's colours, so B and G leave W, U and R to
    // rule out.
    expect(getDefaultFilters({}, { colors: ['B', 'G'] })).toEqual({ '!color_identity': 'W,U,R' });
    expect(getDefaultFilters({ color_identity: 'W' }, { colors: ['B'] })).toEqual({});
  });

  it("give recommendations the deck's format, and no colours where it makes no mana", () => {
    const deck = buildDeck({ main: [meren] });
    const plain = recommendationRequest(deck, null, {});
    expect(plain).toMatchObject({ formats: ['modern'], options: { games: 'paper' } });
    expect(Object.keys(plain.options).join()).not.toContain('color_identity');

    const led = buildDeck({ format: 'commander', command: [meren], main: [meren] });
    expect(recommendationRequest(led, null, {}).options).toMatchObject({
      '!color_identity': 'W,U,R',
    });

    // The user's own legality filter replaces both the deck's format and the paper default.
    const filtered = recommendationRequest(deck, { legalities: 'pauper@legal' }, {});
    expect(filtered).toMatchObject({ formats: [], options: { legalities: 'pauper@legal' } });
    expect(filtered.options).not.toHaveProperty('games');
  });
});
