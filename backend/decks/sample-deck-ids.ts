/** The same at every start, so that links to these decks last. */
export const SAMPLE_DECK_IDS = {
  goblins: 'dec00000-0000-4000-8000-000000000001',
  graveyard: 'dec00000-0000-4000-8000-000000000002',
  delver: 'dec00000-0000-4000-8000-000000000003',
  burn: 'dec00000-0000-4000-8000-000000000004',
  elves: 'dec00000-0000-4000-8000-000000000005',
  prowess: 'dec00000-0000-4000-8000-000000000006',
} as const;
