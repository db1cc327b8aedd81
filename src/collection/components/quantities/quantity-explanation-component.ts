import { AsyncPipe, NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, EventEmitter, input, Output } from '@angular/core';
import { CardIndicatorsComponent, SetImgComponent } from '#cards/components';
import { type CardLike, CardNamePipe, CardPopulateListPipe } from '#cards/core';
import { FixedPipe, TitleCasePipe, TruncatePipe } from '#ui';
import { type Nil, Numbers } from '#util';
import { COLLECTED_TYPES, type CollectedEntry, type CollectionIndexTotals } from '#collection/core';
import type { BinderType } from '#collection/core';
import { QuantityIndicatorComponent } from './quantity-indicator-component';

export type ExplainedType = BinderType | 'all';
export type ExplainedSection = BinderType | 'used' | 'needed';

/** The row of the copies that are still needed belongs to no binder or deck, and has no ids. */
export type ExplainedEntry = Partial<CollectedEntry>;

interface Section {
  type: ExplainedSection;
  entries: readonly ExplainedEntry[];
}

type Totals = Partial<CollectionIndexTotals> | Nil;

function toCopies(value: unknown): number {
  return Math.ceil(Numbers.ensureFloat(value));
}

const ENOUGH = 'You have enough copies of';
const NONE = "You don't have any copies of";

/** Says whether the user has enough copies of a card, and lists where they are. */
@Component({
  selector: 'qv-quantity-explanation',
  imports: [
    AsyncPipe,
    CardIndicatorsComponent,
    CardNamePipe,
    CardPopulateListPipe,
    FixedPipe,
    NgTemplateOutlet,
    QuantityIndicatorComponent,
    SetImgComponent,
    TitleCasePipe,
    TruncatePipe,
  ],
  templateUrl: './quantity-explanation-component.html',
  styleUrl: './quantity-explanation-component.css',
})
export class QuantityExplanationComponent {
  readonly card = input<CardLike | Nil>();
  readonly quantitiesCollected = input<Totals>({});
  /** The copies in use elsewhere. Only its haves are read. */
  readonly quantitiesUsed = input<Totals>({});
  readonly quantityMissing = input(0, { transform: toCopies });
  readonly quantityNeeded = input(0, { transform: toCopies });
  readonly quantityUsed = input(0, { transform: toCopies });

  /** The kinds of copies that get a section. */
  readonly display = input(['all'] as ExplainedType[], {
    transform: (types: ExplainedType | Nil | readonly (ExplainedType | Nil)[]): ExplainedType[] =>
      [types].flat().filter((type) => !!type),
  });
  readonly description = input(true, { transform: booleanAttribute });
  readonly headers = input(true, { transform: booleanAttribute });
  readonly headerOverrides = input<Partial<Record<ExplainedSection, string>> | Nil>({});
  /** Fetches the entries' card records, for their set symbols and marks. */
  readonly populate = input(false, { transform: booleanAttribute });
  readonly indicatorColor = input<string | Nil>();
  readonly align = input<'left' | 'right' | Nil>();

  /** Ends the sentences that say that copies are needed, or that there are enough. */
  readonly suffix = input<string | Nil>();
  /** Follows the opening sentences. */
  readonly suffixAll = input<string | Nil>();
  readonly prefixEnoughOwned = input(ENOUGH, { transform: (text: string | Nil) => text ?? ENOUGH });
  readonly prefixNoneOwned = input(NONE, { transform: (text: string | Nil) => text ?? NONE });
  readonly suffixNoneOwned = input('', { transform: (text: string | Nil) => text ?? '' });

  // A plain emitter, which tells whether anybody listens.
  @Output() readonly entryClicked = new EventEmitter<ExplainedEntry>();

  readonly collectedTypes = COLLECTED_TYPES;

  protected readonly lacking = computed(() => this.quantityMissing() + this.quantityNeeded());

  /**
   * Whether to show only the haves: nothing is lacking and the parent has not asked for everything.
   */
  protected readonly isBrief = computed(() => !this.lacking() && !this.display().includes('all'));

  protected readonly hasNone = computed(
    () =>
      !this.isBrief() && !((this.quantitiesCollected()?.total ?? 0) > 0) && !this.quantityUsed(),
  );

  protected readonly sections = computed((): Section[] => {
    const [collected, used] = [this.quantitiesCollected(), this.quantitiesUsed()];
    const sectionOf = (type: BinderType): Section => ({ type, entries: collected?.[type] ?? [] });
    if (this.isBrief()) return [sectionOf('haves')];

    const types = this.hasNone() ? [] : this.getCollectedTypes();
    const sections = types.filter((type) => collected?.[`${type}Total`]).map(sectionOf);
    if (used?.havesTotal) sections.push({ type: 'used', entries: used.haves ?? [] });
    if (this.quantityMissing() || this.quantityNeeded()) {
      const entry = { quantity: this.lacking(), name: 'Not in your collection' };
      sections.push({ type: 'needed', entries: [entry] });
    }
    return sections;
  });

  getCollectedTypes(): readonly BinderType[] {
    const display = this.display();
    return display.includes('all') ? COLLECTED_TYPES : display.filter((type) => type !== 'all');
  }

  protected ending(suffix: string | Nil): string {
    return suffix ? ` ${suffix}.` : '.';
  }

  protected labelOf({ binderName, deckName, name }: ExplainedEntry): string {
    return binderName || deckName || name || '';
  }
}
