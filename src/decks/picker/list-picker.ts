/*
 * Holds what a user has chosen in a picker and derives from it what the picker shows. Lists run
 * through the search and sort pipeline, then the caller's restriction, then the result filter and
 * the chosen kind, which gives `visible`. The card, finish, quantity and zone live in a
 * `CardRefSelection`, and `placement` joins them with the selected list. The constructor fills
 * that state from the options, the methods change it on user input, and `getResult` turns it into
 * the answer for the caller.
 */
import { computed, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { of, Subject, switchMap } from 'rxjs';
import { type Card, CardUpdater } from '#cards/core';
import { featuredCardsOf, listPipeline } from '#decks/components';
import { formatTagName } from '#decks/core';
import { signalOf } from '#platform';
import { CardRefSelection } from '#search/picker';
import { rowHeightOf } from '#ui';
import { Arrays, Strings } from '#util';
import {
  ANY_KIND,
  type ListPickerOptions,
  type ListPickerResult,
  type ListPickerRules,
  type PickableList,
} from './list-picker-options';

/**
 * Must match the height in the styles of `qv-list-picker-row`, since `shiftIndex` computes offsets
 * from it.
 */
export const pickerRowHeight = () => rowHeightOf(81);

/** A base class, so that the fields of `ListPicker` can read its arguments. */
abstract class Configured<List> {
  constructor(
    readonly options: ListPickerOptions<List>,
    readonly rules: ListPickerRules<List>,
  ) {}
}

/** The state of an open deck or binder picker, which `qv-list-picker` shows. Needs an injection context. */
export class ListPicker<List extends PickableList> extends Configured<List> {
  readonly state = new CardRefSelection();
  readonly text$ = new Subject<string>();
  readonly selected = signal(this.rules.selected ?? undefined);
  /**
   * An empty initial kind counts as none, hence `||` and not `??`.
   */
  readonly kind = signal(this.rules.kind.initial || ANY_KIND);
  /** The scroll offset at which the selected row is expected. */
  selectedPosition?: number;

  /**
   * Fields are initialized in order, and `pipeline` reads this one, so it has to stand above it.
   */
  private readonly sortMode$ = this.rules.sortMode$;
  private readonly pipeline = listPipeline<List, string>({
    population$: this.options.population$ ?? this.rules.population$,
    text$: this.text$,
    // `switchMap` drops a search still running on the former lists when new ones arrive.
    search: (term, lists$) => lists$.pipe(switchMap((lists) => this.rules.search(term, lists))),
    sortMode$: this.options.showSortModeSelect === false ? of('name: a-z') : this.sortMode$,
    sort: (lists, mode) => this.rules.sort(lists, mode),
  });
  /**
   * A single name, a list of names and null all become one array here; null gives an empty one,
   * which restricts nothing.
   */
  private readonly restrictions = Arrays.nonNullValues([this.rules.kind.restrictTo].flat());
  private readonly sorted = toSignal(this.pipeline.sorted$, { initialValue: [] });
  private readonly listed = computed(() =>
    this.sorted().filter((list) => !this.restrictions.length || this.is(list, this.restrictions)),
  );
  private readonly givenKinds = toSignal(this.rules.kind.options$ ?? of(undefined));

  readonly population = toSignal(this.pipeline.population$, { initialValue: [] });
  readonly sortMode = toSignal(this.sortMode$);
  readonly featuredCards = featuredCardsOf(this.pipeline.population$);
  readonly restrictionText = describeAlternatives(this.restrictions);
  readonly visible = computed(() =>
    this.listed()
      .filter(this.options.filterResults ?? (() => true))
      .filter((list) => this.kind() === ANY_KIND || this.is(list, [this.kind()])),
  );
  /**
   * Built from `listed` and not `visible`, so that choosing a kind does not remove the other
   * choices. Lists without a kind add nothing: modern, modern and none give "All" and "modern".
   * Under a restriction "All" is left out, and kinds given by the caller replace the whole result.
   */
  readonly kinds = computed(() => {
    const own = new Set(this.listed().flatMap((list) => this.rules.kind.kindOf(list) || []));
    return this.givenKinds() ?? (this.restrictions.length ? [...own] : [ANY_KIND, ...own]);
  });

  readonly card = signalOf(this.state.selectedCard$);
  readonly finish = signalOf(this.state.finishCurrent$);
  readonly merge = signalOf(this.state.mergeSelected$);
  private readonly zone = signalOf(this.state.zoneCurrent$);
  /**
   * Undefined until a list is selected, so readers must check it before they use the zone, card or
   * finish.
   */
  readonly placement = computed(() => {
    const list = this.selected();
    return list && { list, zone: this.zone(), card: this.card(), finish: this.finish() };
  });

  constructor(options: ListPickerOptions<List>, rules: ListPickerRules<List>) {
    super(options, rules);
    const { showVersionSelect: card, finishOptionsDefault } = options;
    if (finishOptionsDefault?.length) this.state.finishOptionsDefault$.next(finishOptionsDefault);
    if (card) this.state.select(CardUpdater.update(card as Card));
    if (card?.details?.finish) this.state.updateSelectedFinish(card.details.finish);
    // The step is one less than the wanted quantity, as the count is taken to start at 1: an
    // initial quantity of 4 raises it by 3, within the caller's limit.
    this.raiseQuantity((options.initialQuantity ?? 1) - 1);
  }

  /** Stops at the largest quantity that the caller allows. */
  raiseQuantity(by = 1): void {
    // A limit of 0 or null becomes Infinity. With a limit of 4 and a quantity of 3 the room is 1,
    // so a raise by 5 adds just 1.
    const room =
      (this.options.showQuantitySelectMax || Infinity) - this.state.quantitySelected$.value;
    this.state.adjustQuantitySelected(Math.min(by, room));
  }

  isSelected(list: List): boolean {
    // Compares ids, because the store may emit a new object for the same list.
    return list.id === this.selected()?.id;
  }

  /** Selects the list, or deselects it unless it is the only one. */
  toggle(list: List, scrollOffset: number): void {
    const wasSelected = this.isSelected(list);
    // Counts `population` and not `visible`, so a kind filter that leaves one row does not lock
    // the selection.
    if (wasSelected && this.population().length <= 1) return;
    this.selected.set(wasSelected ? undefined : list);
    this.selectedPosition = wasSelected ? undefined : scrollOffset;
  }

  /** Selects the row above or below. Returns false at the ends of the list. */
  shiftIndex(step: 1 | -1): boolean {
    const lists = this.visible();
    const index = lists.findIndex((list) => this.isSelected(list));
    // With nothing selected, or the selected list filtered out, the index is -1 and either step
    // lands on row 0. Without any rows the target is -1 as well, so the method returns false.
    const target = Math.min(Math.max(index + step, 0), lists.length - 1);
    if (target === index) return false;
    const isKnown = index >= 0 && this.selectedPosition !== undefined;
    // Without a known offset the start is computed from the index. Going from row 3 to row 4
    // starts at three row heights and ends at four; from no selection to row 0 it ends at 0.
    const from = isKnown ? this.selectedPosition! : pickerRowHeight() * (target - step);
    this.selected.set(lists[target]);
    this.selectedPosition = Math.max(from + pickerRowHeight() * step, 0);
    return true;
  }

  /**
   * Leaves the selection alone, even if the new kind hides the selected list.
   */
  chooseKind(kind: string): void {
    this.kind.set(kind);
    this.rules.kind.onSelected?.(kind);
  }

  /** Nothing while no list is selected. */
  async getResult(): Promise<ListPickerResult<List> | undefined> {
    const selected = this.selected();
    const result = await this.state.getResult({
      includeFinish: !!this.options.showFinishSelect,
      includeQuantity: !!this.options.showQuantitySelect,
    });
    // The state's own `selected` is a card, so it moves to `version` and the list takes its name.
    // The spread has to come first.
    return selected && { ...result, selected, version: result.selected };
  }

  private is(list: List, kinds: readonly string[]): boolean {
    // Both sides pass through `formatTagName`, so names that it writes alike count as the same
    // kind.
    return kinds.map(formatTagName).includes(formatTagName(this.rules.kind.kindOf(list)));
  }
}

/** "Modern or legacy", or "Standard, modern, or legacy". */
function describeAlternatives(names: readonly string[]): string {
  const text = new Intl.ListFormat('en-US', { type: 'disjunction' }).format(names);
  return Strings.capitalizeFirst(text.toLowerCase().trim());
}
