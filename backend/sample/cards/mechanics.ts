/** Cards for which the game table has actions or a zone of their own. */
export const MECHANICS = `
Exalted Angel | 4 W W | Creature — Angel | 4/5 | r 1.5 | Flying; You gain as much life as ~ deals damage.; Morph {2}{W}{W}
Willbender | 1 U | Creature — Human Wizard | 1/2 | u 0.2 | Morph {1}{U}; When ~ turns face up, give a spell or ability that has one target a new one.
Stinkweed Imp | 2 B | Creature — Imp | 1/2 | c 0.6 | Flying; A creature that takes combat damage from ~ is destroyed.; Dredge 5
Life from the Loam | 1 G | Sorcery | | r 9 | Take up to three lands from your graveyard into your hand.; Dredge 3
Impulse | 1 U | Instant | | c 0.2 | Look at the top four cards of your library. Keep one, and put the others underneath.
Burning Wish | 1 R | Sorcery | | r 1.2 | Take a sorcery card of yours from outside the game into your hand, then exile ~.
Seasoned Buttoneer | 2 U | Creature — Vedalken Employee | 2/2 | c 0.1 | As ~ arrives, open an Attraction.
Balloon Stand | | Artifact — Attraction | | u 0.2 | Visit — Get a flying 1/1 Balloon, or sacrifice one to let a creature fly this turn.
Information Booth | | Artifact — Attraction | | u 0.2 | Visit — You draw one card.
`;
