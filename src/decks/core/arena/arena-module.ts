import { inject, InjectionToken } from '@angular/core';
import { backEndArea } from '#core';

/** The back end's copy of what the user has in Arena. */
export const ArenaModule = backEndArea('Arena');
export const ArenaForRootOptions = ArenaModule.options;

export const ArenaAccountServiceAddress = arenaAddress('ArenaAccountServiceAddress');
export const ArenaCollectionServiceAddress = arenaAddress('ArenaCollectionServiceAddress');
export const ArenaDecksServiceAddress = arenaAddress('ArenaDecksServiceAddress');

function arenaAddress(name: string): InjectionToken<string> {
  return new InjectionToken(name, { factory: () => inject(ArenaModule.address) });
}
