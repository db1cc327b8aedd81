/*
 * Shows the choices held by a `CardRefSelection` and passes the user's changes back to it. Two
 * effects copy the offered zones and merge modes from the inputs into that object, while the
 * chosen values live there and not in this component. Quantities beyond the quick buttons come
 * from an alert, whose answer is clamped before it is stored.
 */
import { AsyncPipe, NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  effect,
  EventEmitter,
  inject,
  input,
  Output,
  type TemplateRef,
  untracked,
} from '@angular/core';
import { wholeNumber } from '#cards/components';
import { ZonenamePipe } from '#decks/core';
import { AlertHelper, OverlayFactory, TitleCasePipe } from '#ui';
import { type Nil, Numbers } from '#util';
import type { CardMergeMode } from './card-picker-result';
import { CardRefMergeDescComponent } from './card-ref-merge-desc-component';
import type { CardRefSelection } from './card-ref-selection';

const QUICK_QUANTITIES = [1, 2, 3, 4];
/**
 * The upper bound for a typed quantity when the caller sets no maximum.
 */
const LARGEST_QUANTITY = 99999;

/** The buttons at the foot of a picker. They show and change the picker's `CardRefSelection`. */
@Component({
  selector: 'qv-card-ref-options',
  imports: [AsyncPipe, CardRefMergeDescComponent, NgTemplateOutlet, TitleCasePipe, ZonenamePipe],
  templateUrl: './card-ref-options-component.html',
  styleUrl: './card-ref-options-component.css',
  host: { '[class.lines]': 'lines()' },
})
export class CardRefOptionsComponent {
  readonly state = input<CardRefSelection | Nil>();
  /** Either way the finishes and zones show only while there is more than one to choose from. */
  readonly showFinishSelect = input<boolean | 'conditional'>('conditional');
  readonly showZoneSelect = input<boolean | 'conditional'>(false);
  /**
   * Replaces the zones that the selection starts with. Null or an empty list leaves it without
   * zones, and its result then has an undefined zone.
   */
  readonly zones = input<readonly string[] | Nil>([]);
  readonly showQuantitySelect = input(false, { transform: booleanAttribute });
  /** 0 means no maximum. */
  readonly showQuantitySelectMax = input(0, { transform: wholeNumber });
  readonly showMergeSelect = input(false, { transform: booleanAttribute });
  readonly showMergeSelectDescription = input(false, { transform: booleanAttribute });
  /**
   * Unlike `zones`, an absent or empty list changes nothing, so the selection keeps the modes it
   * has.
   */
  readonly mergeModes = input<readonly CardMergeMode[] | Nil>();
  readonly showWarning = input<string | Nil>();
  readonly templateDetailsEdit = input<TemplateRef<unknown> | Nil>();
  readonly templateDetailsEditContext = input<object | Nil>();
  readonly lines = input(true, { transform: booleanAttribute });

  /** True while the quantity dialog is open. An emitter, since that may outlive the control. */
  @Output() readonly selectingQuantity = new EventEmitter<boolean>();

  private readonly overlays = inject(OverlayFactory);

  protected readonly limit = computed(() =>
    this.showQuantitySelectMax() > 0 ? this.showQuantitySelectMax() : LARGEST_QUANTITY,
  );
  /**
   * With a maximum of 3 the buttons are 1, 2 and 3; with 0 the limit is 99999 and the four remain.
   */
  protected readonly quantities = computed(() => QUICK_QUANTITIES.slice(0, this.limit()));

  constructor() {
    effect(() => {
      // Both inputs are read here so that either one triggers the effect: a new selection object
      // gets the zones even if they stayed the same.
      const [state, zones] = [this.state(), this.zones()];
      // Subscribers run during `next`, and signals they read must not become dependencies of this
      // effect.
      untracked(() => state?.zoneOptions$.next(zones ?? []));
    });
    effect(() => {
      const [state, modes] = [this.state(), this.mergeModes()];
      if (modes?.length) untracked(() => state?.mergeOptions$.next(modes));
    });
  }

  async selectCustomQuantity(): Promise<void> {
    // Read once, so the input's `max` and the clamping agree even if the maximum changes while the
    // dialog is open.
    const limit = this.limit();
    // The input's `min` and `max` don't stop a user from typing other numbers, so the value is
    // clamped here. With a limit of 20, "50" is stored as 20 and "-3" as 1. Nothing is returned,
    // which lets the alert close.
    const take = (values?: { quantity?: string }) => {
      const quantity = Numbers.ensureInteger(values?.quantity, 1);
      this.state()?.updateSelectedQuantity(Math.min(Math.max(quantity, 1), limit));
    };
    this.selectingQuantity.emit(true);
    try {
      const alert = await this.overlays.alert({
        header: 'Enter quantity',
        inputs: [
          {
            id: 'quantity',
            name: 'quantity',
            type: 'number',
            min: 1,
            max: limit,
            placeholder: 'Amount',
            attributes: { 'aria-label': 'Amount' },
          },
        ],
        buttons: [
          { text: 'Cancel', role: 'cancel' },
          { text: 'Okay', role: 'default', handler: take },
        ],
      });
      AlertHelper.initDefaultActions(alert);
      // Waits for the dismissal, so that `selectingQuantity` stays true for as long as the dialog
      // is open.
      await AlertHelper.present(alert, { awaitDismiss: true });
    } finally {
      // Sent after a failure too, so a listener isn't left believing that the dialog is open.
      this.selectingQuantity.emit(false);
    }
  }
}

export const CardRefOptionsModule = [CardRefOptionsComponent, CardRefMergeDescComponent] as const;
