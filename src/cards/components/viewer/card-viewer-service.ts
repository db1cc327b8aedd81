/*
 * Opens card details by navigation and card images in a modal, after looking up what the given
 * record lacks. Both ways go through `complete`, which asks the populater by id or by printing,
 * turns to the search last, and gives null on failure. The promise of the modal is shared, so
 * while a viewer is loading or open, another request for an image gets that same modal.
 */
import { inject, Injector, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { NamedOutletService } from '#navigation';
import { type Card, type CardLike, CardPopulater, CardSearchClient, hasImages } from '#cards/core';
import { TrackingService } from '#core';
import { DomEvents, type Nil, Numbers } from '#util';
import type {
  CardViewerInputs,
  ViewDetailsOptions,
  ViewFullImageOptions,
} from './card-viewer-options';
import { detailsRoute, RECENT_RECORDS, VIEWER_CATEGORY } from './viewed-card';

const NO_CARD = 'Must provide card to view.';

/** Opens a card, of which little may be known, as a detail page or as an image at full size. */
@Service()
export class CardViewerService {
  private readonly injector = inject(Injector);
  private readonly tracking = inject(TrackingService);
  private readonly outlets = inject(NamedOutletService);
  private readonly populater = inject(CardPopulater);
  private readonly client = inject(CardSearchClient);
  /** Set while the viewer is still loading, so that a double tap opens only one. */
  private modal?: Promise<HTMLIonModalElement>;

  /**
   * Looks the card up only when its own fields give no route, and throws if the lookup brings none
   * either.
   */
  async viewDetails(card: CardLike | Nil, { event }: ViewDetailsOptions = {}): Promise<boolean> {
    DomEvents.stopPropagation(event);
    if (!card) throw new Error(NO_CARD);
    const found = detailsRoute(card) ? null : await this.complete(card);
    if (found) this.track('view-details', card);
    const route = detailsRoute(found ?? card);
    if (!route) throw new Error(NO_CARD);
    return this.outlets.navigate(route);
  }

  /** Resolves to the modal of the open viewer; none opens for a face without an image. */
  async viewFullImage(
    given: CardLike | Nil,
    options: ViewFullImageOptions = {},
  ): Promise<HTMLIonModalElement | undefined> {
    const { event, onDidDismiss, ...settings } = options;
    DomEvents.stopPropagation(event);
    if (!given) throw new Error(NO_CARD);
    const face = Numbers.ensureInteger(options.face);
    // A record with faces is used as it is. Others are looked up, and the given one serves if that
    // fails.
    const card = given.card_faces?.length ? given : ((await this.complete(given)) ?? given);
    this.track('view-full-image', card);
    // No await lies between this check and the assignment at the end, so two calls that both
    // waited for a lookup cannot both open a viewer.
    if (this.modal || !hasImages(card, { face })) return this.modal;
    if (!isIdentified(card)) {
      console.error('Invalid card', card);
      throw new Error('Invalid card provided to viewer');
    }
    // Falls back to face 0 when the chosen face has no large image of its own.
    const shownFace = card.card_faces?.[face]?.image_uris?.large ? face : 0;
    return (this.modal = this.open({ ...settings, card, face: shownFace }, onDidDismiss));
  }

  /**
   * Clears `modal` on dismissal and on failure, as a leftover promise would keep later viewers
   * from opening.
   */
  private async open(inputs: CardViewerInputs, onDidDismiss?: () => unknown) {
    try {
      const { openCardViewer } = await import('./open-card-viewer');
      const modal = await openCardViewer(inputs, this.injector);
      void modal.onDidDismiss().then(() => {
        this.modal = undefined;
        onDidDismiss?.();
      });
      return modal;
    } catch (error) {
      this.modal = undefined;
      throw error;
    }
  }

  private complete(card: CardLike): Promise<Card | null> {
    return this.lookUp(card).catch(() => null);
  }

  private async lookUp(card: CardLike): Promise<Card | null> {
    const { id, oracle_id, name, set_code, collector_number } = card;
    // The id goes first, since it names one printing, while an oracle id is shared by all
    // printings of a card.
    if (id || oracle_id) {
      const property = id ? 'id' : 'oracle_id';
      return firstValueFrom(this.populater.get(id || oracle_id, { ...RECENT_RECORDS, property }));
    }
    if (!name) return null;
    const placed = await firstValueFrom(this.populater.getCoord(card, RECENT_RECORDS));
    if (placed) return placed;
    // Sends only the parts of the printing that are known, so a card with just a name is searched
    // by that name among paper cards.
    const place = { ...(set_code && { set_code }), ...(collector_number && { collector_number }) };
    const { doc } = await firstValueFrom(
      this.client.getCardSingle({ games: 'paper', name, ...place }),
    );
    // Not awaited: the caller gets the record without waiting for the populater to take it in.
    void this.populater.put([doc]);
    return doc;
  }

  private track(event: string, card: CardLike): void {
    void this.tracking.track(event, { category: VIEWER_CATEGORY, label: card.name });
  }
}

export const CardViewerModule = [CardViewerService];

function isIdentified(card: CardLike): card is Card {
  return !!card.id && !!card.oracle_id;
}
