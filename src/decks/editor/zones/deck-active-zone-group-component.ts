import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown, chevronUp } from 'ionicons/icons';
import { CardGroupHeaderComponent, CardSymbolComponent } from '#cards/components';
import { type DeckCardGroup, type DeckZone, getViolations } from '#decks/core';
import { IsLastInColumnPipe, StopClickDirective, TourStepDirective } from '#ui';
import { Arrays, equal } from '#util';
import { DecklistViewController } from '../controller/decklist-view-controller';
import { DeckView } from '../page/deck-view';
import { DeckActiveZoneCardComponent } from './deck-active-zone-card-component';
import { stackTiles } from './stack-tiles';

/** One group of a zone: its header, its cards' violations, and its entries in the display mode. */
@Component({
  selector: 'qv-deck-active-zone-group',
  imports: [
    CardGroupHeaderComponent,
    CardSymbolComponent,
    DeckActiveZoneCardComponent,
    IonButton,
    IonIcon,
    IsLastInColumnPipe,
    StopClickDirective,
    TourStepDirective,
  ],
  templateUrl: './deck-active-zone-group-component.html',
  styleUrl: './deck-active-zone-group-component.css',
  host: { '[hidden]': 'zone() !== view.zone() || !visible().length' },
})
export class DeckActiveZoneGroupComponent {
  readonly group = input.required<DeckCardGroup>();
  /** Among the groups of all zones. */
  readonly index = input.required<number>();
  /** Whether it is the first or the last group of its zone. */
  readonly first = input(false);
  readonly last = input(false);
  readonly numCols = input(1);
  readonly isMobile = input(false);
  readonly displayModeStacks = input('default');
  /** The oracle ids that the search lets through; null for all. */
  readonly visibleCards = input<ReadonlySet<string> | null>(null);
  /** The deck has several card tags to put in order. */
  readonly hasTags = input(false);

  protected readonly controller = inject(DecklistViewController);
  protected readonly view = inject(DeckView);

  protected readonly zone = computed(() => this.group().zone as DeckZone);
  protected readonly heading = computed(() => {
    const { name, description, quantity, cmc } = this.group();
    return { name, description, quantity, cmc: Number(cmc.toFixed(2)) };
  });
  protected readonly visible = computed(() =>
    this.group().cards.filter((card) => this.isVisible(card)),
  );

  protected readonly stacks = computed(() => stackTiles(this.visible(), this.displayModeStacks()));

  protected readonly violations = computed(
    () => {
      const all = this.view.violations();
      if (!all.length) return [];
      return Arrays.uniqueValuesByKey(this.visible(), 'oracle_id').flatMap((card) => {
        const messages = getViolations(all, this.zone(), card).map(({ message }) => message);
        return [...new Set(messages)].map((message) => ({
          name: message.includes(card.name) ? null : card.name,
          message,
        }));
      });
    },
    { equal },
  );

  protected readonly isOrderable = computed(
    () =>
      this.numCols() === 1 &&
      this.view.groupByMode() === 'tags' &&
      this.view.editing() &&
      this.hasTags() &&
      !this.group().name.includes('Un-tagged'),
  );

  constructor() {
    addIcons({ chevronDown, chevronUp });
  }

  protected isVisible({ oracle_id }: { oracle_id: string }): boolean {
    return this.visibleCards()?.has(oracle_id) ?? true;
  }

  /** Its entries act on what a search leaves of the group, and not on cards out of sight. */
  protected showGroupMenu(): void {
    const group = { ...this.group(), cards: this.visible() };
    this.controller.showGroupMenu(group, this.view.groupByMode());
  }

  protected handlePressed(event: Event): void {
    this.controller.handlePress(event, () => this.showGroupMenu());
  }
}
