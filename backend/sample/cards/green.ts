export const GREEN = `
Llanowar Elves | G | Creature — Elf Druid | 1/1 | c 0.3 | {T}: Add {G}.
Elvish Mystic | G | Creature — Elf Druid | 1/1 | c 0.5 | {T}: Add {G}.
Birds of Paradise | G | Creature — Bird | 0/1 | r 7 | Flying; {T}: Add one mana of any color.
Noble Hierarch | G | Creature — Human Druid | 0/1 | r 11 | Exalted; {T}: Add {G}, {W}, or {U}.
Arbor Elf | G | Creature — Elf Druid | 1/1 | c 0.4 | {T}: Untap target Forest.
Glistener Elf | G | Creature — Phyrexian Elf Warrior | 1/1 | c 0.5 | Infect
Gilded Goose | G | Creature — Bird | 0/2 | r 0.9 | Flying; When ~ enters, and for {1}{G} and {T}, create a Food token.; {T}, Sacrifice a Food: Add one mana of any color.
Grizzly Bears | 1 G | Creature — Bear | 2/2 | c 0.05 |
Tarmogoyf | 1 G | Creature — Lhurgoyf | */1+* | m 8 | Count the card types in all graveyards: that is ~'s power, and its toughness is one more.
Elvish Visionary | 1 G | Creature — Elf Shaman | 1/1 | c 0.2 | Draw a card when ~ enters.
Sakura-Tribe Elder | 1 G | Creature — Snake Shaman | 1/1 | c 0.9 | Sacrifice ~: Search your library for a basic land card and put it onto the battlefield tapped.
Scavenging Ooze | 1 G | Creature — Ooze | 2/2 | r 0.3 | {G}: Exile target card in a graveyard. For a creature card, gain 1 life and ~ gets a +1/+1 counter.
Wall of Blossoms | 1 G | Creature — Plant Wall | 0/4 | u 0.3 | Defender; Draw a card when ~ enters.
Priest of Titania | 1 G | Creature — Elf Druid | 1/1 | c 1.6 | {T}: Add {G} for each Elf on the battlefield.
Lotus Cobra | 1 G | Creature — Snake | 2/1 | r 3.4 | Landfall — Each time a land of yours enters, add one mana of any color.
Eternal Witness | 1 G G | Creature — Human Shaman | 2/1 | u 1.7 | When ~ enters, you may take target card from your graveyard into your hand.
Elvish Archdruid | 1 G G | Creature — Elf Druid | 2/2 | r 0.7 | Your other Elves get +1/+1.; {T}: Add {G} for each Elf you control.
Reclamation Sage | 2 G | Creature — Elf Shaman | 2/1 | u 0.2 | When ~ enters, you may destroy target artifact or enchantment.
Tireless Tracker | 2 G | Creature — Human Scout | 3/2 | r 0.8 | Each time a land of yours enters, create a Clue token.; ~ gets a +1/+1 counter for each Clue you sacrifice.
Courser of Kruphix | 1 G G | Enchantment Creature — Centaur | 2/4 | r 1.1 | Your top card lies open, and you may play it if it is a land.; Gain 1 life each time a land of yours enters.
Ezuri, Renegade Leader | 1 G G | Legendary Creature — Elf Warrior | 2/2 | r 2.2 | {G}: Regenerate another target Elf.; {2}{G}{G}{G}: Your Elves have +3/+3 and trample this turn.
Giant Spider | 3 G | Creature — Spider | 2/4 | c 0.05 | Reach
Beast Whisperer | 2 G G | Creature — Elf Druid | 2/3 | r 5 | Draw a card for each creature spell you cast.
Thragtusk | 4 G | Creature — Beast | 5/3 | r 0.3 | Gain 5 life when ~ enters.; When it leaves the battlefield, create a Beast token, 3/3 and green.
Acidic Slime | 3 G G | Creature — Ooze | 2/2 | u 0.2 | Deathtouch; When ~ enters, destroy target artifact, enchantment or land.
Colossal Dreadmaw | 4 G G | Creature — Dinosaur | 6/6 | c 0.05 | Trample
Primeval Titan | 4 G G | Creature — Giant | 6/6 | m 6 | Trample; Each time ~ enters or attacks, you may fetch up to two lands, tapped.
Avenger of Zendikar | 5 G G | Creature — Elemental | 5/5 | m 2.7 | When ~ enters, create a Plant token, 0/1 and green, for each of your lands.; Landfall — Each of your Plants gets a +1/+1 counter.
Craterhoof Behemoth | 5 G G G | Creature — Beast | 5/5 | m 29 | Haste; When ~ enters, your creatures have trample and +1/+1 for each of them this turn.
Giant Growth | G | Instant | | c 0.05 | Target creature gets +3/+3 until end of turn.
Fog | G | Instant | | c 0.2 | No combat damage is dealt this turn.
Worldly Tutor | G | Instant | | r 17 | Search your library for a creature card, show it, and shuffle the rest beneath it.
Mutagenic Growth | G/P | Instant | | c 2.9 | Target creature gets +2/+2 until end of turn.
Naturalize | 1 G | Instant | | c 0.05 | Destroy target artifact or enchantment.
Heroic Intervention | 1 G | Instant | | r 10 | Your permanents have hexproof and indestructible until end of turn.
Beast Within | 2 G | Instant | | u 1 | Destroy target permanent. Its controller gets a Beast token, 3/3 and green.
Collected Company | 3 G | Instant | | r 8 | From your top six cards, put up to two creatures of mana value 3 or less onto the battlefield. The rest go to the bottom.
Green Sun's Zenith | X G | Sorcery | | r 14 | Fetch a green creature of mana value X or less onto the battlefield, then shuffle ~ into your library.
Rampant Growth | 1 G | Sorcery | | c 0.4 | Search your library for a basic land card and put it onto the battlefield tapped.
Explore | 1 G | Sorcery | | c 0.3 | Draw a card. This turn you may play one more land.
Regrowth | 1 G | Sorcery | | u 0.4 | Take target card from your graveyard into your hand.
Cultivate | 2 G | Sorcery | | c 0.5 | Search your library for up to two basic land cards. One comes into play tapped and the other goes to your hand.
Harmonize | 2 G G | Sorcery | | u 0.3 | Draw three cards.
Overrun | 2 G G G | Sorcery | | u 0.2 | Your creatures have +3/+3 and trample until end of turn.
Rancor | G | Enchantment — Aura | | c 0.9 | Enchant creature; It has +2/+0 and trample.; ~ returns to your hand when it goes from the battlefield to the graveyard.
Hardened Scales | G | Enchantment | | r 3.6 | Whenever a creature of yours gets +1/+1 counters, it gets one more.
Sylvan Library | 1 G | Enchantment | | m 23 | In your draw step you may draw two more cards. Then put back two of this turn's, or pay 4 life for each you keep.
Doubling Season | 4 G | Enchantment | | m 36 | You create twice as many tokens, and your permanents get twice as many counters.
Garruk Wildspeaker | 2 G G | Legendary Planeswalker — Garruk | 3 | m 4 | +1: Untap two target lands.; −1: Create a Beast token, 3/3 and green.; −4: Your creatures have +3/+3 and trample this turn.
Fyndhorn Elves | G | Creature — Elf Druid | 1/1 | c 0.8 | {T}: Add {G}.
Craw Wurm | 4 G G | Creature — Wurm | 6/4 | c 0.05 |
Centaur Courser | 2 G | Creature — Centaur Warrior | 3/3 | c 0.05 |
Prey Upon | G | Sorcery | | c 0.05 | Target creature of yours fights target opposing creature.
`;
