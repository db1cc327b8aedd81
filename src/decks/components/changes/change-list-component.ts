import { booleanAttribute, Component, effect, inject, input, output, signal } from '@angular/core';
import {
  CardIndicatorsComponent,
  CardListItemComponent,
  CardViewerService,
} from '#cards/components';
import type { CardLike } from '#cards/core';
import { QuantityIndicatorComponent } from '#collection/components';
import { ScopedTimer, StarRatingComponent, TitleCasePipe, TitleifyPipe } from '#ui';
import { type DiffOp, Numbers } from '#util';
import type { CardChange } from './card-change';
import { DiffPiecesComponent } from './diff-pieces-component';
import { sideOf } from './side-of';

/** Hundreds of card rows in one go would hold the page up for a second. */
const ROWS_PER_STEP = 20;
const STEP_MS = 50;

/** One changed field of a deck or binder. */
export interface FieldChange<Key extends string = string> {
  key: Key;
  pieces: readonly (readonly [DiffOp, string])[];
  /** Defaults to the key in words. */
  title?: string;
  /** Shows the old and the new number as stars. */
  stars?: boolean;
}

/** The changed entries of one zone, or of a binder. */
export interface CardChangeGroup<Key extends string = string> {
  key: Key;
  title: string;
  changes: readonly CardChange[];
}

/** What differs between two copies of a deck or binder. Each difference is a button. */
@Component({
  selector: 'qv-change-list',
  imports: [
    CardIndicatorsComponent,
    CardListItemComponent,
    DiffPiecesComponent,
    QuantityIndicatorComponent,
    StarRatingComponent,
    TitleCasePipe,
    TitleifyPipe,
  ],
  templateUrl: './change-list-component.html',
  styleUrl: './change-list-component.css',
})
export class ChangeListComponent<Field extends string, Group extends string> {
  readonly fields = input<readonly FieldChange<Field>[]>([]);
  readonly groups = input<readonly CardChangeGroup<Group>[]>([]);
  /** Only shows the differences: no tap is reported. */
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly cached = input(false);
  /** Adds set code, collector number and the finish in the card's `details` to each card. */
  readonly showPrinting = input(false, { transform: booleanAttribute });

  readonly fieldPicked = output<Field>();
  readonly cardPicked = output<{ group: Group; change: CardChange }>();

  protected readonly viewer = inject(CardViewerService);
  /** How many cards of each group are drawn. It only grows, so a picked card moves no other. */
  protected readonly drawn = signal(ROWS_PER_STEP);

  constructor() {
    const nextStep = new ScopedTimer();
    effect(() => {
      const drawn = this.drawn();
      if (this.groups().every(({ changes }) => changes.length <= drawn)) return;
      nextStep.start(STEP_MS, () => this.drawn.set(drawn + ROWS_PER_STEP));
    });
  }

  protected numbersOf({ pieces }: FieldChange): { before: number; after: number } {
    const numberOn = (side: -1 | 1) => Numbers.ensureInteger(sideOf(pieces, side));
    return { before: numberOn(-1), after: numberOn(1) };
  }

  protected printingOf({ set_code, collector_number }: CardLike): string | undefined {
    return set_code && `${set_code.toUpperCase()} #${collector_number}`;
  }

  protected pickCard(group: Group, change: CardChange, event: Event): void {
    const isOnImage = !!(event.target as Element).closest('qv-card-img');
    if (!this.readonly() && !isOnImage) this.cardPicked.emit({ group, change });
  }
}
