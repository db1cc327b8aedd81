/**
 * Supplies the red cards of the sample catalogue as text, one card to a line, which sampleCards
 * has parsed, sorted by name and printed. Krenko's cost cell "2 R R" becomes {2}{R}{R} with mana
 * value 4, and each "~" in the text becomes "Krenko", the name up to its comma. The words "Goblin
 * token" must stand together, since linkParts finds the tokens a card makes by that phrase. Prices
 * do more than show a sum: below 0.2 a card becomes legal in penny, and above 3 it is likelier to
 * get a masters printing. Names are hashed into identifiers, so renaming a card changes them.
 */
export const RED = `
Goblin Guide | R | Creature — Goblin Scout | 2/2 | r 2.9 | Haste; Each time ~ attacks, the defending player shows their top card and takes it if it is a land.
Monastery Swiftspear | R | Creature — Human Monk | 1/2 | c 0.4 | Haste; Prowess
Ragavan, Nimble Pilferer | R | Legendary Creature — Monkey Pirate | 2/1 | m 43 | When ~ deals combat damage to a player, create a Treasure token and exile their top card, which you may cast this turn.; Dash {1}{R}
Grim Lavamancer | R | Creature — Human Wizard | 1/1 | r 0.5 | {R}, {T}, Exile two cards of your graveyard: 2 damage to any target.
Mogg Fanatic | R | Creature — Goblin | 1/1 | c 0.2 | Sacrifice ~: 1 damage to any target.
Raging Goblin | R | Creature — Goblin Berserker | 1/1 | c 0.1 | Haste
Skirk Prospector | R | Creature — Goblin | 1/1 | c 0.3 | Sacrifice a Goblin: Add {R}.
Goblin Bushwhacker | R | Creature — Goblin Warrior | 1/1 | c 1.7 | Kicker {R}; If it enters kicked, your creatures have +1/+0 and haste this turn.
Young Pyromancer | 1 R | Creature — Human Shaman | 2/1 | u 0.4 | Each instant or sorcery you cast creates an Elemental token, 1/1 and red.
Eidolon of the Great Revel | R R | Enchantment Creature — Spirit | 2/2 | r 2 | ~ deals 2 damage to each player who casts a spell of mana value 3 or less.
Goblin Piledriver | 1 R | Creature — Goblin Warrior | 1/2 | r 1.8 | Protection from blue; While attacking, ~ has +2/+0 for every other Goblin that attacked with it.
Kiln Fiend | 1 R | Creature — Elemental Beast | 1/2 | c 0.2 | Each instant or sorcery you cast gives ~ +3/+0 until end of turn.
Goblin Instigator | 1 R | Creature — Goblin Rogue | 1/1 | c 0.2 | When ~ enters, create a Goblin token, 1/1 and red.
Goblin Chieftain | 1 R R | Creature — Goblin | 2/2 | r 4.1 | Haste; Your other Goblins have +1/+1 and haste.
Goblin Matron | 2 R | Creature — Goblin | 1/1 | c 0.4 | When ~ enters, you may search your library for a Goblin card and take it into your hand.
Goblin Warchief | 1 R R | Creature — Goblin Warrior | 2/2 | u 0.4 | Your Goblins have haste and cost {1} less to cast.
Guttersnipe | 2 R | Creature — Goblin Shaman | 2/2 | c 0.2 | Each instant or sorcery you cast makes ~ deal 2 damage to every opponent.
Ball Lightning | R R R | Creature — Elemental | 6/1 | r 0.9 | Trample, haste; Sacrifice ~ in the end step.
Seasoned Pyromancer | 1 R R | Creature — Human Shaman | 2/2 | m 6 | When ~ enters, discard two cards and draw two. Create an Elemental token, 1/1 and red, for each nonland card discarded.
Krenko, Mob Boss | 2 R R | Legendary Creature — Goblin Warrior | 3/3 | r 3.9 | {T}: Create a Goblin token, 1/1 and red, for each Goblin you have.
Hill Giant | 3 R | Creature — Giant | 3/3 | c 0.05 |
Flametongue Kavu | 3 R | Creature — Kavu | 4/2 | u 0.2 | ~ deals 4 damage to target creature when it enters.
Hellrider | 2 R R | Creature — Devil | 4/3 | r 0.6 | Haste; For each creature of yours that attacks, ~ deals 1 damage to whom it attacks.
Siege-Gang Commander | 3 R R | Creature — Goblin | 2/2 | r 0.4 | When ~ enters, create three Goblin tokens, 1/1 and red.; {1}{R}, Sacrifice a Goblin: 2 damage to any target.
Glorybringer | 3 R R | Creature — Dragon | 4/4 | r 0.7 | Flying, haste; Exert ~ as it attacks to deal 4 damage to target opposing non-Dragon creature.
Shivan Dragon | 4 R R | Creature — Dragon | 5/5 | r 0.3 | Flying; {R}: +1/+0 until end of turn.
Inferno Titan | 4 R R | Creature — Giant | 6/6 | m 0.8 | {R}: +1/+0 until end of turn.; Each time ~ enters or attacks, divide 3 damage among up to three targets.
Lightning Bolt | R | Instant | | c 1.2 | ~ deals 3 damage to any target.
Shock | R | Instant | | c 0.05 | ~ deals 2 damage to any target.
Pyroblast | R | Instant | | c 5.5 | Counter target blue spell, or destroy target blue permanent.
Abrade | 1 R | Instant | | c 0.2 | Destroy target artifact, or deal 3 damage to target creature.
Lightning Strike | 1 R | Instant | | c 0.1 | ~ deals 3 damage to any target.
Searing Blaze | R R | Instant | | c 0.8 | ~ deals 1 damage to target player and to one of their creatures, or 3 to each if a land of yours entered this turn.
Thrill of Possibility | 1 R | Instant | | c 0.1 | To cast this, also discard a card.; Draw two cards.
Chaos Warp | 2 R | Instant | | r 0.6 | Target permanent is shuffled into its owner's library. If their top card is then a permanent, it enters.
Fireblast | 4 R R | Instant | | c 0.7 | Instead of its mana cost, you may sacrifice two Mountains.; ~ deals 4 damage to any target.
Lava Spike | R | Sorcery — Arcane | | c 1.5 | ~ deals 3 damage to target player or planeswalker.
Chain Lightning | R | Sorcery | | c 0.6 | ~ deals 3 damage to any target. Whoever was hit may pay {R}{R} to copy it and aim anew.
Faithless Looting | R | Sorcery | | c 0.5 | Draw two cards, then discard two.; Flashback {2}{R}
Fireball | X R | Sorcery | | u 0.1 | Divide X damage evenly among any targets, paying {1} more for each after the first.
Dragon Fodder | 1 R | Sorcery | | c 0.1 | Create two Goblin tokens, 1/1 and red.
Pyroclasm | 1 R | Sorcery | | u 0.3 | ~ deals 2 damage to every creature.
Rift Bolt | 2 R | Sorcery | | c 0.4 | ~ deals 3 damage to any target.; Suspend 1—{R}
Stone Rain | 2 R | Sorcery | | c 0.2 | Destroy target land.
Wheel of Fortune | 2 R | Sorcery | | r 290 | Every player trades their hand for seven new cards.
Blasphemous Act | 8 R | Sorcery | | r 2.4 | This costs {1} less for every creature on the battlefield.; ~ deals 13 damage to every creature.
Impact Tremors | 1 R | Enchantment | | c 2.1 | Each creature of yours that enters makes ~ deal 1 damage to every opponent.
Goblin Bombardment | 1 R | Enchantment | | r 3 | Sacrifice a creature: 1 damage to any target.
Blood Moon | 2 R | Enchantment | | r 7.5 | Nonbasic lands are Mountains.
Chandra, Torch of Defiance | 2 R R | Legendary Planeswalker — Chandra | 4 | m 4.2 | +1: Exile your top card. Cast it, or deal 2 damage to every opponent.; +1: Add {R}{R}.; −3: 4 damage to target creature.; −7: You get an emblem that deals 5 damage for each spell you cast.
Goblin King | 1 R R | Creature — Goblin | 2/2 | r 2.8 | All other Goblins have +1/+1 and mountainwalk.
Act of Treason | 2 R | Sorcery | | c 0.05 | Target creature is yours this turn, untapped and with haste.
Lava Axe | 4 R | Sorcery | | c 0.05 | ~ deals 5 damage to target player or planeswalker.
Goblin Piker | 1 R | Creature — Goblin Warrior | 2/1 | c 0.05 |
`;
