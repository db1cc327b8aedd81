/*
 * Lists the criteria of a deck's bracket as rows that can open to show cards. `rows` joins the
 * sorted criteria with their totals, cards and open state, and the other computed values read from
 * it. The open state lives in the `expanded` model, so a parent that binds it can keep it.
 */
import { AsyncPipe } from '@angular/common';
import { Component, computed, inject, input, model } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { alertCircleOutline, checkmarkCircleOutline, chevronDown, chevronUp } from 'ionicons/icons';
import { CardListItemComponent, CardViewerService } from '#cards/components';
import { CardPopulateListPipe } from '#cards/core';
import type { DeckBracket } from '#decks/core';
import { getOwn } from '#util';
import { sortCriteria } from './sort-criteria';

/** The rules of a bracket. Each opens to show the deck's cards that count for it. */
@Component({
  selector: 'qv-bracket-criteria',
  imports: [AsyncPipe, CardListItemComponent, CardPopulateListPipe, IonButton, IonIcon],
  templateUrl: './bracket-criteria-component.html',
  styleUrl: './bracket-criteria-component.css',
})
export class BracketCriteriaComponent {
  readonly bracket = input.required<DeckBracket>();
  /** By criterion key, whether its cards show. */
  readonly expanded = model<Record<string, boolean>>({});

  protected readonly viewer = inject(CardViewerService);

  protected readonly rows = computed(() => {
    const { criteria, totals = {}, breakdown = {} } = this.bracket();
    return sortCriteria(criteria).map(({ key, pass, rule }) => {
      const total = getOwn(totals, key) ?? 0;
      // A criterion without cards stays closed even if `expanded` says true for its key.
      const isOpen = total > 0 && !!getOwn(this.expanded(), key);
      return { key, pass, rule, total, isOpen, cards: getOwn(breakdown, key) };
    });
  });
  protected readonly hasCards = computed(() => this.rows().some(({ total }) => total > 0));
  protected readonly isAnyOpen = computed(() => this.rows().some(({ isOpen }) => isOpen));

  constructor() {
    addIcons({ alertCircleOutline, checkmarkCircleOutline, chevronDown, chevronUp });
  }

  /**
   * Flips the row unless a value is given. The record is copied, since a signal does not notify
   * when it gets the same object back.
   */
  expand(key: string, value = !getOwn(this.expanded(), key)): void {
    this.expanded.update((expanded) => ({ ...expanded, [key]: value }));
  }

  /** Without a value it closes all if any is open, and else opens those that have cards. */
  expandAll(value = !this.isAnyOpen()): void {
    // Writes a state for each row and drops keys of other brackets. Opening all with totals of 0,
    // 1 and 2 gives false, true and true.
    const states = this.rows().map(({ key, total }) => [key, value && total > 0]);
    this.expanded.set(Object.fromEntries(states));
  }
}
