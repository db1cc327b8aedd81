/**
 * Supplies the white cards as text in the same columns as the other colours, to be parsed into
 * designs and then printed. Spells leave the numbers cell empty, and a creature without abilities
 * ends in an empty text cell. Hybrid costs count by their leading digit, so "2/W 2/W 2/W" has mana
 * value 6. Keywords are found only near the start of a text line, which is why "; " has to part
 * them from the sentences that follow. Balance, Enlightened Tutor, Smothering Tithe and Teferi's
 * Protection are also listed by exact name in the rules of design, so their spelling must match
 * there.
 */
export const WHITE = `
Savannah Lions | W | Creature — Cat | 2/1 | c 0.1 |
Elite Vanguard | W | Creature — Human Soldier | 2/1 | c 0.1 |
Soul Warden | W | Creature — Human Cleric | 1/1 | c 1.2 | Each time another creature enters, you gain 1 life.
Thraben Inspector | W | Creature — Human Soldier | 1/2 | c 0.3 | When ~ enters, create a Clue token.
Mother of Runes | W | Creature — Human Cleric | 1/1 | u 4.5 | {T}: Choose a color. Target creature of yours has protection from it until end of turn.
Doomed Traveler | W | Creature — Human Soldier | 1/1 | c 0.1 | When ~ dies, create a Spirit token, 1/1 and white, with flying.
Healer's Hawk | W | Creature — Bird | 1/1 | c 0.3 | Flying, lifelink
Champion of the Parish | W | Creature — Human Soldier | 1/1 | r 2.4 | ~ gets a +1/+1 counter each time another Human of yours enters.
Esper Sentinel | W | Artifact Creature — Human Soldier | 1/1 | r 31 | The first time each turn that an opponent casts a noncreature spell, draw a card unless they pay mana equal to ~'s power.
Isamaru, Hound of Konda | W | Legendary Creature — Dog | 2/2 | r 1.5 |
White Knight | W W | Creature — Human Knight | 2/2 | u 0.2 | First strike; Protection from black
Thalia, Guardian of Thraben | 1 W | Legendary Creature — Human Soldier | 2/1 | r 1.8 | First strike; Each noncreature spell costs {1} more.
Stoneforge Mystic | 1 W | Creature — Kor Artificer | 1/2 | r 28 | When ~ enters, you may search your library for an Equipment card and take it into your hand.; {1}{W}, {T}: Put an Equipment from your hand onto the battlefield.
Wall of Omens | 1 W | Creature — Wall | 0/4 | u 0.4 | Defender; Draw a card when ~ enters.
Ajani's Pridemate | 1 W | Creature — Cat Soldier | 2/2 | u 0.2 | ~ gets a +1/+1 counter each time you gain life.
Kor Skyfisher | 1 W | Creature — Kor Soldier | 2/3 | c 0.2 | Flying; When ~ enters, one of your permanents returns to its owner's hand.
Selfless Spirit | 1 W | Creature — Spirit Cleric | 2/1 | r 3.1 | Flying; Sacrifice ~: Your creatures have indestructible until end of turn.
Fencing Ace | 1 W | Creature — Human Soldier | 1/1 | u 0.1 | Double strike
Flickerwisp | 1 W W | Creature — Elemental | 3/1 | u 0.4 | Flying; When ~ enters, exile another target permanent until the next end step.
Fiend Hunter | 1 W W | Creature — Human Cleric | 1/3 | u 0.3 | When ~ enters, you may exile another target creature until ~ leaves the battlefield.
Mentor of the Meek | 2 W | Creature — Human Soldier | 2/2 | r 0.5 | Each time another creature of yours with power 2 or less enters, you may pay {1} to draw a card.
Monastery Mentor | 2 W | Creature — Human Monk | 2/2 | m 3.8 | Prowess; Each noncreature spell you cast creates a Monk token, 1/1 and white, with prowess.
Restoration Angel | 3 W | Creature — Angel | 3/4 | r 0.9 | Flash; Flying; When ~ enters, you may exile target non-Angel creature of yours and return it at once.
Serra Angel | 3 W W | Creature — Angel | 4/4 | u 0.2 | Flying, vigilance
Baneslayer Angel | 3 W W | Creature — Angel | 5/5 | m 3.2 | Flying, first strike, lifelink; Protection from Demons and from Dragons
Sun Titan | 4 W W | Creature — Giant | 6/6 | m 0.8 | Vigilance; Each time ~ enters or attacks, you may return a permanent card of mana value 3 or less from your graveyard to the battlefield.
Elesh Norn, Grand Cenobite | 5 W W | Legendary Creature — Phyrexian Praetor | 4/7 | m 19 | Vigilance; Your other creatures get +2/+2, and those of your opponents get -2/-2.
Avacyn, Angel of Hope | 5 W W W | Legendary Creature — Angel | 8/8 | m 42 | Flying, vigilance, indestructible; All your other permanents have indestructible.
Swords to Plowshares | W | Instant | | u 1.6 | Exile target creature, and its controller gains as much life as it had power.
Path to Exile | W | Instant | | u 1.3 | Exile target creature. In return its controller may fetch a basic land, tapped.
Enlightened Tutor | W | Instant | | r 22 | Search your library for an artifact or enchantment card, show it, and shuffle the rest beneath it.
Ephemerate | W | Instant | | c 3.4 | Exile target creature of yours and return it at once.; Rebound
Disenchant | 1 W | Instant | | c 0.1 | Destroy target artifact or enchantment.
Raise the Alarm | 1 W | Instant | | c 0.1 | Create two Soldier tokens, 1/1 and white.
Generous Gift | 2 W | Instant | | u 0.9 | Destroy target permanent. Its controller gets an Elephant token, 3/3 and green.
Teferi's Protection | 2 W | Instant | | r 44 | Your permanents phase out. Until your next turn you have protection from everything and your life total stays as it is. Exile ~.
Lingering Souls | 2 W | Sorcery | | u 0.3 | Create two Spirit tokens, 1/1 and white, with flying.; Flashback {1}{B}
Spectral Procession | 2/W 2/W 2/W | Sorcery | | u 0.4 | Create three Spirit tokens, 1/1 and white, with flying.
Wrath of God | 2 W W | Sorcery | | r 4.2 | Destroy all creatures, with no regeneration.
Armageddon | 3 W | Sorcery | | m 9 | Destroy all lands.
Balance | 1 W | Sorcery | | m 3 | All players go down to the fewest lands, cards in hand and creatures that any of them has.
Land Tax | W | Enchantment | | m 17 | In your upkeep, if an opponent has more lands than you, you may take up to three basic land cards from your library.
Pacifism | 1 W | Enchantment — Aura | | c 0.1 | Enchant creature; It can neither attack nor block.
Rest in Peace | 1 W | Enchantment | | r 1.1 | Exile all graveyards when ~ enters.; Whatever would go to a graveyard is exiled instead.
Honor of the Pure | 1 W | Enchantment | | r 1.4 | Your white creatures get +1/+1.
Oblivion Ring | 2 W | Enchantment | | c 0.2 | When ~ enters, exile another target nonland permanent until ~ leaves the battlefield.
Ghostly Prison | 2 W | Enchantment | | u 3.6 | Attacking you costs {2} for each attacking creature.
Smothering Tithe | 3 W | Enchantment | | r 38 | Each time an opponent draws a card, create a Treasure token unless they pay {2}.
Elspeth, Sun's Champion | 4 W W | Legendary Planeswalker — Elspeth | 4 | m 4.8 | +1: Create three Soldier tokens, 1/1 and white.; −3: Destroy every creature with power 4 or more.; −7: You get an emblem that gives your creatures +2/+2 and flying.
Suntail Hawk | W | Creature — Bird | 1/1 | c 0.1 | Flying
Youthful Knight | 1 W | Creature — Human Knight | 2/1 | c 0.05 | First strike
Benalish Marshal | W W W | Creature — Human Knight | 3/3 | r 0.4 | Your other creatures get +1/+1.
Day of Judgment | 2 W W | Sorcery | | r 1.2 | Destroy all creatures.
`;
