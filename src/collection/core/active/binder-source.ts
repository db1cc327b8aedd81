import type { Observable } from 'rxjs';
import type { Binder } from '../records';

/**
 * A page that provides this beside an `ActiveBinderService` of its own has that service follow the
 * page's binder, stored or not, whichever binder another page makes the store's active one.
 */
export abstract class BinderSource {
  abstract readonly binder$: Observable<Binder>;
}
