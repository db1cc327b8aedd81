/*
 * Takes cards from the app to a vendor: it fills in missing product ids, turns the cards into the
 * text or form that the page takes, and opens or posts it in the browser. Cardhoarder and the
 * buylist need ids, so entries without one are first looked up in the catalogue; the two mass
 * entry pages get names and quantities and need no lookup.
 */
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type CardLike, CardSearchClient, type SearchOptions } from '#cards/core';
import { PlatformService } from '#core';
import { BrowserService, FormTooLongError, SYSTEM_BROWSER, TapRenewal } from '#shell/services';
import { ActionCancelledError, html, PromptsService } from '#ui';
import { cardhoarderForm, cardhoarderLines, onlineIdOf } from './cardhoarder-form';
import type { BulkPurchaseOptions } from './purchase-options';
import { PRODUCT_ID_FIELDS, sellForm, sellOrder, sellReport } from './sell-order';
import { type CardhoarderReferral, VendorPages } from './vendor-pages';

type Entries = readonly CardLike[];

/** Carries a list of cards over to a vendor's page. */
@Service()
export class VendorHandOff {
  private readonly platform = inject(PlatformService);
  private readonly prompts = inject(PromptsService);
  private readonly browser = inject(BrowserService);
  private readonly taps = inject(TapRenewal);
  private readonly client = inject(CardSearchClient);
  private readonly pages = new VendorPages();

  async toCardhoarder(
    entries: Entries,
    referral: CardhoarderReferral,
    options: Pick<BulkPurchaseOptions, 'getZoneFn' | 'optimize'>,
  ): Promise<void> {
    const online = { mtgo_id: '$exists' };
    const unknown = entries.filter((entry) => !onlineIdOf(entry));
    const found = await this.lookUp('oracle_id', unknown, online, ['mtgo_foil_id', 'mtgo_id']);
    // Known entries go first and looked-up ones after, so the original order is not kept.
    const cards = [...entries.filter(onlineIdOf), ...found];
    const lines = cardhoarderLines(cards, options.getZoneFn);
    if (lines.length) {
      const question = {
        header: 'Continue on Cardhoarder',
        message: 'A new tab will be opened with your cards.',
        proceedLabel: 'Continue',
      };
      // Browsers tend to let a page open a window only shortly after a tap, and waiting for the
      // lookup can use up that time. Without unknown entries the question is skipped.
      if (unknown.length) await this.taps.ensure(question);
      await this.post(this.pages.cardhoarderUpload(referral), cardhoarderForm(lines, options));
    } else {
      await this.prompts.notifyMessage({ message: 'Could not find these cards on Cardhoarder.' });
    }
  }

  async toCardKingdom(entries: Entries): Promise<void> {
    const list = listOf(entries);
    // The native app opens a link that carries the list in its query; elsewhere the list travels
    // as a form field, and the link is built without it.
    if (this.platform.isNative()) await this.open(this.pages.cardKingdomBuilder(list));
    else await this.post(this.pages.cardKingdomBuilder(), { c: list });
  }

  async toTcgplayer(entries: Entries, { strictVersions }: BulkPurchaseOptions): Promise<void> {
    await this.open(this.pages.tcgplayerMassEntry(listOf(entries, strictVersions)));
  }

  async toBuylist(entries: Entries): Promise<void> {
    const fields = Object.values(PRODUCT_ID_FIELDS);
    const hasProduct = (entry: CardLike) => fields.some((field) => entry[field]);
    const unknown = entries.filter((entry) => !hasProduct(entry));
    const found = await this.lookUp('id', unknown, { games: 'paper' }, fields);
    // The position of the first id found puts entries with a nonfoil product (0) before foil (1)
    // and etched (2); an entry without an id gets -1 and comes first.
    const rank = (entry: CardLike) => fields.findIndex((field) => entry[field]);
    const order = sellOrder([
      ...entries.filter(hasProduct),
      ...found.toSorted((a, b) => rank(a) - rank(b)),
    ]);
    // With nothing to send, no tab is opened and the user gets only the report.
    if (order.contents.length) {
      await this.taps.ensure({
        header: `Continue on ${this.pages.cardKingdomSite}`,
        // prettier-ignore
        message: html`A new tab will be opened with your sell order.<p>IMPORTANT: Please double check the final list of cards before mailing your package.</p>`,
        proceedLabel: 'Continue',
      });
      await this.post(this.pages.cardKingdomSellCart(), sellForm(order));
    }
    // A post that fails throws, so this is reached only when the form was handed over or there was
    // nothing to send.
    await this.prompts.notifyMessageAlert(sellReport(order, this.pages.cardKingdomSite));
  }

  /** Returns all entries, completed with the requested fields from the catalogue. */
  private async lookUp(
    key: 'id' | 'oracle_id',
    entries: Entries,
    searchOptions: SearchOptions,
    fields: readonly string[],
  ): Promise<Entries> {
    const options = {
      searchOptions,
      selectKeys: fields,
      filterKeys: fields,
      onInvalidRef: () => ({}),
    };
    const found = await firstValueFrom(this.client.populateCards$(key, entries, options));
    // An empty answer falls back to the entries as they came, so that the buylist can still report
    // them as unsent.
    return found.length ? found : entries;
  }

  private async open(url: string): Promise<void> {
    await this.browser.open({ url, windowName: SYSTEM_BROWSER });
  }

  /** A form that is too long is explained to the user, and ends the action like a "Cancel". */
  private async post(url: string, formData: Record<string, string | number>): Promise<void> {
    try {
      await this.browser.openWindowWithPost({ url, formData });
    } catch (error) {
      // Only excessive length is handled here; other errors go on to the caller.
      if (!(error instanceof FormTooLongError)) throw error;
      await this.prompts.notifyMessageAlert({
        header: 'List too long',
        message:
          'This list is too long to be sent from the app. Choose fewer cards, or send it from the website.',
      });
      throw new ActionCancelledError();
    }
  }
}

/** The text that both mass entry pages read. */
function listOf(entries: Entries, withSets = false): string {
  // Two copies of Opt with set code "dom" become "2 Opt [dom]" when sets are wanted, else "2 Opt";
  // a missing quantity is written as 0.
  const lineOf = ({ quantity, name, set_code }: CardLike) =>
    `${quantity || 0} ${name}${withSets && set_code ? ` [${set_code}]` : ''}`;
  return entries.map(lineOf).join('||');
}
