import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import {
  CardBlockComponent,
  CardBlockPricesComponent,
  CardIndicatorsComponent,
  CardListItemComponent,
  CardPanelComponent,
  CardPriceComponent,
  CardSymbolComponent,
  SetImgComponent,
} from '#cards/components';
import { ControlQuantityComponent, QuantityExplanationComponent } from '#collection/components';
import type { DeckDisplayMode } from '#decks/core';
import { PlatformService } from '#core';
import { TooltipDirective } from '#ui';
import { DomEvents } from '#util';
import { CardCompactComponent } from './card-compact-component';
import { CardSpineComponent } from './card-spine-component';
import { explanationTexts, quantityMarks } from './collection-counts';
import { SlidingOptionsComponent } from './sliding-options-component';
import { ZoneEntry } from './zone-entry';

/** Up to this width the card's details cover the deck, so a first tap only shows the controls. */
const PHONE_WIDTH = 767;

/** One entry of the deck, or one search result, in any of the display modes. */
@Component({
  selector: 'qv-deck-active-zone-card',
  imports: [
    CardBlockComponent,
    CardBlockPricesComponent,
    CardCompactComponent,
    CardIndicatorsComponent,
    CardListItemComponent,
    CardPanelComponent,
    CardPriceComponent,
    CardSpineComponent,
    CardSymbolComponent,
    ControlQuantityComponent,
    NgTemplateOutlet,
    QuantityExplanationComponent,
    SetImgComponent,
    SlidingOptionsComponent,
    TooltipDirective,
  ],
  templateUrl: './deck-active-zone-card-component.html',
  styleUrl: './deck-active-zone-card-component.css',
  host: {
    'data-keeps-focus': '',
    '[class.card--selected]': 'selected()',
    '[class.card--invalid]': 'hasViolations()',
    '(press)': 'handlePressed($event)',
    '(contextmenu)': 'handlePressed($event)',
  },
})
export class DeckActiveZoneCardComponent extends ZoneEntry {
  readonly displayMode = input.required<DeckDisplayMode>();
  /** The row ends its column. */
  readonly last = input(false);
  /** In a stack, another copy lies on this one, which then shows as a spine. */
  readonly covered = input(false);
  /** In a stack, only the first copy of an entry carries the count. */
  readonly counted = input(true);

  private readonly platform = inject(PlatformService);

  protected readonly type = computed(() => this.card().details?.type);
  /** The inventory type, unless it is the usual "haves". */
  protected readonly otherType = computed(() =>
    this.type() === 'haves' ? undefined : this.type(),
  );
  protected readonly marks = computed(() => quantityMarks(this.collection(), this.type()));
  protected readonly texts = computed(() => explanationTexts(this.collection(), this.type()));
  protected readonly variation = computed(() => this.card().details?.finish ?? 'default');
  protected readonly isLand = computed(
    () => !!this.card().card_faces?.[0]?.types?.includes('Land'),
  );

  protected handlePressed(event: Event): void {
    this.controller.handlePress(event, () => this.showMenu());
  }

  protected handleImagePressed(): void {
    this.controller.handlePress(null, () =>
      this.searching() || !this.view.mayEdit()
        ? this.showMenu()
        : this.controller.showCardVersionSelect(this.card(), this.zone()),
    );
  }

  protected handleCardItemTapped(row: CardListItemComponent, event: Event): void {
    DomEvents.stopPropagation(event);
    if (!this.editing() || this.searching()) this.openDetails();
    else if (!this.disableControls()) void row.toggleSlider();
  }

  protected handleCardBlockTapped(): void {
    const hasMouseAndRoom = !this.platform.isTouch() && this.platform.width() > PHONE_WIDTH;
    if (!this.editing() || this.selected() || hasMouseAndRoom) this.openDetails();
    else this.controller.select(this.card(), this.zone());
  }
}
