/*
 * Puts together the text of a set and passes it to the share dialog. Both ways in end in `write`
 * followed by `send`: `share` works with the cards it is given, `shareWhole` first loads them.
 * `write` waits for currency rates and owned counts before it formats a line, because prices and
 * counts are read only once, while the checklist is built.
 */
import { inject, Service } from '@angular/core';
import { filter, firstValueFrom, map, type Observable, of, switchMap, timeout } from 'rxjs';
import { type CardLike, type CardSet, CurrencyService, PriceContext } from '#cards/core';
import { TrackingService } from '#core';
import { SHARED_VIA, ShareService, TapRenewal } from '#shell/services';
import { DomEvents, getOwn } from '#util';
import type { CollectedBySet } from './collection-access';
import type { SetShareOptions } from './set-actions-options';
import { SetCards } from './set-cards';
import { checklistOf, type FinishPrice, setToText, setToURL } from './set-text';

/** Owned counts never come while the list of sets can't be loaded. */
const OWNED_PATIENCE_MS = 10_000;

/** Shares a set as text, with or without a checklist of its cards. */
@Service()
export class SetSharer {
  private readonly tracking = inject(TrackingService);
  private readonly sharing = inject(ShareService);
  private readonly taps = inject(TapRenewal);
  private readonly setCards = inject(SetCards);
  private readonly prices = inject(PriceContext);
  private readonly rates$ = inject(CurrencyService).getConfig$();

  async share(set: CardSet, options: SetShareOptions = {}): Promise<void> {
    // Keeps the tap from also reaching the elements around the button.
    DomEvents.stopPropagation(options.event);
    await this.send(set, await this.write(set, options));
  }

  /** Loads all cards of the set for the checklist. */
  async shareWhole(set: CardSet, options: SetShareOptions): Promise<void> {
    // Rejects when no cards come, so neither the prompt nor the share dialog follows.
    const cards = await this.setCards.require(set, null);
    const text = await this.write(set, { ...options, cards });
    // Browsers open a share dialog only shortly after a tap, and the loading may have used up that
    // time. It has to come after all the waiting and directly before `send`.
    await this.taps.ensure({ header: 'Ready to share' });
    await this.send(set, text);
  }

  private async write(set: CardSet, { cards, collectedBySet$ }: SetShareOptions): Promise<string> {
    const release = setToText(set, { includeTitle: false });
    if (!cards?.length) return release;
    // Both waits run side by side. Without `collectedBySet$` the counts are undefined and the
    // checklist gets no boxes. The rates themselves are dropped here; what matters is that they
    // have arrived before `priceOf` runs.
    const [haves] = await Promise.all([
      collectedBySet$ && ownedIn(set, collectedBySet$),
      firstValueFrom(this.rates$),
    ]);
    return `${release}\n\n${checklistOf(cards, this.priceOf, haves)}`;
  }

  /**
   * An arrow function, since it is handed to `checklistOf` on its own and still needs `this`. A
   * price of 0 becomes undefined and so reads as not available.
   */
  private readonly priceOf: FinishPrice = (card, variation) => {
    const { price, currency } = this.prices.priceOf(card, { variation });
    return price ? this.prices.format(price, { from: currency }) : undefined;
  };

  private async send(set: CardSet, text: string): Promise<void> {
    void this.tracking.track('share-social', { category: 'card-actions', label: set.name });
    await this.sharing.share({
      title: set.name,
      text: `${text}\n\n${SHARED_VIA}`,
      url: setToURL(set),
      dialogTitle: 'Share card',
    });
  }
}

function ownedIn(
  set: CardSet,
  collected$: Observable<CollectedBySet>,
): Promise<readonly CardLike[] | undefined> {
  // Skips the empty record that stands for sets not yet known. A known record without this set
  // gives undefined at once, and so does running out of patience.
  const haves$ = collected$.pipe(
    filter((sets) => Object.keys(sets).length > 0),
    switchMap((sets) => getOwn(sets, set.code) ?? of(undefined)),
    map((progress) => progress?.inventory.haves),
    timeout({ first: OWNED_PATIENCE_MS, with: () => of(undefined) }),
  );
  // The default covers a stream that completes without naming any set. Without it,
  // `firstValueFrom` would reject and the sharing would fail.
  return firstValueFrom(haves$, { defaultValue: undefined });
}
