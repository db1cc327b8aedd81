import type { Route, Routes } from '@angular/router';
import { CardsDetailPage } from './cards-detail-page';

const details = (path: string): Route => ({ path, component: CardsDetailPage });
const rating = (path: string): Route => ({
  path,
  loadChildren: () =>
    import('../synergy/cards-synergy-add-page-module').then((m) => m.CardsSynergyAddPageModule),
});

/** The order matters: "deck/…/synergy" would also pass for a set code, a number and a name. */
export const CardsDetailPageModule: Routes = [
  details('deck/:deckId/:zone/:cardId'),
  details('deck/:deckId/:zone/:setcode/:number/:name'),
  rating('deck/:deckId/synergy'),
  rating('deck/:deckId/:zone/:cardId/synergy'),
  rating(':setcode/:number/:name/synergy'),
  details(':setcode/:number/:name'),
  details(''),
];
