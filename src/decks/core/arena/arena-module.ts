import { backEndArea } from '#core';

/** The back end's copy of what the user has in Arena. */
export const ArenaModule = backEndArea('Arena');
export const ArenaForRootOptions = ArenaModule.options;
