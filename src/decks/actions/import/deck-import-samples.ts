/*
 * Holds the examples of what a decklist may look like. The placeholder embeds the text sample, so
 * a change to that shows in the guide too.
 */
import { DEK_SAMPLE } from '#decks/components';

export const TEXT_SAMPLE = `4 Goblin Guide
4 Monastery Swiftspear
4 Lightning Bolt
4 Lava Spike
4 Boros Charm
12 Mountain

sideboard:
2 Path to Exile
1 Pithing Needle

ideas:
2 Lightning Helix
1 Sol Ring`;

/**
 * CSV fields may stay empty but keep their commas, and a name with a comma needs quotes.
 */
export const DECK_IMPORT_PLACEHOLDER = `

Paste .txt or .dek text here. Please read the 'Guide' for detailed instructions.

==OPTIONS==

TEXT FILE:
${TEXT_SAMPLE}

DEK FILE:
Paste an MTGO .dek file using the following format:
${DEK_SAMPLE}

CSV FILE:
Paste a .csv (comma separated value) file:
QUANTITY,"NAME",SETCODE,"SETNAME",ID,ZONE
---------------------
1,"Volcanic Island",leb,"Limited Edition Beta",,main
4,"Hangarback Walker",ori,"Magic Origins",,main
2,"Jace, the Mind Sculptor",WWK,,,main
10,Island,,,,main
4,"Invasive Surgery",,,,sb
1,"Pithing Needle",,,,sb
`;
