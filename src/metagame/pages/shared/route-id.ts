import { inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { map } from 'rxjs';

/** The route parameter "id"; null on a page that was opened without one. */
export function routeId(): Signal<string | null> {
  const { paramMap, snapshot } = inject(ActivatedRoute);
  // In Ionic's outlet the parameters emit only once the page has been made.
  return toSignal(paramMap.pipe(map((params) => params.get('id'))), {
    initialValue: snapshot.paramMap.get('id'),
  });
}
