import { AsyncPipe } from '@angular/common';
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { ConvertCurrencyPipe } from '#cards/components';
import type { DiffOp } from '#util';
import { sideOf } from './side-of';

const AMOUNT = /^-?\d+(\.\d+)?$/;

/** The pieces of a diff as text: removed ones struck through, added ones highlighted. */
@Component({
  selector: 'qv-diff-pieces',
  imports: [AsyncPipe, ConvertCurrencyPipe],
  template: `
    @for (piece of shown(); track $index) {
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
    :empty {
      display: none;
    }
    :host(.apart) > * {
      margin-inline-end: var(--q-1);
      padding-inline: var(--q-1);
    }
  `,
  host: { '[class.apart]': 'apart() || amounts()' },
})
export class DiffPiecesComponent {
  readonly pieces = input.required<readonly (readonly [DiffOp, string])[]>();
  /** Shows numbers as amounts of US dollars in the user's currency. */
  readonly amounts = input(false, { transform: booleanAttribute });
  /** Sets the pieces apart, for those that are whole values such as tags. */
  readonly apart = input(false, { transform: booleanAttribute });

  /** An amount can be converted only whole, so its old and new value stand side by side. */
  protected readonly shown = computed(() => {
    const pieces = this.pieces();
    if (!this.amounts()) return pieces;
    return ([-1, 1] as const).map((op) => [op, sideOf(pieces, op)] as const);
  });

  protected isAmount(text: string): boolean {
    return this.amounts() && AMOUNT.test(text);
  }
}
