/*
 * Checks the ability readers against short rules texts, and the starting counters against type
 * lines. Most cases are rows of one table that name the function to call, the text to put on a
 * card and the expected result. The last test uses a card of four faces, as there the result
 * depends on the face asked for.
 */
import { buildCard, buildFace } from '../testing/card-fixtures';
import * as abilities from './card-abilities';

describe('card abilities', () => {
  // Several rows pin down near misses. "It gains suspend 4." fails for its small "s", "Search your
  // library. Draw a card." because a match may not cross a full stop, and "Search your library for
  // a card." is no fetch ability without a cost and colon before it. An empty text does count as a
  // non-mana ability, since it fits neither excluded pattern.
  it.each<[keyof typeof abilities, string, unknown]>([
    ['hasEntersTappedAbility', 'This land enters tapped.', true],
    ['hasEntersTappedAbility', 'Cove enters the battlefield tapped.', true],
    ['hasEntersTappedAbility', 'When this enters, tap a creature.', false],
    ['hasNonManaAbility', 'This land enters tapped.\n{T}: Add {G}.', false],
    ['hasNonManaAbility', '', true],
    ['hasNonManaActivatedAbility', '{T}: Add {G}.', false],
    ['hasNonManaActivatedAbility', '{T}: Add {G}.\n{2}: Scry 1.', true],
    ['hasMorphAbility', 'Flying\nMorph {2}', true],
    ['hasFetchAbility', 'Search your library for a card.', false],
    [
      'hasFetchLandAbility',
      'Sacrifice this: Search your library for a Forest card, put it onto the battlefield.',
      true,
    ],
    ['getDredgeAmount', 'Dredge 3', 3],
    ['getSuspendAmount', 'Suspend 4—{U}', 4],
    ['getSuspendAmount', 'It gains suspend 4.', -1],
    ['hasEquipAbility', 'Equip {2} (Only as a sorcery.)', true],
    ['getEquipAbility', 'Equip {1}{W}', { text: 'Equip {1}{W}', cost: '{1}{W}' }],
    [
      'getSearchAbility',
      'Search your library for two land cards and exile each card.',
      { multiple: true },
    ],
    [
      'getSearchAbility',
      'Search your library for a card, then draw two cards.',
      { multiple: false },
    ],
    ['getSearchAbility', 'Search your library. Draw a card.', null],
    ['hasSearchAbilityFromOutside', 'Take a card you own from outside the game.', true],
    ['hasOpenAttractionAbility', 'When this enters, open an Attraction.', true],
    ['getViewLibraryAbility', 'Look at the top three cards of your library.', { quantity: 3 }],
    ['getViewLibraryAbility', 'Reveal the top card of your library.', { quantity: 1 }],
    ['hasViewLibraryAbility', 'Look at the top X cards of your library.', false],
    [
      'getPlaneswalkerAbilities',
      '+1: Draw.\n−3: Burn.\n0: Wait.\n−X: Win.',
      [{ cost: 1, text: 'Draw.' }, { cost: -3 }, { cost: 0 }],
    ],
    ['getDefaultCounters', 'It enters the battlefield with three +1/+1 counters on it.', 3],
    ['getDefaultCounters', 'This creature enters with four -1/-1 counters on it.', 4],
    ['getDefaultCounters', 'This land enters tapped with two charge counters on it.', 2],
    ['getDefaultCounters', 'This creature enters with a shield counter on it.', 1],
    ['getDefaultCounters', 'This creature enters with an oil counter on it.', 1],
    ['getDefaultCounters', 'This creature enters with X +1/+1 counters on it.', 1],
    ['getDefaultCounters', 'Each other Elf enters with a +1/+1 counter on it.', 0],
  ])('%s of "%s"', (name, oracle_text, expected) => {
    // The result is wrapped because `toMatchObject` wants an object, while many results are
    // numbers, booleans or null. It also lets rows leave out properties such as `text`.
    expect({ result: abilities[name](buildCard({ oracle_text })) }).toMatchObject({
      result: expected,
    });
  });

  it('starts planeswalkers, battles and armies by their type, face by face', () => {
    const card = buildCard({
      card_faces: [
        buildFace({ type_line: 'Battle — Siege', defense: '5' }),
        buildFace({ type_line: 'Planeswalker', loyalty: '4' }),
        buildFace({ type_line: 'Planeswalker', loyalty: 'X' }),
        buildFace({ type_line: 'Creature — Zombie Army' }),
      ],
    });
    // Face 2 has loyalty "X", which gives 0. With null the whole card is asked: planeswalkers are
    // tested before battles, and the first face has no loyalty, so the second one's 4 wins over
    // the defense of 5.
    expect([0, 1, 2, 3, null].map((face) => abilities.getDefaultCounters(card, { face }))).toEqual([
      5, 4, 0, 1, 4,
    ]);
  });
});
