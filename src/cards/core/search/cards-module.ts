/*
 * Sets up the `Cards` back-end area and exports its options and address.
 */
import { backEndArea } from '#core';

export const CardsModule = backEndArea('Cards');
export const CardsForRootOptions = CardsModule.options;
export const CardsServiceAddress = CardsModule.address;
