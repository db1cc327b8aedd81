import { computed, DestroyRef, effect, inject, Injectable, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { CardListCursorService, detailsRoute } from '#cards/components';
import type { CardLike } from '#cards/core';
import { NamedOutletService } from '#navigation';
import { type Shortcut, transaction } from '#platform';
import { ScopedTimer } from '#ui';
import { ArchetypeView } from './archetype-view';

const LIST_ID = 'arch-cards';
const LABEL = 'Metagame Deck';
const DOUBLE_EVENT_MS = 10;
const CONTROLS = 'a, button, ion-button';

/** The selected card of the archetype's page, which the keyboard and the card's own page move. */
@Injectable()
export class ArchetypeCursor {
  private readonly outlets = inject(NamedOutletService);
  private readonly view = inject(ArchetypeView);
  private readonly opening = new ScopedTimer();
  private readonly list = inject(CardListCursorService)
    .createListManager(LIST_ID, { scrollOnIndexChanged: false })
    .subscribe();
  private readonly state = toSignal(this.list.list$);

  /** The oracle id of the selected card. */
  readonly selectedId = computed(() => this.state()?.cursor.item?.oracle_id);

  readonly shortcuts: Shortcut[] = [
    {
      key: 'enter',
      label: LABEL,
      description: 'View selected card details',
      command: (event) => this.openSelected(event),
    },
    this.step('up', 'Select previous card', -1),
    this.step('down', 'Select next card', 1),
  ];

  constructor() {
    inject(DestroyRef).onDestroy(() => this.list.unsubscribe());
    effect(() => {
      const cards = this.view.deckCardsList();
      untracked(() => this.walk(cards));
    });
  }

  /** The card's page then steps through `cards`, which are all of the page unless given. */
  openCardDetails(card: CardLike, cards?: readonly CardLike[]): void {
    this.opening.start(DOUBLE_EVENT_MS, () => {
      const route = detailsRoute(card);
      if (!route) return;
      const list = cards ?? this.view.deckCardsList();
      this.walk(list);
      void this.list.select(card, list.indexOf(card));
      void this.outlets.navigate(route, { queryParams: { s: LIST_ID } });
    });
  }

  private walk(cards: readonly CardLike[]): void {
    transaction(() => {
      this.list.update({ prop: 'oracle_id', cards });
      this.list.activate();
    });
  }

  private openSelected(event: KeyboardEvent): void {
    const card = this.list.population[this.list.getSelectedIndex()];
    // Enter on a focused control belongs to that control.
    if (!card || (event.target instanceof Element && event.target.closest(CONTROLS))) return;
    event.preventDefault();
    this.openCardDetails(card);
  }

  private step(key: string, description: string, delta: number): Shortcut {
    const command = ({ target }: KeyboardEvent) => {
      // Or Enter would press the control that was clicked last, and not open the selected card.
      if (target instanceof HTMLElement && target.matches(CONTROLS)) target.blur();
      this.list.activate();
      this.list.shiftIndex(delta);
    };
    return { key, label: LABEL, description, preventDefault: true, command };
  }
}
