/** A short account of the game in our own words: lines by subtopic, by topic. */
export const RULES: Record<string, Record<string, string[]>> = {
  '1. Game Concepts': {
    '100. General': [
      '100.1. This is a summary for looking things up at the table. In a tournament the official rules and the judge decide.',
      '100.2. A constructed deck has sixty cards or more, with at most four of any name other than basic lands.',
      '100.4. Up to fifteen further cards form a sideboard, from which a player may swap between games.',
    ],
    '103. Starting the Game': [
      '103.4. Everyone begins at 20 life, unless the format names another total.',
      '103.5. Everyone draws seven cards. A player may shuffle them back and draw seven again, and then puts one card under the library for each such mulligan.',
      '103.8. In a game of two, whoever goes first draws no card in their first turn.',
    ],
    '104. Ending the Game': [
      '104.2. The last player left in the game wins it.',
      '104.3. You lose at 0 life or less, with ten poison counters, or when you must draw and your library is empty. You may concede at any time.',
    ],
    '105. Colors': [
      '105.1. There are five colors: white {W}, blue {U}, black {B}, red {R} and green {G}. Colorless is not one of them.',
    ],
    '106. Mana': [
      '106.1. Mana pays for spells and abilities. Most of it comes from tapping lands.',
      '106.4. Mana that is not spent is gone when the step or phase ends.',
    ],
  },
  '2. Parts of a Card': {
    '202. Mana Cost and Color': [
      '202.2. A card has the colors of the symbols in its mana cost, or those of its color indicator.',
      '202.3. Its mana value is the amount of mana in that cost, with X counting as 0 anywhere but on the stack.',
    ],
    '205. Type Line': [
      '205.1. Supertypes and card types stand before the dash, and subtypes behind it.',
    ],
    '208. Power/Toughness': [
      '208.1. Power is how much damage a creature deals in combat; toughness is how much it takes to destroy it.',
    ],
  },
  '3. Card Types': {
    '302. Creatures': [
      '302.6. A creature can attack or pay {T} only if you have controlled it since your latest turn began.',
    ],
    '304. Instants': ['304.1. You may cast an instant whenever you have priority.'],
    '305. Lands': [
      '305.2. You may play one land in each of your turns. Playing a land is no spell and does not use the stack.',
    ],
    '306. Planeswalkers': [
      '306.5. A planeswalker enters with loyalty counters. Once in each of your turns you may use one of its loyalty abilities, whenever you could cast a sorcery.',
    ],
    '307. Sorceries': [
      '307.1. You may cast a sorcery in a main phase of your own turn, while the stack is empty.',
    ],
  },
  '4. Zones': {
    '400. General': [
      '400.1. A card is always in one zone: library, hand, battlefield, graveyard, stack, exile or command zone.',
    ],
    '402. Hand': ['402.2. As your turn ends, you discard down to seven cards.'],
    '405. Stack': [
      '405.5. When all players have passed in a row, the spell or ability that was added last resolves.',
    ],
  },
  '5. Turn Structure': {
    '500. General': [
      '500.1. A turn runs through untap, upkeep and draw, a main phase, combat, a second main phase, and its end.',
    ],
    '508. Declare Attackers Step': [
      '508.1. The player whose turn it is taps the creatures that attack, and says whom or what each one attacks.',
    ],
    '509. Declare Blockers Step': [
      '509.1. Each untapped creature of the defender may block one attacker. Several may block the same one.',
    ],
    '510. Combat Damage Step': [
      '510.2. All combat damage is dealt at once. Damage stays on a creature until the turn ends.',
    ],
  },
  '6. Spells, Abilities, and Effects': {
    '601. Casting Spells': [
      '601.2. To cast a spell, put it on the stack, choose its modes and targets, and pay for it.',
    ],
    '602. Activated Abilities': [
      '602.1. An activated ability has its cost before a colon and its effect behind it.',
    ],
    '603. Triggered Abilities': [
      '603.1. An ability that starts with "when", "whenever" or "at" goes on the stack by itself once its event has happened.',
    ],
  },
  '7. Additional Rules': {
    '701. Keyword Actions': [
      '701.1. Some verbs, such as destroy, exile, mill, sacrifice and scry, have a fixed meaning, which the glossary gives.',
    ],
    '702. Keyword Abilities': [
      '702.2. Deathtouch: any damage that this source deals to a creature is enough to destroy it.',
      '702.4. Double strike: this creature deals combat damage twice, with the first strikers and again with the rest.',
      '702.7. First strike: this creature deals its combat damage before creatures without first strike do.',
      '702.9. Flying: only creatures with flying or reach can block this creature.',
      '702.10. Haste: this creature can attack and pay {T} as soon as you control it.',
      '702.15. Lifelink: you gain as much life as this source deals damage.',
      '702.19. Trample: damage that the blockers cannot absorb carries over.',
      '702.19b Only what is left after lethal damage to every blocker may go to the player or permanent under attack.',
      '702.20. Vigilance: this creature attacks without tapping.',
    ],
    '704. State-Based Actions': [
      '704.5. Before anyone gets priority, creatures with lethal damage or no toughness and planeswalkers without loyalty go to the graveyard, as do all but one of your legendary permanents of the same name.',
    ],
  },
  '8. Multiplayer Rules': {
    '800. General': ['800.4. A player who leaves the game takes along every card that they own.'],
  },
  '9. Casual Variants': {
    '903. Commander': [
      '903.5. A deck has exactly one hundred cards, its commander included, and no name twice except basic lands. All of them stay within the color identity of the commander.',
      '903.7. Everyone begins at 40 life.',
      '903.8. Casting a commander from the command zone costs {2} more for each earlier time.',
      '903.10. You lose once a single commander has dealt you 21 combat damage.',
    ],
  },
};
