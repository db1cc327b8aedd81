/**
 * Lists the cards without coloured mana in their cost, one per line in six columns parted by bars.
 * A free card has 0 as its cost, as Black Lotus does, which differs from the blank cost of a land.
 * Costs are symbols parted by spaces, so X X is two symbols and 15 is one, while the same symbols
 * in rules text stand in braces. The fourth column follows the card, not the word Artifact: Sol
 * Ring leaves it blank, Smuggler's Copter has 3/3 though it is no creature on its type line, and
 * Karn Liberated has the single number 6. Loyalty costs use the long minus sign, whereas
 * Skullclamp's +1/-1 uses a plain hyphen.
 */
export const COLORLESS = `
Black Lotus | 0 | Artifact | | r 18000 | {T}, Sacrifice ~: Add three mana of any one color.
Lotus Petal | 0 | Artifact | | c 21 | {T}, Sacrifice ~: Add one mana of any color.
Ornithopter | 0 | Artifact Creature — Thopter | 0/2 | c 0.3 | Flying
Tormod's Crypt | 0 | Artifact | | u 0.3 | {T}, Sacrifice ~: Exile target player's graveyard.
Sol Ring | 1 | Artifact | | u 1.4 | {T}: Add {C}{C}.
Aether Vial | 1 | Artifact | | r 8 | In your upkeep, ~ may get a charge counter.; {T}: A creature in your hand whose mana value equals those counters enters.
Skullclamp | 1 | Artifact — Equipment | | u 5.5 | The bearer gets +1/-1, and you draw two cards when it dies.; Equip {1}
Bonesplitter | 1 | Artifact — Equipment | | c 0.1 | The bearer gets +2/+0.; Equip {1}
Sensei's Divining Top | 1 | Artifact | | r 26 | {1}: Reorder your top three cards.; {T}: Draw a card and put ~ on top of your library.
Expedition Map | 1 | Artifact | | c 1.2 | {2}, {T}, Sacrifice ~: Take a land card from your library into your hand.
Pithing Needle | 1 | Artifact | | r 0.7 | Name a card as ~ enters. Its activated abilities can't be used, mana abilities excepted.
Arcane Signet | 2 | Artifact | | c 0.5 | {T}: Add one mana of any color in your commander's color identity.
Mind Stone | 2 | Artifact | | c 0.3 | {T}: Add {C}.; {1}, {T}, Sacrifice ~: Draw a card.
Izzet Signet | 2 | Artifact | | c 0.5 | {1}, {T}: Add {U}{R}.
Golgari Signet | 2 | Artifact | | c 0.4 | {1}, {T}: Add {B}{G}.
Lightning Greaves | 2 | Artifact — Equipment | | u 6 | The bearer has haste and shroud.; Equip {0}
Swiftfoot Boots | 2 | Artifact — Equipment | | u 1.5 | The bearer has hexproof and haste.; Equip {1}
Smuggler's Copter | 2 | Artifact — Vehicle | 3/3 | r 2.5 | Flying; When ~ attacks or blocks, you may draw a card and then discard one.; Crew 1
Walking Ballista | X X | Artifact Creature — Construct | 0/0 | r 11 | ~ enters with X +1/+1 counters on it.; {4}: It gets another.; Remove one: 1 damage to any target.
Commander's Sphere | 3 | Artifact | | c 0.2 | {T}: Add one mana of any color in your commander's color identity.; Sacrifice ~: Draw a card.
Burnished Hart | 3 | Artifact Creature — Elk | 2/2 | u 0.2 | {3}, Sacrifice ~: Fetch up to two basic lands, tapped.
Solemn Simulacrum | 4 | Artifact Creature — Golem | 2/2 | r 0.5 | When ~ enters, you may fetch a basic land, tapped.; When it dies, you may draw a card.
Hedron Archive | 4 | Artifact | | u 0.2 | {T}: Add {C}{C}.; {2}, {T}, Sacrifice ~: Draw two cards.
Thought-Knot Seer | 3 C | Creature — Eldrazi | 4/4 | r 3.5 | When ~ enters, exile a nonland card of your choice from target opponent's hand. When it leaves, they draw a card.
Gilded Lotus | 5 | Artifact | | r 1.3 | {T}: Add three mana of any one color.
Wurmcoil Engine | 6 | Artifact Creature — Phyrexian Wurm | 6/6 | m 13 | Deathtouch, lifelink; When ~ dies, create two Wurm tokens, 3/3 artifacts, which share its two abilities between them.
Karn Liberated | 7 | Legendary Planeswalker — Karn | 6 | m 15 | +4: Target player exiles a card of their hand.; −3: Exile target permanent.; −14: Restart the game, with the permanents that Karn exiled on your side.
Emrakul, the Aeons Torn | 15 | Legendary Creature — Eldrazi | 15/15 | m 25 | This can't be countered, and casting it gives you an extra turn.; Flying, annihilator 6; Protection from colored spells
`;
