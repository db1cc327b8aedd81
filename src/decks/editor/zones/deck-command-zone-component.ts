/*
 * Prepares the rows and headings of a deck's commanders and companions for the template, and
 * reports presses to the parent. The values are computed from the deck, the violations, the
 * display mode and the screen width, so a new input refreshes just what depends on it. Commanders
 * and companions pass through the same row builder and differ in order and in the symbols they
 * show. The class doesn't write to the deck: what it emits is a card marked with the command zone,
 * and the parent decides what happens.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import {
  CardGroupHeaderComponent,
  CardImgComponent,
  CardNameComponent,
  CardSymbolComponent,
  oncePerPress,
} from '#cards/components';
import {
  canAddCommander,
  countZone,
  type DeckDisplayMode,
  type DeckViolation,
  getCommanderPlurality,
  getCommanders,
  getCommanderTitle,
  getCompanionPlurality,
  getCompanions,
  getViolations,
  isCommanderDeck,
  type PopulatedDeck,
  type PopulatedDeckCard,
} from '#decks/core';
import { mediaSignal } from '#ui';
import { DomEvents } from '#util';
import type { ZoneCard } from '../controller/zone-card';
import { sortCommanders } from './sort-commanders';

/** A deck's commanders and companions. The slots "group-start" and "group-end" flank the header. */
@Component({
  selector: 'qv-deck-command-zone',
  imports: [
    CardGroupHeaderComponent,
    CardImgComponent,
    CardNameComponent,
    CardSymbolComponent,
    IonButton,
    IonIcon,
    NgTemplateOutlet,
  ],
  templateUrl: './deck-command-zone-component.html',
  styleUrl: './deck-command-zone-component.css',
})
export class DeckCommandZoneComponent {
  readonly deck = input.required<PopulatedDeck>();
  /** The deck's average mana value. */
  readonly deckCMC = input<number>();
  readonly displayMode = input<DeckDisplayMode>('list');
  readonly showAddButton = input(false);
  readonly violations = input<readonly DeckViolation[]>([]);
  readonly cached = input(false);

  readonly addCommanderClicked = output();
  readonly commanderClicked = output<ZoneCard>();
  readonly commanderPressed = output<ZoneCard>();
  readonly cardImageClicked = output<ZoneCard>();
  readonly cardImagePressed = output<ZoneCard>();

  protected readonly isNarrow = mediaSignal('<=sm');
  protected readonly isVeryNarrow = mediaSignal('<=xs');
  protected readonly hasTiles = computed(() => ['visual', 'stacks'].includes(this.displayMode()));
  protected readonly isCommanderDeck = computed(() => isCommanderDeck(this.deck()));
  /**
   * While the button is switched off, && stops before the deck is looked at.
   */
  protected readonly canAddCommander = computed(
    () => this.showAddButton() && canAddCommander(this.deck()),
  );

  protected readonly commanders = computed(() =>
    sortCommanders(getCommanders(this.deck())).map((card) => this.rowOf(card, true)),
  );
  protected readonly companions = computed(() =>
    getCompanions(this.deck()).map((card) => this.rowOf(card, false)),
  );
  /**
   * The average goes to two decimals, so 2.5 becomes "2.50". Both a missing average and 0 become
   * null, as both are falsy. A narrow screen shortens the title and the prefix together.
   */
  protected readonly commanderHeading = computed(() => {
    const deck = this.deck();
    return {
      name: getCommanderTitle(deck, { abbreviate: this.isNarrow() }) + getCommanderPlurality(deck),
      quantity: countZone(getCommanders(deck)),
      cmc: this.deckCMC() ? this.deckCMC()?.toFixed(2) : null,
      cmcPrefix: this.isNarrow() ? 'AMV:' : 'AVG MV:',
    };
  });
  protected readonly companionHeading = computed(() => ({
    name: `Companion${getCompanionPlurality(this.deck())}`,
    quantity: countZone(getCompanions(this.deck())),
  }));

  /**
   * The wrapped function takes the emit as its argument, so image presses and commander presses
   * share one guard instead of having one each.
   */
  private readonly onceForPress = oncePerPress((report: () => void) => report());

  constructor() {
    addIcons({ add });
  }

  /**
   * Propagation stops first, so that handlers on enclosing elements don't answer the same press.
   * The flag then picks which of the two outputs gets the card.
   */
  protected handlePressed(event: Event, card: ZoneCard, isImage: boolean): void {
    DomEvents.stopPropagation(event);
    this.onceForPress(() => (isImage ? this.cardImagePressed : this.commanderPressed).emit(card));
  }

  private rowOf(card: PopulatedDeckCard, isCommander: boolean) {
    const messages = getViolations(this.violations(), 'all', card).map(({ message }) => message);
    // A missing or empty identity becomes C, so a colourless commander shows {C} instead of
    // nothing. With W and U the symbols read {W}{U}. Companions ignore this and show their mana
    // cost.
    const identity = card.color_identity?.length ? card.color_identity : ['C'];
    // The zone is set on a copy, which leaves the deck's own entry as it was. The Set drops
    // repeated texts, so two violations with one message show it once.
    return {
      card: { ...card, zone: 'command' } as ZoneCard,
      messages: [...new Set(messages)],
      printing: card.flavor_name ? `${card.name} - ${card.set_name}` : card.set_name,
      symbols: isCommander ? identity.map((code) => `{${code}}`).join('') : card.mana_cost,
    };
  }
}
