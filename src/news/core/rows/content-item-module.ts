import type { Provider } from '@angular/core';
import { SharingModule } from '#shell/services';
import { ArticleActionsService } from './article-actions-service';

/** Providers for a page that lists articles, which then has its own `ArticleActionsService`. */
export const ContentItemModule: Provider[] = [SharingModule, ArticleActionsService];
