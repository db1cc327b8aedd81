// Imported only on demand, by `AppStartup`: neither service belongs to the first load.
import type { Injector } from '@angular/core';
import { CollectionService } from '#collection/core';
import { DecksService } from '#decks/core';

/** From their creation on, these keep the user's decks and binders in step with the account. */
export function startUserData(injector: Injector): void {
  injector.get(DecksService);
  injector.get(CollectionService);
}
