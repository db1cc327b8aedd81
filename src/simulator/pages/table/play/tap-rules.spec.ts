/*
 * Checks the tap rules as plain input and output, with no simulator or Angular set-up. Both tables
 * run through `outcomeOf`, which fills in a complete tap and lets each case state just what
 * differs. The first table varies the card on the stack, the second also the zone, the tap count
 * and the player's rights.
 */
import { buildCard, buildFace, type CardFixture } from '#cards/core/testing';
import type { PopulatedSimulatorCard, SimulatorCard } from '#simulator/core';
import { type Tap, tapOutcome } from './tap-rules';

/**
 * The defaults describe a single tap on the player's own card on the stack, with the battlefield
 * open. `tap` is spread last, so a case can override each of them.
 */
function outcomeOf(fixture: CardFixture & Partial<SimulatorCard>, tap: Partial<Tap>) {
  return tapOutcome({
    card: { simulatorId: 1, ...buildCard(fixture) } as PopulatedSimulatorCard,
    zone: 'stack',
    tapCount: 1,
    activeZone: 'battlefield',
    mayAct: true,
    maySee: true,
    hasAbilityActions: () => false,
    // One card costing {B} is in play, the same mana that the mana rock case produces.
    allCards: () => [buildCard({ mana_cost: '{B}' })],
    ...tap,
  });
}

/**
 * Has no target, as a card resolving to the battlefield is given a row and not a position.
 */
const row = (role: string) => ({ to: 'battlefield', role });
const GRAVEYARD = { to: 'graveyard', target: 'top' };
/**
 * The first line becomes the front face, the second the back.
 */
const twoFaces = (...lines: string[]) => ({
  card_faces: lines.map((type_line) => buildFace({ type_line })),
});
/**
 * Two counters make the loyalty cases differ: +1 leads to 3 and is offered, while −2 would lead to
 * 0, so the ordinary sheet is expected.
 */
const walker = (oracle_text: string) => ({ type_line: 'Planeswalker', counters: 2, oracle_text });

describe('tapOutcome', () => {
  // The tap stays at its defaults, so these cases all go through the rules for resolving a spell.
  it.each([
    ['a creature', {}, row('interactive')],
    ['an Aura', { type_line: 'Enchantment — Aura' }, row('interactive')],
    ['an artifact', { type_line: 'Artifact' }, row('reference')],
    ['a mana rock', { type_line: 'Artifact', oracle_text: '{T}: Add {B}.' }, row('mana')],
    ['a sorcery', { type_line: 'Sorcery' }, GRAVEYARD],
    ['a creature with an adventure', twoFaces('Creature', 'Instant'), row('interactive')],
    [
      'an instant that reads as a mana source',
      { type_line: 'Instant', oracle_text: 'Lands you control gain "Sacrifice this: Add {B}."' },
      GRAVEYARD,
    ],
    ['a card that fetches', { oracle_text: '{T}: Search your library for a card.' }, 'sheet'],
  ])('resolves %s', (_, card, outcome) => {
    expect(outcomeOf(card, {})).toEqual(outcome);
  });

  // Each row holds a name, a card, the changes to the tap and the outcome. In the mulligan rows, 1
  // card left sends a hand card to the bottom of the library; at 0 that stops, but a library card
  // can still be taken back.
  it.each<[string, CardFixture, Partial<Tap>, unknown]>([
    ['plays a land', { type_line: 'Land' }, { zone: 'hand' }, row('mana')],
    [
      'casts a card whose back is a land',
      twoFaces('Sorcery', 'Land'),
      { zone: 'hand' },
      { to: 'stack' },
    ],
    ['does not cast on a double tap', {}, { zone: 'hand', tapCount: 2 }, 'sheet'],
    ['ignores a tap in the graveyard', {}, { zone: 'graveyard' }, 'nothing'],
    [
      'puts a card back',
      {},
      { zone: 'hand', cardsToPutBack: 1 },
      { to: 'library', target: 'bottom' },
    ],
    ['puts back no card too many', {}, { zone: 'hand', cardsToPutBack: 0 }, 'nothing'],
    [
      'takes one back',
      {},
      { zone: 'library', activeZone: 'hand', cardsToPutBack: 0 },
      { to: 'hand' },
    ],
    [
      'offers loyalty',
      walker('+1: Scry 1.'),
      { zone: 'battlefield', tapCount: 2 },
      'loyalty-sheet',
    ],
    [
      'offers none that kills',
      walker('−2: Scry 1.'),
      { zone: 'battlefield', tapCount: 2 },
      'sheet',
    ],
    ["taps no opponent's card", {}, { zone: 'battlefield', mayAct: false }, 'nothing'],
    ["shows an opponent's card", {}, { mayAct: false, tapCount: 2 }, 'readonly-sheet'],
    ['shows no hidden one', {}, { mayAct: false, maySee: false, tapCount: 2 }, 'nothing'],
  ])('%s', (_, card, tap, outcome) => {
    expect(outcomeOf(card, tap)).toEqual(outcome);
  });
});
