import type { Routes } from '@angular/router';

export const GALLERY_ROUTES: Routes = [
  // One line for each page.
];
