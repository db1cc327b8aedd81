import { inject, Injector, runInInjectionContext, Service } from '@angular/core';
import { TrackingService } from '#core';
import { PromptsService, type TourOptions, TourService } from '#ui';
import { collectionTour } from './collection-tour';
import { contentTour } from './content-tour';
import { decksTour } from './decks-tour';

const COMMON_OPTIONS = {
  backdropDismiss: true,
  themeColor: 'var(--q-lamp)',
  themeBackdropColor: '#000000',
  themeBackdropOpacity: 0.3,
  themeBackgroundColor: 'var(--q-float)',
  themeBorderColor: 'var(--q-lamp)',
  themeTextColor: 'var(--q-text)',
  themeButtonTextColor: 'var(--q-on-lamp)',
  // On a slow line a page or its data takes longer than a tour's waiting time.
  targetTimeout: 5000,
} satisfies Partial<TourOptions>;

const NO_TOUR = 'The tour could not be loaded. Please try again later.';

/** The three guided tours of the home page. Each call resolves once its tour has started. */
@Service()
export class HomeTours {
  private readonly injector = inject(Injector);
  private readonly prompts = inject(PromptsService);
  private readonly tours = inject(TourService);
  private readonly tracking = inject(TrackingService);

  startTourContent(): Promise<void> {
    return this.start('content', contentTour);
  }

  /** Says so when the tour's deck can't be loaded. */
  startTourDecks(): Promise<void> {
    return this.start('decks', decksTour);
  }

  startTourCollection(): Promise<void> {
    return this.start('collection', collectionTour);
  }

  private async start(
    label: string,
    prepare: () => TourOptions | Promise<TourOptions | undefined>,
  ): Promise<void> {
    void this.tracking.track('tour-show', { category: 'tour', label });
    const options = await runInInjectionContext(this.injector, prepare);
    if (options) this.tours.startTour({ ...COMMON_OPTIONS, ...options });
    else await this.prompts.notifyMessage({ message: NO_TOUR, color: 'danger' });
  }
}
