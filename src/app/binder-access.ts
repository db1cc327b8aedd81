import type { Injector } from '@angular/core';
import type { BinderAccess } from '#cards/components';
import { BinderPickerService } from '#collection/actions';
import { type Binder, CollectionService } from '#collection/core';

/** Lends the binders to the set menus, whose area lies below the collection. */
export function binderAccess(injector: Injector): BinderAccess {
  const collection = injector.get(CollectionService);
  return {
    chooseBinder: (request) => injector.get(BinderPickerService).chooseBinder(request),
    getBinder: (id) => collection.query.getEntity(id),
    updateBinder: (fields) => collection.updateBinder(fields as Binder),
  };
}
