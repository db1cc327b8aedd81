import type { Routes } from '@angular/router';
import { CardsDetailPage } from './cards-detail-page';

export const CardsDetailPageModule: Routes = [
  'deck/:deckId/:zone/:cardId',
  'deck/:deckId/:zone/:setcode/:number/:name',
  ':setcode/:number/:name',
  '',
].map((path) => ({ path, component: CardsDetailPage }));
