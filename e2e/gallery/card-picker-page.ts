/*
 * Opens the card picker with a different set of options for each button and prints what comes
 * back. The template passes the current sample cards to the caller's `open`, and the promise it
 * returns goes straight to `show`, which turns the outcome into one line of text.
 */
import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import type { Card } from '#cards/core';
import { type CardPickerOutcome, CardPickerService } from '#search/picker';
import { sampleCards } from './sample-cards';

/** The card picker as each kind of caller opens it. */
@Component({
  imports: [IonButton],
  template: `
    <main>
      @for (caller of callers; track caller.name) {
        <ion-button [disabled]="!cards().length" (click)="show(caller.open(cards()))">
          {{ caller.name }}
        </ion-button>
      }
      <output>{{ outcome() }}</output>
    </main>
  `,
})
export default class CardPickerPage {
  private readonly picker = inject(CardPickerService);
  /**
   * The buttons stay disabled while this list is empty, so an opener that needs a population or a
   * first card is not clicked too early.
   */
  protected readonly cards = sampleCards(40);
  protected readonly outcome = signal('');

  protected readonly callers: { name: string; open(cards: Card[]): Promise<CardPickerOutcome> }[] =
    [
      { name: 'Any card', open: () => this.picker.chooseCard() },
      {
        name: 'Icon',
        open: (population) =>
          this.picker.chooseCard({ population, opts: { unique: false }, showFinishSelect: false }),
      },
      {
        name: 'Printing',
        // Takes the first card only. The `?.` lets an empty list pass undefined instead of
        // throwing.
        open: ([card]) =>
          this.picker.chooseCardVersion(card?.oracle_id, {
            initialSelection: card,
            initialQuantity: 2,
            showQuantitySelect: true,
            showIndicators: true,
            showPrices: true,
          }),
      },
      {
        name: 'Import',
        open: (population) =>
          this.picker.chooseCard({
            population,
            populationOnly: true,
            showDelete: true,
            showQuantitySelect: true,
            headerText: 'Line 3',
            headerMessage: 'No card has this name.',
          }),
      },
      {
        name: 'Zone',
        open: (population) =>
          this.picker.chooseCard({
            population,
            populationOnly: true,
            // Called in two steps: the term gives a test, which then runs per card. Only the name
            // is lower-cased, so the term has to arrive in lower case to match.
            populationSearchFn: (term) => (card) => card.name.toLowerCase().includes(term),
            debounceTime: 100,
            multiple: true,
            showSortModes: false,
          }),
      },
      {
        name: 'Token',
        open: (cards) =>
          this.picker.chooseCard({
            opts: { layout: 'token', unique: true },
            population: cards.slice(0, 3),
            populationDefault: true,
            showSearch: true,
            showQuantitySelect: true,
            showQuantitySelectMax: 10,
          }),
      },
    ];

  protected async show(choosing: Promise<CardPickerOutcome>): Promise<void> {
    // An outcome of null or undefined becomes an empty object, so the fields read as undefined.
    // `delete` is a reserved word and needs another name as a variable.
    const { selections, quantity, finish, delete: isDeleted } = (await choosing) ?? {};
    const names = selections?.map(({ name }) => name) ?? [];
    // `filter(Boolean)` drops whatever is absent, and a quantity of 0 too. Quantity 2, finish
    // `foil` and a card named Island give `2 | foil | Island`; an empty outcome clears the line.
    this.outcome.set(
      [isDeleted && 'delete', quantity, finish, ...names].filter(Boolean).join(' | '),
    );
  }
}
