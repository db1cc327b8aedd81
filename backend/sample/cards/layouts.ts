/** Cards of the layouts other than "normal". A line that begins with "//" is a further face. */
export const LAYOUTS: Record<string, string> = {
  split: `
Fire | 1 R | Instant | | u 0.4 | Divide 2 damage among one or two targets.
// Ice | 1 U | Instant | | | Tap target permanent, then draw a card.
Wear | 1 R | Instant | | u 1.1 | Destroy target artifact.; Fuse
// Tear | W | Instant | | | Destroy target enchantment.; Fuse`,
  adventure: `
Bonecrusher Giant | 2 R | Creature — Giant | 4/3 | r 0.7 | ~ deals 2 damage to whoever targets it with a spell.
// Stomp | 1 R | Instant — Adventure | | | ~ deals 2 damage to any target. No damage is prevented this turn.
Brazen Borrower | 1 U U | Creature — Faerie Rogue | 3/1 | m 5 | Flash; Flying; ~ blocks only fliers.
// Petty Theft | 1 U | Instant — Adventure | | | Target opposing nonland permanent returns to its owner's hand.`,
  transform: `
Delver of Secrets | U | Creature — Human Wizard | 1/1 | c 0.5 | In your upkeep you may show your top card. For an instant or sorcery, transform ~.
// Insectile Aberration | | Creature — Human Insect | 3/2 | | Flying
Huntmaster of the Fells | 2 R G | Creature — Human Werewolf | 2/2 | m 3.3 | When it enters or turns to this face, gain 2 life and create a Wolf token.; Transform it after a turn without spells.
// Ravager of the Fells | | Creature — Werewolf | 4/4 | | Trample; On turning to this face it deals 2 damage to an opponent and to one of their creatures.
Search for Azcanta | 1 U | Legendary Enchantment | | r 3.9 | Surveil 1 in your upkeep. With seven cards in your graveyard you may transform ~.
// Azcanta, the Sunken Ruin | | Legendary Land | | | {T}: Add {U}.; {2}{U}, {T}: From your top four cards take one that is neither creature nor land.`,
  battle: `
Invasion of Zendikar | 3 G | Battle — Siege | 3 | u 0.4 | When ~ enters, fetch up to two basic lands, tapped.
// Awakened Skyclave | | Creature — Elemental | 4/4 | | Vigilance, haste; It is also a land.; {T}: Add one mana of any color.`,
  modal_dfc: `
Bala Ged Recovery | 2 G | Sorcery | | u 4.1 | Take target card from your graveyard into your hand.
// Bala Ged Sanctuary | | Land | | | ~ enters tapped.; {T}: Add {G}.
Riverglide Pathway | | Land | | r 4.8 | {T}: Add {U}.
// Lavaglide Pathway | | Land | | | {T}: Add {R}.`,
  flip: `
Bushi Tenderfoot | W | Creature — Human Soldier | 1/1 | u 0.3 | Flip ~ when a creature that it damaged this turn dies.
// Kenzo the Hardhearted | | Legendary Creature — Human Samurai | 3/4 | | Double strike, bushido 2`,
  meld: `
Graf Rats | 1 B | Creature — Rat | 2/1 | c 0.1 | As your combat begins, meld ~ with your Midnight Scavengers into Chittering Host.
Midnight Scavengers | 4 B | Creature — Human Rogue | 3/3 | c 0.1 | When ~ enters, you may take a creature of mana value 3 or less from your graveyard.
Chittering Host | | Creature — Eldrazi Horror | 5/6 | c 0.1 | Haste, menace; When ~ enters, your other creatures have +1/+0 and menace this turn.`,
  saga: `
History of Benalia | 1 W W | Enchantment — Saga | | m 1.2 | I, II — Create a Knight token, 2/2 and white, with vigilance.; III — Your Knights get +2/+1 this turn.
The Eldest Reborn | 4 B | Enchantment — Saga | | u 0.3 | I — Opponents sacrifice a creature or planeswalker.; II — Opponents discard a card.; III — A creature or planeswalker of any graveyard enters on your side.`,
  class: `
Wizard Class | U | Enchantment — Class | | u 0.9 | Your hand may be of any size.; {2}{U}: Level 2; Draw two cards.; {4}{U}: Level 3; Each card you draw gives a creature of yours a +1/+1 counter.`,
  leveler: `
Student of Warfare | W | Creature — Human Knight | 1/1 | r 1.5 | Level up {W}; Level 2 to 6: 3/3 with first strike; Level 7 and up: 4/4 with double strike`,
  reversible_card: `
Zndrsplt, Eye of Wisdom | 4 U | Legendary Creature — Homunculus | 1/4 | r 6 | Flip a coin as your combat begins, until you lose. Draw a card for each flip anyone wins.
// Zndrsplt, Eye of Wisdom | 4 U | Legendary Creature — Homunculus | 1/4 | | Flip a coin as your combat begins, until you lose. Draw a card for each flip anyone wins.`,
  host: `
Adorable Kitten | W | Host Creature — Cat | 1/1 | c 0.3 | When this creature enters, gain life equal to the roll of a die.`,
  augment: `
Half-Kitten, Half- | | Creature — Cat | +1/+2 | u 0.3 | Each time you take damage,; Augment {2}{W}`,
  planar: `
Academy at Tolaria West | | Plane — Dominaria | | c 1.8 | If your hand is empty in your end step, draw seven cards.; When chaos ensues, discard your hand.`,
  scheme: `
All in Good Time | | Scheme | | c 4 | Take an extra turn after this one, in which no scheme is set in motion.`,
  vanguard: `
Gerrard | | Vanguard | | s 12 | Draw one more card in your draw step.`,
  art_series: `
Shivan Dragon | | Card | | c 0.4 |
// Shivan Dragon | | Card | | |`,
};

/** Tokens have no cost: their second column holds their colour. */
export const TOKEN_LAYOUTS: Record<string, string> = {
  token: `
Soldier | W | Token Creature — Soldier | 1/1 | c 0.1 |
Spirit | W | Token Creature — Spirit | 1/1 | c 0.1 | Flying
Monk | W | Token Creature — Monk | 1/1 | c 0.6 | Prowess
Knight | W | Token Creature — Knight | 2/2 | c 0.1 | Vigilance
Drake | U | Token Creature — Drake | 2/2 | c 0.2 | Flying
Zombie | B | Token Creature — Zombie | 2/2 | c 0.1 |
Faerie | B | Token Creature — Faerie Rogue | 1/1 | c 0.8 | Flying
Goblin | R | Token Creature — Goblin | 1/1 | c 0.2 |
Elemental | R | Token Creature — Elemental | 1/1 | c 0.2 |
Beast | G | Token Creature — Beast | 3/3 | c 0.1 |
Elephant | G | Token Creature — Elephant | 3/3 | c 0.1 |
Plant | G | Token Creature — Plant | 0/1 | c 0.2 |
Wolf | G | Token Creature — Wolf | 2/2 | c 0.1 |
Wurm | | Token Artifact Creature — Phyrexian Wurm | 3/3 | c 1.9 | Deathtouch
Treasure | | Token Artifact — Treasure | | c 0.3 | {T}, Sacrifice this: Add one mana of any color.
Clue | | Token Artifact — Clue | | c 0.1 | {2}, Sacrifice this: Draw a card.
Food | | Token Artifact — Food | | c 0.1 | {2}, {T}, Sacrifice this: Gain 3 life.`,
  double_faced_token: `
Angel | W | Token Creature — Angel | 4/4 | c 2.5 | Flying
// Demon | B | Token Creature — Demon | 5/5 | | Flying`,
  emblem: `
Elspeth, Sun's Champion Emblem | | Emblem — Elspeth | | c 1.4 | Your creatures have +2/+2 and flying.
Chandra, Torch of Defiance Emblem | | Emblem — Chandra | | c 1.6 | Each spell you cast deals 5 damage to any target.
Teferi, Hero of Dominaria Emblem | | Emblem — Teferi | | c 2 | For each card you draw, exile target opposing permanent.`,
};
