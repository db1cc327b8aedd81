/*
 * Shows one deck as a link with its name, colours, date, format and size, plus a small picture of
 * its featured card. All texts derive from the `deck` input, so the row can be given another deck
 * at any time. Only the picture needs a lookup, which starts after a short delay.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { switchMap, timer } from 'rxjs';
import { CardImgComponent, CardSymbolComponent } from '#cards/components';
import { CardPopulater } from '#cards/core';
import { type Deck, getDeckName, getDeckURL, getZoneCountLabel } from '#decks/core';
import { DayPipe, TitleCasePipe } from '#ui';
import { RowActionsButtonComponent } from '../sets/row-actions-button-component';

/** Rows that only fly by look up no card. */
const LOOKUP_DELAY_MS = 100;

/** One preconstructed deck of the overview: a link to the deck, and the button of its menu. */
@Component({
  selector: 'app-precon-row',
  imports: [
    CardImgComponent,
    CardSymbolComponent,
    DayPipe,
    RouterLink,
    RowActionsButtonComponent,
    TitleCasePipe,
  ],
  template: `
    <a [routerLink]="link()" (press)="menuRequested.emit($event)">
      <span class="thumbnail" aria-hidden="true">
        @if (featured.value(); as card) {
          <qv-card-img size="avatar" fadeIn [card]="card" [fallbackImage]="false" />
        }
      </span>
      <span class="title">
        <span class="name q-name q-cut">{{ name() | titlecase }}</span>
        <qv-card-symbol [colors]="deck().details?.colors" [size]="15" />
      </span>
      @if (showDate()) {
        <span class="date">{{ deck().created | day: 'yyyy-MM-dd' }}</span>
      }
      <span class="details">
        <span>{{ deck().format | titlecase }}</span>
        <span>{{ size() }}</span>
      </span>
    </a>
    <app-row-actions-button [name]="name()" (clicked)="menuRequested.emit($event)" />
  `,
  styleUrl: './precon-row-component.css',
})
export class PreconRowComponent {
  readonly deck = input.required<Deck>();
  /**
   * Can be turned off where the date would only repeat what the list already says.
   */
  readonly showDate = input(true);
  /**
   * Emitted by a press on the link as well as by the button, with the event that caused it. The
   * row opens no menu itself.
   */
  readonly menuRequested = output<Event>();

  private readonly populater = inject(CardPopulater);

  protected readonly name = computed(() => getDeckName(this.deck()));
  protected readonly link = computed(() => getDeckURL(this.deck()));
  protected readonly size = computed(() => getZoneCountLabel(this.deck()));
  /**
   * Without a featured card the params are undefined, and the resource stays idle. When the id
   * changes, the running stream is dropped along with its timer: a row that shows three decks with
   * different cards within 100 ms looks up only the last. Since only the id is tracked, a new deck
   * object with the same card causes no new lookup.
   */
  protected readonly featured = rxResource({
    params: () => this.deck().featuredCard?.id,
    stream: ({ params }) =>
      timer(LOOKUP_DELAY_MS).pipe(switchMap(() => this.populater.getId(params))),
  });
}
