import { inject, type Signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { map } from 'rxjs';
import { signalOf } from '#platform';

/** The route parameter "id"; null on a page that was opened without one. */
export function routeId(): Signal<string | null> {
  return signalOf(inject(ActivatedRoute).paramMap.pipe(map((params) => params.get('id'))));
}
