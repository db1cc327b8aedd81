/*
 * Holds the sample texts of the binder import: a short plain list, and a long placeholder that
 * joins it with the shared CSV and .dek samples.
 */
import { CSV_SAMPLE_ROWS, DEK_SAMPLE } from '#decks/components';

/**
 * Each line is a quantity, a space and a name.
 */
export const TEXT_SAMPLE = `6 Forest
12 Mountain
4 Lightning Bolt
2 Mindbreak Trap
1 Pithing Needle`;

/** The placeholder of the text field, and what the Sample button copies. */
export const BINDER_IMPORT_SAMPLE = `

Paste .csv or .deck text here. Please read the 'Guide' for detailed instructions.

==OPTIONS==

CSV FILE:
Use quotes around card and set names
Empty values (commas) must be provided for missing values

QUANTITY,"NAME",SETCODE,"SETNAME",FOIL,PURCHASE PRICE,RARITY,ID
${CSV_SAMPLE_ROWS}

DEK FILE:
Paste an MTGO .dek file using the following format:

${DEK_SAMPLE}

TEXT FILE:
Paste a .txt file using the following format:

${TEXT_SAMPLE}
`;
