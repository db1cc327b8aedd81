/*
 * Takes options and address from one area, so they agree.
 */
import { backEndArea } from '#core';

export const DECKS_AREA = backEndArea('Decks');
export const DecksForRootOptions = DECKS_AREA.options;
export const DecksServiceAddress = DECKS_AREA.address;
