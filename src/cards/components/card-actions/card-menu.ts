/*
 * Puts together the action menu of one card and shares that card as text or as an image. `show`
 * gathers entries from `ShareEntries`, from the caller and from this class, and their handlers
 * pass the card on to the services for buying, exporting and sharing. `share` and `shareImage`
 * also work without the menu, which is why they do their own tracking. Tracked events carry the
 * card's name as their label.
 */
import { inject, Service } from '@angular/core';
import { addIcons } from 'ionicons';
import { cartOutline, codeDownload, copyOutline, imageOutline } from 'ionicons/icons';
import { type CardLike, getName } from '#cards/core';
import { AccessService, AppConstants, TrackingService } from '#core';
import { SHARED_VIA, ShareService } from '#shell/services';
import { ActionMenuService, PromptsService } from '#ui';
import { PurchaseMenu } from '../purchase/purchase-menu';
import { hasPurchaseLinks } from '../purchase/purchase-vendors';
import type { CardImageOptions, CardMenuOptions, CardTextOptions } from './card-actions-options';
import { CardExportService } from './card-export-service';
import { cardToDetailURL, cardToText, cardToTitle } from './card-text';
import { faceImageUrl, NO_IMAGE_MESSAGE } from './face-image-url';
import { ShareEntries } from './share-entries';

/** The menu of one card, and its two ways of sharing. */
@Service()
export class CardMenu {
  private readonly access = inject(AccessService);
  private readonly tracking = inject(TrackingService);
  private readonly menus = inject(ActionMenuService);
  private readonly prompts = inject(PromptsService);
  private readonly sharing = inject(ShareService);
  private readonly shareEntries = inject(ShareEntries);
  private readonly purchase = inject(PurchaseMenu);
  private readonly exports = inject(CardExportService);

  constructor() {
    addIcons({ cartOutline, codeDownload, copyOutline, imageOutline });
  }

  /**
   * The caller's `buttons` come after the website link and before the fixed entries. The `share`
   * options reach the text entry only; the image entry uses the defaults, the large image of face
   * 0.
   */
  async show(card: CardLike, { buttons = [], share }: CardMenuOptions = {}): Promise<void> {
    const track = (event: string) => this.track(event, card);
    // The role is read when the menu is built, not when the entry is chosen.
    const copyEntry = (text: string, string: string | undefined) => ({
      text,
      icon: 'copy-outline',
      when: this.access.isRole('admin'),
      handler: () => this.sharing.shareClipboard({ string }),
    });
    // The two share entries name no `event`, since their methods track themselves. The download
    // entry names one because the export service tracks nothing.
    await this.menus.show({
      header: getName(card),
      cssClass: 'action-sheet-card-menu',
      track,
      showEvent: 'actions-menu-show',
      cancel: { event: 'actions-menu-cancel' },
      entries: [
        ...this.shareEntries.website(publicUrl(card), track),
        ...buttons,
        { text: 'Share Image', icon: 'image-outline', handler: () => this.shareImage(card) },
        { text: 'Share', icon: this.shareEntries.icon, handler: () => this.share(card, share) },
        copyEntry('Copy UUID', card.id),
        copyEntry('Copy Oracle ID', card.oracle_id),
        {
          text: 'Buy',
          icon: 'cart-outline',
          when: hasPurchaseLinks(card),
          handler: () => this.purchase.show(card),
        },
        {
          text: 'Download',
          icon: 'code-download',
          event: 'download-card',
          handler: () => this.exports.showDownloadMenu(card),
        },
      ],
    });
  }

  async share(card: CardLike, options?: CardTextOptions): Promise<void> {
    this.track('share-social', card);
    // The title travels in its own field, so the text goes without it. `includeTitle: false`
    // stands after the spread to win over a caller's value; in front of it, the title could appear
    // twice.
    await this.sharing.share({
      title: cardToTitle(card),
      text: `${cardToText(card, { ...options, includeTitle: false })}\n\n${SHARED_VIA}`,
      url: publicUrl(card),
      dialogTitle: 'Share card',
    });
  }

  async shareImage(card: CardLike, options?: CardImageOptions): Promise<void> {
    // Tracked before the URL is looked up, so the event counts attempts, including those that end
    // in the message.
    this.track('share-image-social', card);
    const url = faceImageUrl(card, options);
    if (!url) await this.prompts.notifyMessage({ message: NO_IMAGE_MESSAGE });
    else await this.sharing.shareImage(url, { dialogTitle: 'Share Card Image', title: card.name });
  }

  /**
   * Not awaited, so that sharing and the menu do not wait for the tracking.
   */
  private track(event: string, card: CardLike): void {
    void this.tracking.track(event, { category: 'card-actions', label: card.name });
  }
}

/**
 * The path brings its own leading slash, so the two parts are joined without one.
 */
function publicUrl(card: CardLike): string {
  return AppConstants.APP_URL + cardToDetailURL(card);
}
