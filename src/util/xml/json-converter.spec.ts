/*
 * Checks reading with all options set, then a round trip on the defaults.
 */
import { JsonConverter } from './json-converter';

it('reads a deck file with plain, lower-case names and typed values', () => {
  // The leading U+FEFF counts as whitespace, so `trimStart` removes it before parsing.
  const xml = `\uFEFF<?xml version="1.0" encoding="utf-8"?>
    <Deck><Cards Quantity="4" Sideboard="false" Name="Urza&#39;s Mine" /><Cards Name="R&amp;D" /></Deck>`;
  const options = { attrPrefix: '', lowerCaseTags: true, parseValues: true };
  expect(JsonConverter.toJson(xml, options)).toEqual({
    deck: { cards: [{ quantity: 4, sideboard: false, name: "Urza's Mine" }, { name: 'R&D' }] },
  });
  // Throws because `toJson` has the parser validate first.
  expect(() => JsonConverter.toJson('4 Lightning Bolt')).toThrow();
});

it('writes what it can read back, markup in names included', () => {
  // Were boolean attributes suppressed, "true" would be written as a bare name without its value.
  const cards = [{ $name: '"Ach!" <&>', $number: '2' }, { $name: 'true' }];
  const deck = { deck: { title: 'Fire & <Ice>', zone: { $name: 'main', card: cards } } };
  expect(JsonConverter.toJson(JsonConverter.fromJson(deck))).toEqual(deck);
});
