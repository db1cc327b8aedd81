/**
 * Holds the blue cards of the sample data as one string, a card to a line. Each line has six
 * columns parted by a bar: name, mana cost, type line, power and toughness or loyalty, a letter
 * with a number, and rules text. Instants and sorceries leave the fourth column blank but keep its
 * bar, or the later columns would shift. In the rules text a semicolon parts abilities and modes,
 * and ~ stands for the card's own name. Braces such as {U} stay literal because only a dollar sign
 * before a brace starts a substitution. The string begins and ends with a line break, so splitting
 * it yields a blank first and last piece.
 */
export const BLUE = `
Flying Men | U | Creature — Human | 1/1 | c 0.3 | Flying
Faerie Seer | U | Creature — Faerie Wizard | 1/1 | c 0.3 | Flying; Scry 2 when ~ enters.
Hedron Crab | U | Creature — Crab | 0/2 | u 6 | Landfall — Each time a land of yours enters, target player mills three cards.
Siren Stormtamer | U | Creature — Siren Pirate Wizard | 1/1 | u 0.8 | Flying; {U}, Sacrifice ~: Counter target spell or ability aimed at you or one of your creatures.
Snapcaster Mage | 1 U | Creature — Human Wizard | 2/1 | m 16 | Flash; When ~ enters, target instant or sorcery in your graveyard has flashback for its mana cost this turn.
Augur of Bolas | 1 U | Creature — Merfolk Wizard | 1/3 | c 0.1 | When ~ enters, look at your top three cards and take an instant or sorcery from them. The rest go to the bottom.
Spellstutter Sprite | 1 U | Creature — Faerie Wizard | 1/1 | c 3.5 | Flash; Flying; When ~ enters, counter target spell whose mana value is at most your number of Faeries.
Lord of Atlantis | U U | Creature — Merfolk | 2/2 | r 4 | All other Merfolk have +1/+1 and islandwalk.
Merfolk Looter | 1 U | Creature — Merfolk Rogue | 1/1 | c 0.1 | {T}: Draw a card, then discard a card.
Thassa's Oracle | U U | Creature — Merfolk Wizard | 1/3 | r 18 | When ~ enters, you win the game if your devotion to blue is at least the size of your library. Otherwise look at that many cards and keep one on top.
Ledger Shredder | 1 U | Creature — Bird Advisor | 1/3 | r 7 | Flying; ~ connives each time a player casts their second spell of a turn.
Persistent Petitioners | 1 U | Creature — Human Advisor | 1/3 | c 1.1 | {1}, {T}: Target player mills a card.; Tap four of your Advisors: Target player mills twelve cards.; A deck can have any number of cards named ~.
Man-o'-War | 2 U | Creature — Jellyfish | 2/2 | c 0.1 | When ~ enters, target creature returns to its owner's hand.
Wind Drake | 2 U | Creature — Drake | 2/2 | c 0.05 | Flying
Vendilion Clique | 1 U U | Legendary Creature — Faerie Wizard | 3/1 | m 4.4 | Flash; Flying; When ~ enters, see target player's hand. You may put a nonland card of it on the bottom of their library, for which they draw a card.
Trinket Mage | 2 U | Creature — Human Wizard | 2/2 | c 0.3 | When ~ enters, you may search your library for an artifact of mana value 1 or less and take it into your hand.
Clone | 3 U | Creature — Shapeshifter | 0/0 | r 0.4 | ~ may enter as a copy of any creature.
Talrand, Sky Summoner | 2 U U | Legendary Creature — Merfolk Wizard | 2/2 | r 0.3 | Each instant or sorcery you cast creates a Drake token, 2/2 and blue, with flying.
Archaeomancer | 2 U U | Creature — Human Wizard | 1/2 | c 0.3 | When ~ enters, take target instant or sorcery from your graveyard into your hand.
Mulldrifter | 4 U | Creature — Elemental | 2/2 | c 0.3 | Flying; Draw two cards when ~ enters.; Evoke {2}{U}
Air Elemental | 3 U U | Creature — Elemental | 4/4 | u 0.1 | Flying
Consecrated Sphinx | 4 U U | Creature — Sphinx | 4/6 | m 27 | Flying; For each card an opponent draws, you may draw two.
Murktide Regent | 5 U U | Creature — Dragon | 3/3 | m 12 | Delve; Flying; ~ enters with a +1/+1 counter for each instant or sorcery exiled to pay for it, and gets one whenever another leaves your graveyard.
Ancestral Recall | U | Instant | | r 4200 | Target player draws three cards.
Brainstorm | U | Instant | | c 1.4 | Draw three cards. Two cards of your hand then go on top of your library.
Opt | U | Instant | | c 0.1 | Scry 1, then draw a card.
Consider | U | Instant | | c 0.5 | Surveil 1, then draw a card.
Spell Pierce | U | Instant | | c 0.2 | Counter target noncreature spell, unless {2} is paid for it.
Unsummon | U | Instant | | c 0.05 | Target creature returns to its owner's hand.
Mystical Tutor | U | Instant | | r 11 | Search your library for an instant or sorcery card, show it, and shuffle the rest beneath it.
Counterspell | U U | Instant | | c 1.5 | Counter target spell.
Mana Leak | 1 U | Instant | | c 0.2 | Counter target spell, unless {3} is paid for it.
Negate | 1 U | Instant | | c 0.1 | Counter target noncreature spell.
Remand | 1 U | Instant | | u 1.3 | Counter target spell and put it into its owner's hand. Draw a card.
Cyclonic Rift | 1 U | Instant | | m 33 | Target nonland permanent of an opponent returns to its owner's hand.; Overload {6}{U}
Fact or Fiction | 3 U | Instant | | u 0.2 | An opponent splits your top five cards into two open piles. Take one, and the other goes to your graveyard.
Cryptic Command | 1 U U U | Instant | | r 9 | Choose two —; • Counter target spell.; • Target permanent returns to its owner's hand.; • Tap all opposing creatures.; • Draw a card.
Force of Will | 3 U U | Instant | | m 61 | Instead of its mana cost, you may pay 1 life and exile a blue card from your hand.; Counter target spell.
Gitaxian Probe | U/P | Sorcery | | c 2.2 | See target player's hand, then draw a card.
Ponder | U | Sorcery | | c 2.1 | Reorder your top three cards, or shuffle. Then draw a card.
Preordain | U | Sorcery | | c 0.6 | Scry 2, then draw a card.
Divination | 2 U | Sorcery | | c 0.05 | Draw two cards.
Time Warp | 3 U U | Sorcery | | m 13 | Target player takes an extra turn after this one.
Treasure Cruise | 7 U | Sorcery | | c 0.2 | Delve; Draw three cards.
Mystic Remora | U | Enchantment | | r 8 | Cumulative upkeep {1}; For each noncreature spell an opponent casts, you may draw a card unless they pay {4}.
Rhystic Study | 2 U | Enchantment | | r 41 | For each spell an opponent casts, you may draw a card unless they pay {1}.
Propaganda | 2 U | Enchantment | | u 2.8 | Attacking you costs {2} for each attacking creature.
Control Magic | 2 U U | Enchantment — Aura | | u 0.9 | Enchant creature; It is under your control.
Jace, the Mind Sculptor | 2 U U | Legendary Planeswalker — Jace | 3 | m 21 | +2: See target player's top card and choose whether it goes to the bottom.; 0: Draw three cards and put two back on top.; −1: Target creature returns to its owner's hand.; −12: Exile target player's library. Their hand becomes the new one.
Cancel | 1 U U | Instant | | c 0.05 | Counter target spell.
Essence Scatter | 1 U | Instant | | c 0.05 | Counter target creature spell.
Mahamoti Djinn | 4 U U | Creature — Djinn | 5/6 | r 0.2 | Flying
Serum Visions | U | Sorcery | | c 0.7 | Draw a card, then scry 2.
`;
