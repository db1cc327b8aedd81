/*
 * Loads the top Standard cards, turns them into full cards and lists the first five that are not
 * basic lands. The data passes through three stages, each reading the one before: `entries`
 * fetches the ranking, `joined` looks up its cards and `cards` filters them. While there is
 * nothing to list, a placeholder shows whether a stage failed or the result is empty, and its
 * retry starts both loading stages again.
 */
import { Component, computed, inject } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { map } from 'rxjs';
import { CardViewerService } from '#cards/components';
import { joinedCards, TOP_CARDS_ROUTE, WinningCardsListComponent } from '#metagame/components';
import { MetagameService } from '#metagame/core';
import { NamedRouterLink } from '#navigation';
import { loaded } from '#ui';
import { PlaceholderComponent } from './placeholder-component';
import { isBasic } from './section-rules';

/** More than are shown, since basic lands drop out. */
const FETCHED_CARDS = 20;

/** The cards that are played most in Standard. */
@Component({
  selector: 'app-winning-cards',
  imports: [IonButton, NamedRouterLink, PlaceholderComponent, WinningCardsListComponent],
  template: `
    <div class="heading">
      <h2>Most Winning Cards</h2>
      <ion-button size="small" color="secondary" [namedRouterLink]="listRoute">View all</ion-button>
    </div>
    @if (cards()?.length) {
      <qv-winning-cards-list
        limit="5"
        [cards]="cards()"
        (cardClicked)="viewer.viewDetails($event)"
      />
    } @else {
      <app-placeholder
        [failed]="entries.hasFailed() || joined.hasFailed()"
        [empty]="!!cards()"
        (retry)="entries.retry(); joined.retry()"
      />
    }
  `,
  styleUrl: './section.css',
  // The height includes the list's notice of sample data, which is toned down here.
  styles: ':host { --q-warn-wash: var(--q-panel); min-height: 332px }',
})
export class WinningCardsComponent {
  private readonly metagame = inject(MetagameService);

  protected readonly viewer = inject(CardViewerService);
  protected readonly listRoute = TOP_CARDS_ROUTE;
  protected readonly entries = loaded(
    rxResource({
      // A reply without a Standard list becomes an empty array, so it shows as empty and not as
      // failed.
      stream: () =>
        this.metagame
          .loadTopCards('standard')
          .pipe(map((reply) => reply['standard']?.main?.top?.slice(0, FETCHED_CARDS) ?? [])),
    }),
  );
  protected readonly joined = joinedCards(this.entries.value, {});
  /**
   * Stays undefined until the join has a value, which is how the template tells loading from
   * empty. If 20 cards arrive and 4 are basic lands, 16 remain.
   */
  protected readonly cards = computed(() => this.joined.value()?.filter((card) => !isBasic(card)));
}
