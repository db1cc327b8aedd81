import type { Routes } from '@angular/router';
import { HomePage } from './home-page';

/** The page at "/". It comes with the shell: loaded on demand, it falls into many small files. */
export const HomePageModule: Routes = [{ path: '', pathMatch: 'full', component: HomePage }];
