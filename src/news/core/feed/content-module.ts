/*
 * Defines the back end's content area and exports the address that `ContentClient` uses.
 */
import { backEndArea } from '#core';

export const ContentModule = backEndArea('Content', 'legacy');
export const ContentServiceAddress = ContentModule.address;
