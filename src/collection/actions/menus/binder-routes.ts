import type { Nil } from '#util';

type Segments = string | Nil | readonly (string | Nil)[];

/** The path of a binder's details page, in the detail outlet. */
export function getEditDetailsRoute(id: string, segments?: Segments): string[] {
  return routeOf('edit-details', id, segments);
}

/** The path of a binder's tools page, in the detail outlet. */
export function getToolsRoute(id: string, segments?: Segments): string[] {
  return routeOf('binder-tools', id, segments);
}

function routeOf(page: string, id: string, segments: Segments): string[] {
  return ['collection', page, id, ...[segments].flat().flatMap((segment) => segment || [])];
}
