/*
 * Holds the state of a choice in subjects that views can subscribe to, and turns it into a
 * `CardPickerResult` on request. Finish and zone are kept as the user's wish, and the value in
 * effect is worked out from the wish and what is on offer. The derived streams and `getResult` use
 * the same private methods for this, so what is shown and what is reported agree. Cards are
 * compared by id throughout.
 */
import { BehaviorSubject, combineLatest, map } from 'rxjs';
import { type Card, type Finish, getSupportedFinish } from '#cards/core';
import { derive, type Nil, Numbers } from '#util';
import { CARD_MERGE_MODES, type CardMergeMode, type CardPickerResult } from './card-picker-result';

type Cards = Card | readonly Card[];

/** Each choice is reported unless its flag is false. */
export interface ResultOptions<Extras> {
  includeQuantity?: boolean;
  includeFinish?: boolean;
  includeMerge?: boolean;
  includeZone?: boolean;
  extras?: Extras;
}

/** What the user is choosing in a picker: printings, and a finish, quantity, zone and merge mode. */
export class CardRefSelection {
  /**
   * In the order of selection, which matters: the first card decides the finishes and the last one
   * is reported as `selected`.
   */
  readonly selected$ = new BehaviorSubject<readonly Card[]>([]);
  /** The finishes on offer while the first selected card names none. */
  readonly finishOptionsDefault$ = new BehaviorSubject<readonly Finish[]>([]);
  /**
   * The wish, which the selected card may not support; `finishCurrent$` has the finish in effect.
   * Selecting another card leaves the wish as it is.
   */
  readonly finishSelected$ = new BehaviorSubject<Finish>('nonfoil');
  readonly mergeOptions$ = new BehaviorSubject<readonly CardMergeMode[]>(CARD_MERGE_MODES);
  readonly mergeSelected$ = new BehaviorSubject<CardMergeMode>('append');
  readonly quantitySelected$ = new BehaviorSubject(1);
  readonly zoneOptions$ = new BehaviorSubject<readonly string[]>(['main', 'sb', 'maybe']);
  readonly zoneSelected$ = new BehaviorSubject('main');

  /** The first selected card, whereas a result's `selected` is the last. */
  readonly selectedCard$ = this.selected$.pipe(map((cards) => cards.find((card) => card?.id)));
  /** The chosen finish if the card has it, else one that it has. */
  readonly finishCurrent$ = derive(combineLatest([this.selected$, this.finishSelected$]), () =>
    this.finishCurrent(),
  );
  /**
   * The emitted values are ignored here, because a `BehaviorSubject` already holds its new value
   * when it notifies, and `finishOptions` reads that.
   */
  readonly finishOptions$ = derive(
    combineLatest([this.selected$, this.finishOptionsDefault$]),
    () => this.finishOptions(),
  );
  readonly finishSelectable$ = derive(this.finishOptions$, (options) => options.length > 1);
  /**
   * The chosen zone while it is on offer, else the first zone, or undefined if there are none.
   */
  readonly zoneCurrent$ = derive(combineLatest([this.zoneOptions$, this.zoneSelected$]), () =>
    this.zoneCurrent(),
  );
  readonly zoneSelectable$ = derive(this.zoneOptions$, (options) => options.length > 1);

  /**
   * Adds cards behind those already selected and skips any whose id is present, also within
   * `cards` itself. With `replace` the list is taken as given, duplicates included.
   */
  select(cards: Cards, { replace = false } = {}): void {
    if (replace) return this.selected$.next(listOf(cards));
    const selected = [...this.selected$.value];
    for (const card of listOf(cards)) {
      if (!selected.some((other) => isSame(card, other))) selected.push(card);
    }
    // Emits just when something was added, so selecting the same card again doesn't disturb
    // subscribers.
    if (selected.length > this.selected$.value.length) this.selected$.next(selected);
  }

  /**
   * Matches by id, so another object for the same card will do. Nothing is emitted if no card was
   * removed.
   */
  remove(cards: Cards): void {
    const unwanted = listOf(cards);
    const kept = this.selected$.value.filter((card) => !unwanted.some((one) => isSame(card, one)));
    if (kept.length < this.selected$.value.length) this.selected$.next(kept);
  }

  /**
   * True when every given card is selected, and therefore also for an empty list.
   */
  isSelected(cards: Cards): boolean {
    return listOf(cards).every((card) => this.selected$.value.some((one) => isSame(card, one)));
  }

  /** A negative position counts from the end. */
  getSelected(position = 0): Card | undefined {
    return this.selected$.value.at(position);
  }

  hasSelection(): boolean {
    return this.selected$.value.some((card) => card?.id);
  }

  async getResult<Extras extends object = object>(
    options: ResultOptions<Extras> = {},
  ): Promise<Extras & CardPickerResult> {
    // `extras` come first, so they can't replace a field of the result. The array is copied, which
    // keeps the caller's list apart from the selection.
    return {
      ...(options.extras as Extras),
      selected: this.getSelected(-1),
      selections: [...this.selected$.value],
      quantity: options.includeQuantity === false ? null : this.quantitySelected$.value,
      finish: options.includeFinish === false ? null : this.finishCurrent(),
      merge: options.includeMerge === false ? null : this.mergeSelected$.value,
      zone: options.includeZone === false ? null : this.zoneCurrent(),
    };
  }

  /**
   * Goes no lower than 1 and has no upper bound: from 3, a delta of -5 gives 1.
   */
  adjustQuantitySelected(delta: unknown): void {
    const quantity = this.quantitySelected$.value + Numbers.ensureInteger(delta);
    this.quantitySelected$.next(Math.max(1, quantity));
  }

  adjustNextFinish(): void {
    step(this.finishSelected$, this.finishOptions(), 1);
  }

  adjustPrevFinish(): void {
    step(this.finishSelected$, this.finishOptions(), -1);
  }

  adjustNextZone(): void {
    step(this.zoneSelected$, this.zoneOptions$.value, 1);
  }

  adjustPrevZone(): void {
    step(this.zoneSelected$, this.zoneOptions$.value, -1);
  }

  /** Takes over what was chosen in a nested card picker. */
  updateFromResult(result: Partial<CardPickerResult> | Nil): void {
    // Covers a picker that was closed without a choice, whether it gave an empty record or
    // nothing; the present selection then stays.
    if (!result?.selected?.id) return;
    this.select(result.selected, { replace: true });
    // A null finish, zone or quantity means that the picker didn't offer it, so the present one is
    // kept. The merge mode is not taken over.
    if (result.finish) this.updateSelectedFinish(result.finish);
    if (result.zone) this.updateSelectedZone(result.zone);
    if (typeof result.quantity === 'number') this.updateSelectedQuantity(result.quantity);
  }

  updateSelectedMerge(mode: CardMergeMode): void {
    this.mergeSelected$.next(mode);
  }

  updateSelectedFinish(finish: Finish): void {
    this.finishSelected$.next(finish);
  }

  updateSelectedZone(zone: string): void {
    this.zoneSelected$.next(zone);
  }

  /**
   * Stores the whole number without clamping it, so limits are up to the caller, as in the
   * quantity dialog.
   */
  updateSelectedQuantity(quantity: unknown, options: { default?: number } = {}): void {
    this.quantitySelected$.next(Numbers.ensureInteger(quantity, options.default ?? 1));
  }

  private finishCurrent(): Finish {
    const finish = this.finishSelected$.value;
    // The wish is passed as the default too, so it is also what the lookup falls back on.
    return getSupportedFinish(this.getSelected(), { finish, default: finish });
  }

  /**
   * Depends on the first selected card alone, even when several are selected.
   */
  private finishOptions(): readonly Finish[] {
    return this.getSelected()?.finishes ?? this.finishOptionsDefault$.value;
  }

  private zoneCurrent(): string | undefined {
    const zones = this.zoneOptions$.value;
    return zones.includes(this.zoneSelected$.value) ? this.zoneSelected$.value : zones[0];
  }
}

function listOf(cards: Cards): Card[] {
  // Wraps a single card and flattens a list by one level, giving a new array either way.
  return [cards].flat();
}

function isSame(a: Card | Nil, b: Card | Nil): boolean {
  // A card without an id matches nothing, not even itself.
  return !!a?.id && a.id === b?.id;
}

/** Stops at both ends. A choice that is not among the options becomes the first of them. */
function step<T>(choice: BehaviorSubject<T>, options: readonly T[], by: 1 | -1): void {
  const position = options.indexOf(choice.value);
  // Before the start or past the end there is no element. From `main` in `main`, `sb`, `maybe`, a
  // step back looks up index -1, gets undefined and leaves the choice alone.
  const next = options[position < 0 ? 0 : position + by];
  if (next !== undefined) choice.next(next);
}
