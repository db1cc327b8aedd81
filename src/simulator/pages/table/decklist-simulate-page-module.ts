import type { Routes } from '@angular/router';

export const DecklistSimulatePageModule: Routes = [];
