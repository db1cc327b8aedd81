import { backEndArea } from '#core';

/** `forRoot` is needed only to point the binders at another URL than the main back end. */
export const CollectionModule = backEndArea('Collection');
export const CollectionServiceAddress = CollectionModule.address;
