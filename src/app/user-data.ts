// Imported only on demand, by `AppStartup`: none of these services belongs to the first load.
import type { Injector } from '@angular/core';
import { CollectionService } from '#collection/core';
import { DecksService } from '#decks/core';
import { UnsentTournaments } from './unsent-tournaments';

/** Creates the services that from then on sync the user's lists with the account. */
export function startUserData(injector: Injector): void {
  injector.get(DecksService);
  injector.get(CollectionService);
  injector.get(UnsentTournaments);
}
