// Imported only on demand, by `AppStartup`: none of these services belongs to the first load.
import type { Injector } from '@angular/core';
import { CollectionService } from '#collection/core';
import { DecksService } from '#decks/core';
import { UnsentTournaments } from './unsent-tournaments';

/** Creates the services that from then on sync the user's lists with the account. */
export async function startUserData(injector: Injector): Promise<void> {
  const [decks, collection] = [injector.get(DecksService), injector.get(CollectionService)];
  injector.get(UnsentTournaments);

  const isMoving = [decks, collection].some(({ query }) =>
    query.ui.getAll().some(({ pendingEdits }) => pendingEdits?.length),
  );
  if (!isMoving) return;
  // A move was cut off halfway. Its cards have come to one list, and have not left the other.
  const { MoveSaver } = await import('#collection/actions');
  injector.get(MoveSaver);
  // It goes on with each run, and the first may have ended before it was there.
  void collection.syncBinders();
}
