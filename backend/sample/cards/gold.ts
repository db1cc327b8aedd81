/**
 * Supplies the cards whose cost names two or more colours, as text with one card per line and six
 * columns parted by bars. A slash joins the halves of a hybrid symbol, and spaces part the
 * symbols. Kitchen Finks, 1 G/W G/W, thus has three symbols and a mana value of 3, while Deathrite
 * Shaman, B/G, is two colours in a single symbol, so counting symbols does not count colours. The
 * order of colours varies between rows, as in W W U and G W U B. Modal cards put each mode after a
 * semicolon with a bullet, so the modes of Boros Charm are parted just as separate abilities are
 * elsewhere.
 */
export const GOLD = `
Lightning Helix | R W | Instant | | u 0.5 | ~ deals 3 damage to any target. Gain 3 life.
Boros Charm | R W | Instant | | u 1.9 | Choose one —; • 4 damage to target player or planeswalker.; • Your permanents have indestructible this turn.; • Target creature has double strike this turn.
Aurelia, the Warleader | 2 R R W W | Legendary Creature — Angel | 3/4 | m 9 | Flying, vigilance, haste; After ~'s first attack of a turn, untap your creatures and fight another combat phase.
Supreme Verdict | 1 W W U | Sorcery | | r 2.3 | This can't be countered.; Destroy all creatures.
Sphinx's Revelation | X W U U | Instant | | m 1.4 | Draw X cards and gain X life.
Teferi, Hero of Dominaria | 3 W U | Legendary Planeswalker — Teferi | 4 | m 7 | +1: Draw a card, and untap two lands in the end step.; −3: Target nonland permanent goes third from the top of its library.; −8: You get an emblem that exiles an opposing permanent for each card you draw.
Baleful Strix | U B | Artifact Creature — Bird | 1/1 | r 1.5 | Flying, deathtouch; Draw a card when ~ enters.
Psychatog | 1 U B | Creature — Atog | 1/2 | u 0.3 | Discard a card, or exile two of your graveyard: +1/+1 until end of turn.
Terminate | B R | Instant | | c 0.5 | Destroy target creature, with no regeneration.
Kolaghan's Command | 1 B R | Instant | | r 2 | Choose two —; • Take a creature card from your graveyard.; • Target player discards a card.; • Destroy target artifact.; • 2 damage to any target.
Bloodbraid Elf | 2 R G | Creature — Elf Berserker | 3/2 | u 0.3 | Haste; Cascade
Manamorphose | 1 R/G | Instant | | c 3.2 | Add two mana in any combination of colors, then draw a card.
Kitchen Finks | 1 G/W G/W | Creature — Ouphe | 3/2 | u 0.4 | Gain 2 life when ~ enters.; Persist
Qasali Pridemage | G W | Creature — Cat Wizard | 2/2 | c 0.2 | Exalted; {1}, Sacrifice ~: Destroy target artifact or enchantment.
Vindicate | 1 W B | Sorcery | | r 0.9 | Destroy target permanent.
Lurrus of the Dream-Den | 1 W/B W/B | Legendary Creature — Cat Nightmare | 3/2 | r 1.6 | Companion — No permanent card of your starting deck has a mana value above 2.; Lifelink; Once in each of your turns, you may cast such a card from your graveyard.
Abrupt Decay | B G | Instant | | r 1.7 | This can't be countered.; Destroy target nonland permanent of mana value 3 or less.
Deathrite Shaman | B/G | Creature — Elf Shaman | 1/2 | r 5.5 | {T}, exiling a land from a graveyard: Add one mana of any color.; {B}, {T}, exiling an instant or sorcery: Opponents lose 2 life.; {G}, {T}, exiling a creature: Gain 2 life.
Meren of Clan Nel Toth | 2 B G | Legendary Creature — Human Shaman | 3/4 | m 3 | You get an experience counter when another creature of yours dies.; In your end step, take back a creature card: onto the battlefield if you have the experience for its mana value.
Grist, the Hunger Tide | 1 B G | Legendary Planeswalker — Grist | 3 | m 4.5 | Off the battlefield, ~ is also a 1/1 Insect creature.; +1: Create a 1/1 Insect and mill a card.; −2: Sacrifice a creature to destroy target creature or planeswalker.; −5: Opponents lose 1 life for each creature in your graveyard.
Growth Spiral | G U | Instant | | c 0.3 | Draw a card, and you may put a land from your hand onto the battlefield.
Tatyova, Benthic Druid | 3 G U | Legendary Creature — Merfolk Druid | 3/3 | u 0.2 | Landfall — For each land of yours that enters, draw a card and gain 1 life.
Thrasios, Triton Hero | G U | Legendary Creature — Merfolk Wizard | 1/3 | r 19 | {4}: Scry 1 and show your top card. Put a land onto the battlefield tapped, and draw anything else.; Partner
Tymna the Weaver | 1 W B | Legendary Creature — Human Cleric | 2/2 | r 21 | Lifelink; After combat you may pay 1 life and draw a card for each opponent who took combat damage.; Partner
Electrolyze | 1 U R | Instant | | u 0.2 | Divide 2 damage among one or two targets, then draw a card.
Expressive Iteration | U R | Sorcery | | u 2.6 | Of your top three cards, one goes to your hand, one to the bottom, and one into exile, to be played this turn.
Niv-Mizzet, Parun | U U U R R R | Legendary Creature — Dragon Wizard | 5/5 | r 2.8 | This can't be countered.; Flying; Each card you draw deals 1 damage to any target, and each instant or sorcery cast draws you a card.
Siege Rhino | 1 W B G | Creature — Rhino | 4/5 | r 0.4 | Trample; When ~ enters, you gain 3 life and every opponent loses 3.
Atraxa, Praetors' Voice | G W U B | Legendary Creature — Phyrexian Angel Horror | 4/4 | m 18 | Flying, vigilance, deathtouch, lifelink; Proliferate in your end step.
Sliver Overlord | W U B R G | Legendary Creature — Sliver Mutant | 7/7 | r 34 | {3}: Take a Sliver from your library into your hand.; {3}: Gain control of target Sliver.
`;
