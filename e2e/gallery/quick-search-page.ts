/*
 * Sends each change of a text box to the quick search worker, with three fixed names to search,
 * and lists the hits that come back.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { of, Subject } from 'rxjs';
import { CardsService } from '#cards/core';

const population = ['Lightning Bolt', 'Firebolt', 'Giant Growth'].map((name) => ({
  name,
  oracle_id: name,
}));

@Component({
  template: `
    <input #field aria-label="Card name" (input)="terms.next(field.value)" />
    <ul>
      @for (hit of hits(); track hit.oracle_id) {
        <li>{{ hit.name }}</li>
      }
    </ul>
  `,
})
export default class QuickSearchPage {
  protected readonly terms = new Subject<string>();
  protected readonly hits = toSignal(
    inject(CardsService).getQuickSearchWorker(this.terms, of({ population, sort: 'position' })),
  );
}
