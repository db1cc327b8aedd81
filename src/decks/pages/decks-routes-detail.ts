/*
 * Maps each path to a page whose code is fetched when the path is first opened, because every
 * `import` sits inside a function. Routes with tabs worth remembering carry their own segment
 * manager, so the choice made on one page doesn't move another.
 */
import type { Routes } from '@angular/router';
import { SegmentManagerService } from '#ui';

/**
 * The pages below "decks" in the detail outlet. A segment manager that a route provides outlives
 * its page, which therefore opens on the segment that it was left on.
 */
export const DecksRoutesDetailModule: Routes = [
  {
    path: 'manage-tags',
    loadChildren: () =>
      import('./manage-tags/decks-manage-tags-page').then((m) => m.DecksManageTagsPageModule),
  },
  {
    path: 'decklist-add',
    providers: [SegmentManagerService],
    loadChildren: () => import('./add/decklist-add-page').then((m) => m.DecklistAddPageModule),
  },
  {
    path: 'decklist-clone',
    providers: [SegmentManagerService],
    // Loads the same module as "decklist-add". The id behind the path, not the path itself, makes
    // the page copy a deck. Having a separate provider keeps the segment of a copy apart from that
    // of a new deck.
    loadChildren: () => import('./add/decklist-add-page').then((m) => m.DecklistAddPageModule),
  },
  {
    path: 'edit-details',
    loadChildren: () =>
      import('./details/decklist-edit-details-page').then((m) => m.DecklistEditDetailsPageModule),
  },
  {
    path: 'edit-notes',
    loadChildren: () =>
      import('./notes/decklist-edit-notes-page').then((m) => m.DecklistEditNotesPageModule),
  },
  {
    path: 'decklist-add-cards',
    loadChildren: () =>
      import('./add-cards/decklist-add-cards-detail-page').then(
        (m) => m.DecklistAddCardsDetailPageModule,
      ),
  },
  {
    path: 'decklist-tokens',
    loadChildren: () =>
      import('./tokens/decklist-tokens-page').then((m) => m.DecklistTokensPageModule),
  },
  {
    path: 'decklist-tools',
    providers: [SegmentManagerService],
    loadChildren: () =>
      import('./tools/decklist-tools-page').then((m) => m.DecklistToolsPageModule),
  },
  {
    path: 'overview-stats',
    loadChildren: () =>
      import('./overview-stats/decks-overview-stats-page').then(
        (m) => m.DecksOverviewStatsPageModule,
      ),
  },
  {
    path: 'decklist-stats',
    loadChildren: () => import('#decks/analysis').then((m) => m.DecklistStatsPageModule),
  },
];
