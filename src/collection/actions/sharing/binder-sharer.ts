/*
 * Hands a binder, or a list of cards without one, to the file export service as a CSV, checklist,
 * plain list, link or QR code. The binder variants of the lists only add a heading from `headOf`
 * and pass on to the card list methods, which convert the cards and end in `sendList`. The single
 * link and QR methods first await `ensurePublic` and stop when it gives false, whereas
 * `shareBinderLinks` never changes a binder. The class holds no state besides its services, so
 * privacy is asked for anew in each call.
 */
import { inject, Service } from '@angular/core';
import type { CardLike } from '#cards/core';
import { type Binder, getBinderName, getTotalCardCount } from '#collection/core';
import { AppConstants } from '#core';
import { CardListExporter, type ExportOptions } from '#decks/core';
import { FileExportService, SHARED_VIA, type ShareRequest, TapRenewal } from '#shell/services';
import { ignoreCancel, PromptsService } from '#ui';
import { Urls } from '#util';
import { BinderPrivacy } from './binder-privacy';

/**
 * `mergeEntries` is not read in this class; it travels inside `options` to the converter.
 */
export type CardListShareOptions = ShareRequest & ExportOptions & { mergeEntries?: boolean };

type Cards = readonly CardLike[];

/** Shares binders and lists of populated cards. A private binder's URL is never handed out. */
@Service()
export class BinderSharer {
  private readonly exporter = inject(CardListExporter);
  private readonly files = inject(FileExportService);
  private readonly privacy = inject(BinderPrivacy);
  private readonly prompts = inject(PromptsService);
  private readonly taps = inject(TapRenewal);

  binderToUrl({ id }: Pick<Binder, 'id'>): string {
    // Encoding keeps an odd id within one path segment: "a/b" becomes "a%2Fb".
    return `${AppConstants.APP_URL}/collection/${encodeURIComponent(id)}`;
  }

  async exportToCSV(binder: Binder, cards: Cards, options?: ExportOptions): Promise<void> {
    const text = await this.exporter.convertToCSV(cards, options);
    // The id in the file name keeps binders of the same name apart.
    await this.files.saveOrShare(`binder-${getBinderName(binder)}-${binder.id}.csv`, text, {
      contentType: 'text/csv',
      dialogTitle: 'Export Binder',
    });
  }

  shareBinder(binder: Binder, cards: Cards, options?: CardListShareOptions): Promise<void> {
    // The heading is spread last, so its `dialogTitle`, `title` and `url` win over those in
    // `options`; a caller's `text` and export settings pass through.
    return this.shareCardListCSV(cards, { ...options, ...this.headOf(binder, 'Cards / CSV') });
  }

  shareBinderChecklist(binder: Binder, cards: Cards, options?: CardListShareOptions) {
    return this.shareCardChecklist(cards, { ...options, ...this.headOf(binder, 'Checklist') });
  }

  shareBinderSimpleList(binder: Binder, cards: Cards, options?: CardListShareOptions) {
    return this.shareCardSimpleList(cards, { ...options, ...this.headOf(binder, 'Simple List') });
  }

  async shareBinderLink(binder: Binder): Promise<void> {
    if (!(await this.ensurePublic(binder))) return;
    await this.files.share({ dialogTitle: 'Share Binder - Link', text: this.binderToUrl(binder) });
  }

  /** Leaves the private ones out, and says so. */
  async shareBinderLinks(binders: readonly Binder[]): Promise<void> {
    const shared = binders.filter((binder) => !this.privacy.isPrivate(binder));
    const left = binders.length - shared.length;
    // The alert is awaited before anything is shared. With one private binder among three it reads
    // "1 binder is private, so nobody else could open its link." and the other two follow; with no
    // public one left, the method ends after it.
    if (left) {
      const [subject, links] =
        left === 1 ? ['binder is', 'its link'] : ['binders are', 'their links'];
      await this.prompts.notifyMessageAlert({
        header: shared.length ? 'Private binders left out' : 'Nothing to share',
        message: `${left} ${subject} private, so nobody else could open ${links}.`,
        proceedLabel: 'OK',
      });
    }
    if (!shared.length) return;
    const lines = shared.map((binder) => {
      // A stored total of 0 counts as known, since only null or undefined leads to counting. A
      // missing type joins as an empty string, and the trim turns "12 " into "12".
      const size = [binder.totalCards ?? getTotalCardCount(binder), binder.type].join(' ').trim();
      return `${getBinderName(binder)} (${size}): ${this.binderToUrl(binder)}`;
    });
    await this.files.share({ dialogTitle: 'Share Binder - Links', text: lines.join('\n') });
  }

  async shareLinkQR(binder: Binder): Promise<void> {
    if (!(await this.ensurePublic(binder))) return;
    await this.files.shareQrCode(getBinderName(binder), this.binderToUrl(binder));
  }

  async downloadLinkQR(binder: Binder): Promise<void> {
    if (!(await this.ensurePublic(binder))) return;
    const name = `quivane-${Urls.urlify(getBinderName(binder))}-${binder.id}.png`;
    await this.files.saveQrCode(name, this.binderToUrl(binder));
  }

  async shareCardListCSV(cards: Cards, options?: CardListShareOptions): Promise<void> {
    await this.sendList(await this.exporter.convertToCSV(cards, options), options);
  }

  async shareCardChecklist(cards: Cards, options?: CardListShareOptions): Promise<void> {
    await this.sendList(await this.exporter.convertToChecklist(cards, options), options);
  }

  async shareCardSimpleList(cards: Cards, options?: CardListShareOptions): Promise<void> {
    await this.sendList(await this.exporter.convertToText(cards, options), options);
  }

  /**
   * Gives true at once for a public binder. A private one needs `setPrivate` to succeed and then
   * the renewal to resolve; a rejection goes to `ignoreCancel`, and the `!!` makes false of an
   * undefined result.
   */
  private async ensurePublic(binder: Binder): Promise<boolean> {
    if (!this.privacy.isPrivate(binder)) return true;
    if (!(await this.privacy.setPrivate(binder, false))) return false;
    const renewal = this.taps.ensure({ header: 'Ready to share' });
    return !!(await renewal.then(() => true, ignoreCancel));
  }

  /**
   * A private binder gets the address of the app instead of its own, so its cards can be shared
   * without making it public.
   */
  private headOf(binder: Binder, form: string): ShareRequest {
    return {
      dialogTitle: `Share Binder - ${form}`,
      title: `Binder -- ${getBinderName(binder)} -- ${SHARED_VIA}`,
      url: this.privacy.isPrivate(binder) ? AppConstants.APP_URL : this.binderToUrl(binder),
    };
  }

  /**
   * Only these four fields of the options are used. An empty `text` is kept, as `??` replaces just
   * null and undefined, and then the default line with `SHARED_VIA` is missing above the list.
   */
  private sendList(list: string, { dialogTitle, title, text, url }: ShareRequest = {}) {
    return this.files.share({
      dialogTitle,
      title: title ?? `Cards -- ${SHARED_VIA}`,
      text: `${text ?? `\n\n\n${SHARED_VIA}`}\n\n${list}`,
      url: url ?? AppConstants.APP_URL,
    });
  }
}
