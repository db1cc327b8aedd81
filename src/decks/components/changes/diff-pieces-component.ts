import { AsyncPipe } from '@angular/common';
import { booleanAttribute, Component, input } from '@angular/core';
import { ConvertCurrencyPipe } from '#cards/components';
import type { DiffOp } from '#util';

const AMOUNT = /^-?\d+(\.\d+)?$/;

/** The pieces of a diff as text: removed ones struck through, added ones highlighted. */
@Component({
  selector: 'qv-diff-pieces',
  imports: [AsyncPipe, ConvertCurrencyPipe],
  template: `
    @for (piece of pieces(); track $index) {
      @let text = isAmount(piece[1]) ? (piece[1] | convertCurrency | async)?.toFixed(2) : piece[1];
      @if (piece[0] < 0) {
        <del>{{ text }}</del>
      } @else if (piece[0] > 0) {
        <ins>{{ text }}</ins>
      } @else {
        <span>{{ text }}</span>
      }
    }
  `,
  styles: `
    :host {
      white-space: pre-wrap;
      overflow-wrap: anywhere;
    }
    del,
    ins {
      border-radius: 3px;
    }
    del {
      background: var(--q-down-wash);
      color: var(--q-text-2);
    }
    ins {
      background: var(--q-up-wash);
      color: var(--q-up);
      text-decoration: none;
    }
    :host(.apart) > * {
      margin-inline-end: var(--q-1);
      padding-inline: var(--q-1);
    }
  `,
  host: { '[class.apart]': 'apart()' },
})
export class DiffPiecesComponent {
  readonly pieces = input.required<readonly (readonly [DiffOp, string])[]>();
  /** Shows numbers as amounts of US dollars in the user's currency. */
  readonly amounts = input(false, { transform: booleanAttribute });
  /** Sets the pieces apart, for those that are whole values such as tags. */
  readonly apart = input(false, { transform: booleanAttribute });

  protected isAmount(text: string): boolean {
    return this.amounts() && AMOUNT.test(text);
  }
}
