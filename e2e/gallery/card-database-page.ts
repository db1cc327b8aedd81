import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { CardPopulater } from '#cards/core';

/** Looks up a few cards through the real workers and database. */
@Component({
  selector: 'app-card-database-page',
  template: `
    <ul>
      @for (card of cards(); track card.id) {
        <li>{{ card.name }}</li>
      }
    </ul>
  `,
})
export default class CardDatabasePage {
  protected readonly cards = toSignal(inject(CardPopulater).populate(['a', 'b', 'a', null]));
}
