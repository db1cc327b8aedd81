/*
 * Prepares everything the template needs to draw a whole deck as one picture. `graphic` takes the
 * deck input, strips the tokens and gathers title, counts, artwork, piles, statistics, height and
 * links into a single object, so all parts describe the same deck. The helpers at the end build
 * the router links that object contains.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, DOCUMENT, effect, inject, input } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import {
  addOutline,
  cube,
  diamond,
  flame,
  flash,
  gameControllerOutline,
  paw,
  person,
  sparkles,
  triangle,
} from 'ionicons/icons';
import { CardSymbolComponent } from '#cards/components';
import type { Card } from '#cards/core';
import { CardImageUrls } from '#core';
import {
  countZone,
  getDeckName,
  getDeckNameURL,
  getNonToken,
  isCommanderDeck,
  type PopulatedDeck,
} from '#decks/core';
import { LogoComponent } from '#shell/menu';
import { cssUrl } from '#ui';
import { graphicHeight } from './graphic-height';
import { graphicPiles } from './graphic-piles';
import { graphicStats } from './graphic-stats';

/** Decks of the metagame carry a price and an author. */
type ShownDeck = PopulatedDeck & { price?: number | string; author?: string };

/**
 * Icons by card type. The record type promises an icon for every string, but a type without an
 * entry here yields undefined.
 */
const TYPE_ICONS: Record<string, string> = {
  Creature: paw,
  Instant: flash,
  Sorcery: flame,
  Artifact: cube,
  Enchantment: sparkles,
  Planeswalker: person,
  Land: triangle,
};

/** A whole deck as one graphic, to look at, print or take a screenshot of. It scales with the window. */
@Component({
  selector: 'qv-deck-visual-view',
  imports: [CardSymbolComponent, IonIcon, LogoComponent, NgTemplateOutlet, RouterLink],
  templateUrl: './deck-visual-view-component.html',
  styleUrls: ['./graphic-frame.css', './graphic-piles.css'],
})
export class DeckVisualViewComponent {
  readonly deck = input<ShownDeck | null>();

  private readonly router = inject(Router);

  protected readonly baseURL = inject(DOCUMENT).location.origin;
  protected readonly icons = { add: addOutline, play: gameControllerOutline, rarity: diamond };
  protected readonly typeIcons = TYPE_ICONS;

  /**
   * The subtitle drops empty parts: format "Modern", price 120 and no author give "Modern | $120",
   * and a missing format is replaced by "Deck". A numeric price of 0 is left out too.
   */
  protected readonly graphic = computed(() => {
    // Everything below uses this token-free deck, so counts, piles and links match. Without a deck
    // there is no graphic at all.
    const deck = getNonToken(this.deck());
    if (!deck) return undefined;
    const art = CardImageUrls.getImageURL(deck.featuredCard, 0, 'art_crop');
    // The names on the left follow the order of the zones on the right, so both sides have to be
    // changed together.
    const [main, sb, command] = [deck.main, deck.sb, deck.command].map((zone) => countZone(zone));
    // Kept in a variable because the height is calculated from the very piles that are shown.
    const piles = graphicPiles(deck);
    return {
      id: deck.id,
      name: getDeckName(deck),
      meta: [deck.format || 'Deck', deck.price && `$${deck.price}`, deck.author]
        .filter(Boolean)
        .join(' | '),
      counts: { sb, command, label: deck.sb.length > 1 ? `${main} / ${sb}` : main },
      art: art && cssUrl(art),
      isCommander: isCommanderDeck(deck),
      stats: graphicStats(deck.main),
      piles,
      height: graphicHeight(piles, isCommanderDeck(deck)),
      deckURL: this.urlWith(deck, null),
      saveButtonURL: this.urlWith(deck, ['decks', 'decklist-clone', deck.id]),
      // Returns text, unlike the two links above, which stay `UrlTree` objects. It is a function
      // because the address depends on the card, while the deck part of it is fixed.
      cardURL: (card: Card) => this.router.serializeUrl(this.urlWith(deck, cardRoute(card))),
    };
  });

  /**
   * `graphic` yields a new object on each computation, so the message can appear again for the
   * same deck.
   */
  constructor() {
    effect(() => {
      const name = this.graphic()?.name;
      if (name) console.log('Successfully generated visual view for deck: ', name);
    });
  }

  /**
   * May give null, so the template cannot count on an image address.
   */
  protected getCardImage(card: Card): string | null {
    return CardImageUrls.getImageURL(card, 0, 'normal');
  }

  /** The deck's page, with another page in the detail outlet. */
  private urlWith(deck: ShownDeck, detail: string[] | null) {
    // Both outlets are set from the root, independent of the current address. A `detail` of null
    // closes the detail outlet and leaves just the deck page.
    const primary = ['decks', getDeckNameURL(deck), deck.id];
    return this.router.createUrlTree(['/', { outlets: { primary, detail } }]);
  }
}

/**
 * Path segments of a card's page, in the order the route expects: set "abc", number "12" and name
 * "Forest" give cards, details, abc, 12, forest. The defaults keep missing values from becoming
 * undefined segments.
 */
function cardRoute({ set_code = '', collector_number = '', name }: Card): string[] {
  return [
    'cards',
    'details',
    set_code,
    collector_number,
    name.toLowerCase().replace(' ', '-').trim(),
  ];
}
