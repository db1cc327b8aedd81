/*
 * Lists decks or binders as one button row each and hands the clicked item to `SearchNavigation`.
 * The place of the match decides the two lines of text. A match in the name is shown as an excerpt
 * on the first line, with the description below it. A match elsewhere, such as in `tags`, leaves
 * the name plain and puts the excerpt on the second line, which stays empty when there is no
 * match.
 */
import { Component, inject, input } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { CardSymbolComponent } from '#cards/components';
import { MatchExcerptComponent } from '#decks/components';
import { DayPipe } from '#ui';
import type { ItemEntry } from '../global-search-state';
import { SearchNavigation } from '../search-navigation';

/** Decks or binders among the results, each with the text in which the term was found. */
@Component({
  selector: 'app-item-rows',
  imports: [CardSymbolComponent, DayPipe, IonItem, MatchExcerptComponent],
  template: `
    @for (item of items(); track item.id) {
      @let match = item.match;
      <ion-item button detail="true" lines="none" (click)="navigation.viewItem(item)">
        <div class="label">
          <div class="name q-name q-cut">
            @if (match && match.location === 'name') {
              <qv-match-excerpt [match]="match" />
            } @else {
              {{ item.name }}
            }
          </div>
          <div class="second q-cut">
            @if (match?.location === 'name') {
              {{ item.description }}
            } @else if (match) {
              <qv-match-excerpt [match]="match" />
            }
          </div>
        </div>
        <div slot="end" class="end second">
          {{ item.date | day }}
          <qv-card-symbol [colors]="item.colors" [size]="16" />
        </div>
      </ion-item>
    }
  `,
  styles: `
    ion-item {
      --min-height: 56px;
      --padding-start: var(--q-4);
      --inner-padding-end: var(--q-2);
      --border-radius: var(--q-round-m);
    }
    ion-item + ion-item {
      border-top: 1px solid var(--q-line);
    }
    .label {
      flex: 1;
      min-width: 0;
    }
    .name {
      font-size: var(--q-name-s);
    }
    .second {
      color: var(--q-text-2);
      font-size: var(--q-type-small);
    }
    .end {
      display: flex;
      align-items: center;
      gap: var(--q-2);
      margin-inline: var(--q-2) var(--q-1);
    }
  `,
})
export class ItemRowsComponent {
  /**
   * Rows are tracked by `id`, so an item that is still there in the next result keeps its element.
   * Ids must be unique within one list, because Angular can't tell rows with the same key apart.
   */
  readonly items = input.required<readonly ItemEntry[]>();

  protected readonly navigation = inject(SearchNavigation);
}
