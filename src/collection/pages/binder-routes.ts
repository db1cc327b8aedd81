import { getEditDetailsRoute, getToolsRoute } from '#collection/actions';

/** The commands of the detail outlet that open the pages beside a binder. */
export const BINDER_ROUTES = {
  add: ['collection', 'binder-add'],
  details: getEditDetailsRoute,
  stats: (id: string) => ['collection', 'binder-stats', id],
  tools: getToolsRoute,
};
