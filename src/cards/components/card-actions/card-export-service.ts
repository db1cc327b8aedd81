/*
 * Saves, shares or copies one card, either as JSON text or as the image of one of its faces. The
 * menu only picks a method, and each of these can also be called directly. JSON takes its text
 * from `cardToJSON`, and the platform decides whether that is shared, opened as a native file or
 * downloaded. Both image methods go through `withImage`, which finds the URL or tells the user
 * that there is none.
 */
import { inject, Service } from '@angular/core';
import { addIcons } from 'ionicons';
import { clipboardOutline, document, imageOutline } from 'ionicons/icons';
import type { CardLike } from '#cards/core';
import { PlatformService } from '#core';
import { DownloadService, FilesService, ImageActionsService, ShareService } from '#shell/services';
import { CLIPBOARD_PLUGIN } from '#platform';
import { ActionMenuService, PromptsService } from '#ui';
import { Urls } from '#util';
import type { CardImageOptions } from './card-actions-options';
import { cardToJSON } from './card-to-json';
import { faceImageSource, faceImageUrl, NO_IMAGE_MESSAGE } from './face-image-url';

/** Saves or copies the record or an image of one card. */
@Service()
export class CardExportService {
  private readonly platform = inject(PlatformService);
  private readonly menus = inject(ActionMenuService);
  private readonly prompts = inject(PromptsService);
  private readonly downloads = inject(DownloadService);
  private readonly files = inject(FilesService);
  private readonly sharing = inject(ShareService);
  private readonly images = inject(ImageActionsService);
  private readonly clipboard = inject(CLIPBOARD_PLUGIN);

  readonly cardToJSON = cardToJSON;

  constructor() {
    // Registers the icons that the entries name in kebab case, so `imageOutline` serves
    // `image-outline`. The imported `document` is an icon too, and hides the browser's global in
    // this module.
    addIcons({ clipboardOutline, document, imageOutline });
  }

  /**
   * `face` is a zero-based index into `card_faces` and matters to the image entries alone; the
   * JSON entries take the card as a whole.
   */
  async showDownloadMenu(card: CardLike, face = 0): Promise<void> {
    await this.menus.show({
      header: card.name,
      cssClass: 'action-sheet-download-menu',
      immediate: true,
      entries: [
        { text: 'Save as JSON', icon: 'document', handler: () => this.downloadJson(card) },
        {
          text: 'Save as Image (Full)',
          icon: 'image-outline',
          handler: () => this.downloadCardImage(card, { face }),
        },
        {
          text: 'Save as Image (Art)',
          icon: 'image-outline',
          handler: () => this.downloadCardImage(card, { face, size: 'art_crop' }),
        },
        {
          text: 'Copy JSON to clipboard',
          icon: 'clipboard-outline',
          handler: () => this.copyJsonToClipboard(card),
        },
        {
          text: 'Copy image to clipboard',
          icon: 'clipboard-outline',
          handler: () => this.copyImageToClipboard(card, { face }),
        },
      ],
    });
  }

  async downloadJson(card: CardLike): Promise<void> {
    const text = cardToJSON(card);
    // A function, so that nothing is shared until a branch calls it. It is the first choice in a
    // phone's web application and the fallback when saving rejects; its own failure reaches the
    // caller.
    const share = () => this.sharing.share({ text, dialogTitle: 'Download JSON' });
    // A web application installed on a phone has no place to save files to.
    if (this.platform.isPwa() && !this.platform.isDesktop()) await share();
    else await this.save(fileName(card, 'json'), text).catch(share);
  }

  async copyJsonToClipboard(card: CardLike): Promise<void> {
    let message = 'Card JSON copied to clipboard.';
    try {
      await this.clipboard.write({ string: cardToJSON(card) });
    } catch (error) {
      console.error(error);
      message = 'Could not copy JSON to clipboard. Device is not compatible.';
    }
    await this.prompts.notifyMessage({ message });
  }

  async copyImageToClipboard(card: CardLike, options?: CardImageOptions): Promise<void> {
    await this.withImage(card, options, (url) => this.images.copyImageUrlToClipboard(url));
  }

  async downloadCardImage(card: CardLike, options?: CardImageOptions): Promise<void> {
    // Drawn images are no JPEGs, and nothing would open them under that name.
    const drawn = faceImageSource(card, options)?.endsWith('.svg');
    // Type and file name both hang on `drawn` and have to agree: a source ending in `.svg` is
    // saved as SVG, anything else as JPEG.
    const file = {
      contentType: drawn ? 'image/svg+xml' : 'image/jpeg',
      dialogTitle: 'Download Card',
    };
    await this.withImage(card, options, (url) =>
      this.images.downloadImage(url, fileName(card, drawn ? 'svg' : 'jpeg'), file),
    );
  }

  /**
   * A rejection has to pass through to `downloadJson`, which then shares the text instead, so both
   * calls must stay awaited.
   */
  private async save(name: string, text: string): Promise<void> {
    const options = { contentType: 'text/plain' };
    if (this.platform.isNative()) await this.files.saveAndOpenFile(name, text, options);
    else await this.downloads.download(name, text, options);
  }

  private withImage(
    card: CardLike,
    options: CardImageOptions | undefined,
    use: (url: string) => Promise<unknown>,
  ): Promise<unknown> {
    const url = faceImageUrl(card, options);
    return url ? use(url) : this.prompts.notifyMessage({ message: NO_IMAGE_MESSAGE });
  }
}

/**
 * The id keeps the files of two cards with the same name apart. The default covers an undefined
 * name, not null.
 */
function fileName({ name = '', id }: CardLike, extension: string): string {
  return `card-${Urls.urlify(name)}-${id}.${extension}`;
}
