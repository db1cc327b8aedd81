// Imported only on demand, by `AppStartup`: neither service belongs to the first load.
import type { Injector } from '@angular/core';
import { CollectionService } from '#collection/core';
import { DecksService } from '#decks/core';

/** Creates the deck and collection services, which from then on sync with the account. */
export function startUserData(injector: Injector): void {
  injector.get(DecksService);
  injector.get(CollectionService);
}
