/** The cards that the examples of the import guide name, beyond those of the other lists. */
export const IMPORT_EXAMPLES = `
Invasive Surgery | U | Instant | | u 0.2 | Counter target sorcery spell. With four or more card types in your graveyard, also exile every copy of it that its controller has in hand, library or graveyard.
Mindbreak Trap | 2 U U | Instant — Trap | | m 30 | ~ costs {0} if an opponent has cast at least three spells this turn.; Exile as many target spells as you like.
Hangarback Walker | X X | Artifact Creature — Construct | 0/0 | r 3 | ~ enters with X +1/+1 counters.; When ~ dies, each of those counters leaves you a flying 1/1 Thopter.; {1}, {T}: ~ gets a +1/+1 counter.
Volcanic Island | | Land — Island Mountain | | r 700 | ({T}: Add {U} or {R}.)
Alchemist's Refuge | | Land | | r 3 | {T}: Add {C}.; {G}{U}, {T}: Your spells have flash this turn.
Arch of Orazca | | Land | | r 0.6 | Ascend; {T}: Add {C}.; {5}, {T}: If you have the city's blessing, draw a card.
`;
