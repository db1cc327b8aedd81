import { inject } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { catchError, of, throwError } from 'rxjs';
import { errorResponseOf } from '#core';
import { type MetagameArchetype, MetagameService } from '#metagame/core';
import { type Loaded, loaded } from '#ui';
import { routeId } from './route-id';

/** The archetype that the route names; null without an id, or if the back end doesn't know it. */
export function routedArchetype(): Loaded<MetagameArchetype | null> {
  const metagame = inject(MetagameService);
  const nullIfUnknown = (error: unknown) =>
    errorResponseOf(error)?.status === 404 ? of(null) : throwError(() => error);
  return loaded(
    rxResource<MetagameArchetype | null, string | null>({
      params: routeId(),
      stream: ({ params: id }) =>
        id
          ? metagame.loadArchetype(id, { populate: true }).pipe(catchError(nullIfUnknown))
          : of(null),
    }),
  );
}
