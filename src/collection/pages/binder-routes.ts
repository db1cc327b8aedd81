/** The commands of the detail outlet that open the pages beside a binder. */
export const BINDER_ROUTES = {
  add: ['collection', 'binder-add'],
  details: (id: string, ...segment: [] | ['changes']) => [
    'collection',
    'edit-details',
    id,
    ...segment,
  ],
  stats: (id: string) => ['collection', 'binder-stats', id],
  tools: (id: string) => ['collection', 'binder-tools', id],
};
