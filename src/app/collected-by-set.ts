import type { Injector } from '@angular/core';
import type { Observable } from 'rxjs';
import type { CollectedBySet } from '#cards/components';
import { OwnedCardsService } from '#collection/core';

/** In a file of its own, so that the collection is loaded only when a set's menu asks for it. */
export function collectedBySet(injector: Injector): Observable<CollectedBySet> {
  return injector.get(OwnedCardsService).collectedBySet$;
}
