/*
 * Declares the metagame back end area, whose address `MetagameClient` gives to `RestApi`.
 */
import { backEndArea } from '#core';

export const MetagameModule = backEndArea('Metagame');
export const MetagameServiceAddress = MetagameModule.address;
