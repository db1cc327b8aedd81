/*
 * Lists the rulings of a card by date and text. The text passes through the keyword component,
 * which is told to exclude the names of the card's faces, and a click on a keyword is handed to
 * the shared card detail to go to the rules.
 */
import { Component, inject, input } from '@angular/core';
import type { Card } from '#cards/core';
import { DayPipe, NewlinesPipe } from '#ui';
import { CardDetail } from '../card-detail';
import { MagicKeywordTextComponent } from '../widgets/magic-keyword-text-component';

/**
 * Rows are tracked by index, so another card reuses the paragraphs already there and updates their
 * bindings.
 */
@Component({
  selector: 'qv-rulings-segment',
  imports: [DayPipe, MagicKeywordTextComponent, NewlinesPipe],
  template: `
    @for (ruling of card().rulings; track $index) {
      <p class="ruling">
        <b>{{ ruling.date | day }}:&nbsp;</b>
        <qv-magic-keyword-text
          [text]="ruling.text | newlines"
          [exclude]="detail.faceNames()"
          (keywordLinkClicked)="detail.goToRules($event.link)"
        />
      </p>
    } @empty {
      <p class="notice late">No rulings.</p>
    }
  `,
  styleUrl: '../section.css',
  styles: `
    :host {
      --qv-late: 100ms;
      display: block;
    }
    .ruling {
      margin: 0;
      padding-block: var(--q-4);
      font-size: var(--q-type-control);
      line-height: 1.5;
      user-select: text;
    }
    .ruling + .ruling {
      border-top: 1px solid var(--q-line);
    }
    b {
      font-weight: var(--q-weight-strong);
    }
  `,
})
export class RulingsSegmentComponent {
  protected readonly detail = inject(CardDetail);

  /**
   * A card without a rulings field gets the same notice as one with an empty list, since the loop
   * treats undefined as empty.
   */
  readonly card = input.required<Card>();
}
