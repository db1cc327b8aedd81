/*
 * Draws one tournament as a row and reports clicks through outputs, leaving the actions to its
 * parent. Name, format and thumbnails are computed from the `tourney` input, so they follow when
 * the tournament is replaced. Deck details come from the leading participants, and the cards are
 * looked up in a map that the parent shares among the rows.
 */
import { Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { copyOutline, ellipsisVertical } from 'ionicons/icons';
import { DeckSummaryComponent } from '#cards/components';
import type { Card } from '#cards/core';
import { ListThumbnailComponent } from '#decks/components';
import { getTournamentName, type Tournament } from '#tournaments/core';
import { ElapsedPipe } from '#ui';

@Component({
  selector: 'app-tournament-row',
  imports: [DeckSummaryComponent, ElapsedPipe, IonButton, IonIcon, ListThumbnailComponent],
  template: `
    @let count = tourney().participants.length;
    <button type="button" class="main" (click)="resumed.emit()">
      <span class="thumbnails">
        @for (id of cardIds(); track $index) {
          <qv-list-thumbnail [cardId]="id" [card]="cards().get(id)" />
        }
      </span>
      <span class="text">
        <b class="q-cut">{{ name() }}</b>
        <span class="age"
          >{{ count }} participant{{ count === 1 ? '' : 's' }} -
          {{ tourney().updated | elapsed }}</span
        >
        @if (format() && narrow()) {
          <qv-deck-summary side="start" [format]="format()" />
        }
      </span>
      @if (format() && !narrow()) {
        <qv-deck-summary [format]="format()" />
      }
    </button>
    @if (!narrow() && tourney().code; as code) {
      <ion-button
        fill="clear"
        color="medium"
        title="Copy invite code"
        (click)="copyRequested.emit(code)"
      >
        {{ code }}
        <ion-icon slot="end" name="copy-outline" aria-hidden="true" />
      </ion-button>
    }
    <ion-button
      fill="clear"
      color="medium"
      [attr.aria-label]="'Actions for ' + name()"
      (click)="menuRequested.emit()"
    >
      <ion-icon slot="icon-only" name="ellipsis-vertical" aria-hidden="true" />
    </ion-button>
  `,
  styleUrl: './tournament-row-component.css',
})
export class TournamentRowComponent {
  readonly tourney = input.required<Tournament>();
  /** The featured cards of all rows, by id. */
  readonly cards = input.required<ReadonlyMap<string | undefined, Card>>();
  /**
   * Moves the deck summary below the text and leaves out the button with the invite code.
   */
  readonly narrow = input(false);

  readonly resumed = output();
  /**
   * Carries the code itself. Its button is drawn only if there is one, so the parent never gets an
   * empty value.
   */
  readonly copyRequested = output<string>();
  readonly menuRequested = output();

  protected readonly name = computed(() => getTournamentName(this.tourney()));
  /**
   * Undefined without participants or without a deck, and then no summary is drawn.
   */
  protected readonly format = computed(() => this.tourney().participants[0]?.deck?.format);
  /**
   * Holds one or two entries, and the first may be undefined. No decks give `[undefined]`, so one
   * thumbnail is still drawn, while a card of the second player alone gives `[undefined, id]`. As
   * ids can be missing or equal, the template tracks them by position.
   */
  protected readonly cardIds = computed(() => {
    const [first, second] = this.tourney().participants.map(({ deck }) => deck?.featuredCard?.id);
    return second ? [first, second] : [first];
  });

  constructor() {
    addIcons({ copyOutline, ellipsisVertical });
  }
}
