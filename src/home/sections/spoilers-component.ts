/*
 * Loads the card sets and the recently added cards together and offers them to the template as one
 * resource. The sets pass through the rule that picks the newest main ones, and the first of the
 * cards also gives the art for the background.
 */
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { combineLatest, map } from 'rxjs';
import { CardViewerService, SetImgComponent } from '#cards/components';
import { CardsService } from '#cards/core';
import { CardImageUrls } from '#core';
import { BackgroundImageDirective, loaded } from '#ui';
import { CardTeaserComponent } from '../teaser/card-teaser-component';
import { PlaceholderComponent } from './placeholder-component';
import { isFutureishDate, latestSpoilerSets } from './section-rules';

/** The newest sets, beside the cards that were added last. */
@Component({
  selector: 'app-spoilers',
  imports: [
    BackgroundImageDirective,
    CardTeaserComponent,
    IonButton,
    PlaceholderComponent,
    RouterLink,
    SetImgComponent,
  ],
  templateUrl: './spoilers-component.html',
  styleUrls: ['./section.css', './spoilers-component.css'],
  host: { '[class.compact]': 'compact()' },
})
export class SpoilersComponent {
  readonly compact = input(false, { transform: booleanAttribute });

  private readonly catalogue = inject(CardsService);

  protected readonly viewer = inject(CardViewerService);
  protected readonly isFutureishDate = isFutureishDate;
  protected readonly spoilers = loaded(
    rxResource({
      // `combineLatest` answers once both requests have, and fails if either does, so the section
      // has one state for both. The arrow around `latestSpoilerSets` matters: given directly,
      // `map` would pass its index, 0, as `now`, and sets released years ago would count as
      // recent.
      stream: () =>
        combineLatest({
          sets: this.catalogue.loadCardSets().pipe(map((sets) => latestSpoilerSets(sets))),
          cards: this.catalogue.loadRecentlyAddedCards(),
        }),
    }),
  );
  /**
   * While there is no value, or when no card was added, the call gets undefined in place of a
   * card.
   */
  protected readonly ambientArt = computed(() =>
    CardImageUrls.getImageURL(this.spoilers.value()?.cards[0], undefined, 'art_crop'),
  );
}
