/*
 * Draws the deck's groups step by step and, once all are on the page, draws whatever comes at
 * once. The `steps` signal drives this: `revealed` cuts the groups to what that many steps allow,
 * and the effect schedules the next step. What is shown is a prefix of the groups, so the template
 * can use an index of the shown ones to compare zones with the neighbours in the full list.
 */
import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActiveDeckService, type DeckCardGroup, DecksQuery } from '#decks/core';
import { signalOf } from '#platform';
import { ScopedTimer } from '#ui';
import { DeckView } from '../page/deck-view';
import { DeckActiveZoneGroupComponent } from './deck-active-zone-group-component';
import { groupKey } from './keep-unchanged';
import { revealGroups, revealInterval } from './reveal-groups';

/**
 * The groups of one deck, drawn a few rows at a time at first. Those of the other zones are built
 * too and only hidden, so that changing the zone builds nothing.
 */
@Component({
  selector: 'qv-deck-workarea',
  imports: [DeckActiveZoneGroupComponent],
  template: `
    @let all = groups();
    @for (group of revealed().shown; track keyOf(group)) {
      <qv-deck-active-zone-group
        [group]="group"
        [index]="$index"
        [first]="all[$index - 1]?.zone !== group.zone"
        [last]="all[$index + 1]?.zone !== group.zone"
        [numCols]="numCols()"
        [isMobile]="isMobile()"
        [displayModeStacks]="displayModeStacks()"
        [visibleCards]="visibleCards()"
        [hasTags]="tags().length > 1"
      />
    }
  `,
  styles: `
    :host {
      display: block;
    }
    :host(.side-by-side) {
      display: flex;
      flex-wrap: wrap;
      align-items: flex-start;
    }
  `,
  host: {
    class: 'deck-workarea',
    '[class.side-by-side]': 'view.displayMode() === "stacks" && numCols() > 1',
  },
})
export class DeckWorkareaComponent {
  /** Those of all zones that have cards. */
  readonly groups = input.required<readonly DeckCardGroup[]>();
  readonly visibleCards = input<ReadonlySet<string> | null>(null);
  readonly numCols = input(1);
  readonly isMobile = input(false);

  protected readonly view = inject(DeckView);
  protected readonly displayModeStacks = signalOf(inject(DecksQuery).selectDisplayModeStacks$);
  protected readonly tags = toSignal(inject(ActiveDeckService).cardTagsOrdered$, {
    initialValue: [],
  });
  protected readonly keyOf = groupKey;

  /**
   * Counts up from 0 and ends at Infinity, which nothing resets. Taking rows off Infinity leaves
   * Infinity, so revealGroups then returns the groups whole, however many there are.
   */
  private readonly steps = signal(0);
  protected readonly revealed = computed(() => revealGroups(this.groups(), this.steps()));
  /** From then on every change is drawn at once. */
  readonly isComplete = computed(() => this.steps() === Infinity);

  constructor() {
    const pause = new ScopedTimer();
    effect(() => {
      // This read is the effect's only dependency: each new step runs it again and so starts the
      // next wait.
      if (this.steps() === Infinity) return;
      // Without untracked, an edit during the reveal would run the effect again and start the
      // timer anew.
      untracked(() =>
        pause.start(revealInterval(this.groups()), () => {
          // Looks one step ahead, so that the step which completes the deck is stored as Infinity.
          // Groups of 2 and 20 cards need three steps: 0, 1, 2, Infinity.
          const next = this.steps() + 1;
          this.steps.set(revealGroups(this.groups(), next).isComplete ? Infinity : next);
        }),
      );
    });
  }
}
