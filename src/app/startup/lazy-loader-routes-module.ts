import type { Routes } from '@angular/router';

/** The pages of the hidden loader outlet. */
export const LazyLoaderRoutesModule: Routes = [
  {
    path: 'init',
    loadChildren: async () =>
      (await import('./startup-initializer-module')).StartupInitializerModule,
  },
];
