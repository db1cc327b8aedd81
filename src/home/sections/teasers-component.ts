/*
 * Gathers what the slides show from three independent sources: the featured result, the featured
 * content and the top movers. Each has its own signal or resource, so a slow or failed one doesn't
 * hold up the others. Pictures are derived from these by computed signals, and the number of
 * slides side by side follows from the layout.
 */
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { map } from 'rxjs';
import { CardSymbolComponent, CardViewerService } from '#cards/components';
import { CardImageUrls, PlatformService } from '#core';
import { MetagameService } from '#metagame/core';
import { NamedRouterLink } from '#navigation';
import { ArticleActionsService, ContentQuery } from '#news/core';
import { signalOf } from '#platform';
import {
  BackgroundImageDirective,
  DayPipe,
  loaded,
  mediaSignal,
  TitleCasePipe,
  TourStepDirective,
} from '#ui';
import { CarouselComponent } from '../carousel/carousel-component';
import { sceneUrl } from '../scene-url';
import { CardTeaserComponent } from '../teaser/card-teaser-component';
import { PlaceholderComponent } from './placeholder-component';
import { featuredNames } from './section-rules';
import { topMovers } from './top-movers';

/** The carousel of the featured deck, the featured content and the top movers. */
@Component({
  selector: 'app-teasers',
  imports: [
    BackgroundImageDirective,
    CardSymbolComponent,
    CardTeaserComponent,
    CarouselComponent,
    DayPipe,
    IonButton,
    NamedRouterLink,
    PlaceholderComponent,
    RouterLink,
    TitleCasePipe,
    TourStepDirective,
  ],
  templateUrl: './teasers-component.html',
  styleUrls: ['./section.css', './teasers-component.css'],
})
export class TeasersComponent {
  readonly compact = input(false, { transform: booleanAttribute });

  private readonly metagame = inject(MetagameService);
  private readonly isWide = mediaSignal('>lg');

  protected readonly viewer = inject(CardViewerService);
  protected readonly actions = inject(ArticleActionsService);
  /**
   * A compact column gets 1 however wide the screen is; otherwise it is 3 on a wide screen and 2
   * below that. The carousel moves only if it has more slides than this.
   */
  protected readonly perView = computed(() => (this.compact() ? 1 : this.isWide() ? 3 : 2));
  protected readonly metagameArt = sceneUrl('metagame');
  protected readonly featuredNames = featuredNames;
  /**
   * Called in a field initializer because `topMovers` injects its services and needs that context.
   */
  protected readonly movers = topMovers();
  /**
   * Only the first item is used; a missing or empty list gives undefined.
   */
  protected readonly featuredContent = signalOf(
    inject(ContentQuery).selectFeaturedContent$.pipe(map((items) => items?.[0])),
  );
  protected readonly contentArt = computed(() =>
    PlatformService.getResizedURL(this.featuredContent()?.imageurl, { width: 640 }),
  );
  /** Null when there is none. */
  protected readonly featuredDeck = loaded(
    rxResource({
      // A missing result and a deck with an empty name both become null. "Untitled" is a name and
      // passes; `featuredNames` then puts the event's name in its place.
      stream: () =>
        this.metagame
          .loadFeaturedResult$()
          .pipe(map((featured) => (featured?.deck.name ? featured : null))),
    }),
  );
  protected readonly deckArt = computed(() => {
    const card = this.featuredDeck.value()?.deck.featuredCard;
    // The fixed scene stands in whenever no image URL comes back, so the slide has a picture even
    // for a deck without a featured card.
    return CardImageUrls.getImageURL(card, undefined, 'art_crop') ?? sceneUrl('featured-deck');
  });
}
