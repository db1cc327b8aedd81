/**
 * Holds sample cards as text, one to a line, with six fields between bars: name, mana cost, type
 * line, power/toughness or loyalty, a letter with a number, and rules text. A field without a
 * value keeps its place: Murder has an empty fourth field, and Walking Corpse ends after its last
 * bar. In the rules text ~ stands for the card's own name and a semicolon parts one ability from
 * the next, so Gravecrawler has two, while sentences of one ability are parted by full stops.
 * Costs are symbols with spaces between them, as in 1 B/P B/P, but rules text puts them in braces.
 */
export const BLACK = `
Gravecrawler | B | Creature — Zombie | 2/1 | r 2.6 | ~ can't block.; While you have a Zombie, you may cast ~ from your graveyard.
Viscera Seer | B | Creature — Vampire Wizard | 1/1 | c 0.6 | Sacrifice a creature: Scry 1.
Typhoid Rats | B | Creature — Rat | 1/1 | c 0.1 | Deathtouch
Carrion Feeder | B | Creature — Zombie | 1/1 | c 2 | ~ can't block.; Sacrifice a creature: ~ gets a +1/+1 counter.
Diregraf Ghoul | B | Creature — Zombie | 2/2 | u 0.1 | ~ enters tapped.
Death's Shadow | B | Creature — Avatar | 13/13 | r 3.7 | ~ gets -1/-1 for each life you have.
Black Knight | B B | Creature — Human Knight | 2/2 | u 0.3 | First strike; Protection from white
Dark Confidant | 1 B | Creature — Human Wizard | 2/1 | m 9 | In your upkeep, show your top card, take it into your hand and lose life equal to its mana value.
Blood Artist | 1 B | Creature — Vampire | 0/1 | u 1.9 | Each time any creature dies, target player loses 1 life and you gain 1 life.
Reassembling Skeleton | 1 B | Creature — Skeleton Warrior | 1/1 | u 0.2 | {1}{B}: ~ returns from your graveyard to the battlefield, tapped.
Orcish Bowmasters | 1 B | Creature — Orc Archer | 1/1 | r 39 | Flash; When ~ enters, and for each extra card an opponent draws, it deals 1 damage to any target and you amass Orcs 1.
Gifted Aetherborn | B B | Creature — Aetherborn Vampire | 2/3 | u 0.5 | Deathtouch, lifelink
Vault Skirge | 1 B/P | Artifact Creature — Phyrexian Imp | 1/1 | c 0.4 | Flying, lifelink
Vampire Nighthawk | 1 B B | Creature — Vampire Shaman | 2/3 | u 0.2 | Flying, deathtouch, lifelink
Hypnotic Specter | 1 B B | Creature — Specter | 2/2 | r 1.2 | Flying; An opponent damaged by ~ discards a card at random.
Chittering Rats | 1 B B | Creature — Rat | 2/2 | c 0.4 | When ~ enters, a card of target opponent's hand, of their choice, goes on top of their library.
Relentless Rats | 1 B B | Creature — Rat | 2/2 | c 2.3 | ~ gets +1/+1 for every other creature of its name.; A deck can have any number of cards named ~.
Royal Assassin | 1 B B | Creature — Human Assassin | 1/1 | r 0.8 | {T}: Destroy target tapped creature.
Sheoldred, the Apocalypse | 2 B B | Legendary Creature — Phyrexian Praetor | 4/5 | m 74 | Deathtouch; You gain 2 life for each card you draw, and opponents lose 2 life for each card they draw.
Gravedigger | 3 B | Creature — Zombie | 2/2 | c 0.05 | When ~ enters, you may take target creature card from your graveyard into your hand.
Ravenous Chupacabra | 2 B B | Creature — Beast Horror | 2/2 | u 0.3 | When ~ enters, destroy target opposing creature.
Gray Merchant of Asphodel | 3 B B | Creature — Zombie | 2/4 | c 0.7 | When ~ enters, each opponent loses life equal to your devotion to black, and you gain all that life.
Sengir Vampire | 3 B B | Creature — Vampire | 4/4 | u 0.1 | Flying; ~ gets a +1/+1 counter each time a creature that it damaged this turn dies.
Grave Titan | 4 B B | Creature — Giant | 6/6 | m 5 | Deathtouch; Each time ~ enters or attacks, create two Zombie tokens, 2/2 and black.
Gurmag Angler | 6 B | Creature — Zombie Fish | 5/5 | c 0.2 | Delve
Griselbrand | 4 B B B B | Legendary Creature — Demon | 7/7 | m 8 | Flying, lifelink; Pay 7 life: Draw seven cards.
Dark Ritual | B | Instant | | c 3.9 | Add {B}{B}{B}.
Fatal Push | B | Instant | | u 2.2 | Destroy target creature of mana value 2 or less, or of 4 or less if one of your permanents left the battlefield this turn.
Vampiric Tutor | B | Instant | | m 48 | Lose 2 life. Search your library for a card and shuffle the rest beneath it.
Disfigure | B | Instant | | c 0.1 | Target creature gets -2/-2 until end of turn.
Doom Blade | 1 B | Instant | | c 0.2 | Destroy target nonblack creature.
Go for the Throat | 1 B | Instant | | u 0.7 | Destroy target nonartifact creature.
Deadly Dispute | 1 B | Instant | | c 0.9 | To cast this, also sacrifice an artifact or creature.; Draw two cards. Create a Treasure token.
Dismember | 1 B/P B/P | Instant | | u 2.7 | Target creature gets -5/-5 until end of turn.
Murder | 1 B B | Instant | | c 0.05 | Destroy target creature.
Thoughtseize | B | Sorcery | | r 10 | See target player's hand and choose a nonland card for them to discard. You lose 2 life.
Duress | B | Sorcery | | c 0.1 | See target opponent's hand and choose a card, neither creature nor land, for them to discard.
Reanimate | B | Sorcery | | r 7 | Target creature card in any graveyard enters under your control. It costs you life equal to its mana value.
Demonic Tutor | 1 B | Sorcery | | m 46 | Search your library for a card, take it into your hand and shuffle.
Hymn to Tourach | B B | Sorcery | | u 0.9 | Two cards of target player's hand, picked at random, are discarded.
Sign in Blood | B B | Sorcery | | c 0.3 | Target player loses 2 life and draws two cards.
Toxic Deluge | 2 B | Sorcery | | r 6 | To cast this, also pay X life.; Every creature gets -X/-X until end of turn.
Damnation | 2 B B | Sorcery | | r 15 | Destroy all creatures, with no regeneration.
Exsanguinate | X B B | Sorcery | | u 2.5 | Each opponent loses X life, and you gain all that life.
Bitterblossom | 1 B | Kindred Enchantment — Faerie | | m 24 | In your upkeep, lose 1 life and create a Faerie token, 1/1 and black, with flying.
Animate Dead | 1 B | Enchantment — Aura | | u 6.5 | Enchant creature card in a graveyard; It returns under your control with -1/-0, and is sacrificed when ~ leaves.
Phyrexian Arena | 1 B B | Enchantment | | r 3.3 | In your upkeep, lose 1 life and draw a card.
Liliana of the Veil | 1 B B | Legendary Planeswalker — Liliana | 3 | m 14 | +1: Every player discards a card.; −2: Target player sacrifices a creature.; −6: Split target player's permanents into two piles. They sacrifice one.
Mind Rot | 2 B | Sorcery | | c 0.05 | Target player discards two cards.
Walking Corpse | 1 B | Creature — Zombie | 2/2 | c 0.05 |
Night's Whisper | 1 B | Sorcery | | c 1.1 | Draw two cards and lose 2 life.
Child of Night | 1 B | Creature — Vampire | 2/1 | c 0.05 | Lifelink
`;
