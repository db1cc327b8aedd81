import type { Routes } from '@angular/router';
import { DecklistViewPage } from './decklist-view-page';

/** The page of one deck, whose id it reads from the route parameter `id`. */
export const DecklistViewPageModule: Routes = [{ path: '', component: DecklistViewPage }];
