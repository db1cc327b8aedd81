/*
 * Offers the ways of sharing one binder, or a group of binders as links. For a single binder, link
 * entries work from the binder alone, while list and CSV entries first load its cards when tapped
 * and stop if the user won't accept an incomplete list. The menu for several binders shares links
 * only, so it loads no cards.
 */
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ShareEntries } from '#cards/components';
import type { CardLike } from '#cards/core';
import {
  type Binder,
  BinderPopulater,
  getBinderName,
  getCardCount,
  sumQuantities,
} from '#collection/core';
import { AppConstants } from '#core';
import { confirmUnloaded } from '#decks/sharing';
import { type ActionMenuEntry, PromptsService } from '#ui';
import { Arrays, type Nil } from '#util';
import { BinderSharer } from '../sharing';
import type { BinderMenuOptions, BinderShareMenuOptions } from './binder-actions-options';
import { BinderMenuContext } from './binder-menu-context';

/** The part of `BinderActionsService` that offers the ways of sharing. */
@Service()
export class BinderShareMenus {
  private readonly context = inject(BinderMenuContext);
  private readonly entries = inject(ShareEntries);
  private readonly populater = inject(BinderPopulater);
  private readonly prompts = inject(PromptsService);
  private readonly sharer = inject(BinderSharer);

  readonly showShareMenu = (binder: Binder, options: BinderShareMenuOptions = {}) => {
    // Whatever is left in `sheet` is spread last into the menu below, so a caller's value replaces
    // the default of the same name.
    const { event: trigger, buttons = [], sortFn$, ...sheet } = options;
    const { sharer } = this;
    const ofCards = (
      text: string,
      icon: string,
      share: (cards: readonly CardLike[]) => unknown,
    ) => ({
      text,
      icon,
      event: 'download-binder',
      // Loading waits for the tap, so opening the menu costs nothing. `cards` is undefined if the
      // user declined, and then nothing is shared; an empty list is truthy and still goes through.
      handler: async () => {
        const cards = await this.cardsOf(binder, sortFn$);
        return cards && share(cards);
      },
    });
    return this.context.show('share-menu', binder, {
      trigger,
      header: 'Share binder',
      subHeader: getBinderName(binder),
      entries: [
        ...buttons,
        ...this.entries.website(sharer.binderToUrl(binder), (name) =>
          this.context.track(name, binder),
        ),
        ofCards('Download CSV', 'code-download', (cards) => sharer.exportToCSV(binder, cards)),
        linkEntry('Share QR Code', () => sharer.shareLinkQR(binder), 'qr-code-outline'),
        ofCards('Share Simple List', 'document-text-outline', (cards) =>
          sharer.shareBinderSimpleList(binder, cards, { mergeEntries: true }),
        ),
        ofCards('Share Checklist', 'list-outline', (cards) =>
          sharer.shareBinderChecklist(binder, cards),
        ),
        linkEntry('Share Link', () => sharer.shareBinderLink(binder)),
        {
          ...ofCards('Share CSV', this.entries.icon, (cards) => sharer.shareBinder(binder, cards)),
          event: 'share-social',
        },
      ],
      ...sheet,
    });
  };

  readonly showAggregateActionsMenu = (
    given: readonly Binder[] | Nil,
    { event: trigger, buttons = [] }: BinderMenuOptions = {},
  ): Promise<void> => {
    const binders = given ?? [];
    // Stands in for a binder when the menu is shown and its events are tracked, with the card
    // totals of the whole group.
    const all = { type: 'aggregate', totalCards: Arrays.sum(binders, 'totalCards') };
    // Types are grouped regardless of case, and binders without one get no entry of their own. For
    // 'Trade', 'trade' and a binder without a type, the menu has "Share 2 trade", and "Share all"
    // still covers all three.
    const byType = [...Map.groupBy(binders, ({ type }) => type?.toLowerCase() ?? '')]
      .filter(([type]) => type)
      .sort(([a], [b]) => a.localeCompare(b));
    return this.context.show('aggregate-menu', all, {
      trigger,
      header: 'Bulk share',
      subHeader: `${binders.length} binder${binders.length === 1 ? '' : 's'} (as links)`,
      entries: [
        ...buttons,
        ...this.entries.website(`${AppConstants.APP_URL}/collection`, (name) =>
          this.context.track(name, all),
        ),
        ...byType.map(([type, some]) =>
          linkEntry(`Share ${some.length} ${type}`, () => this.sharer.shareBinderLinks(some)),
        ),
        linkEntry('Share all', () => this.sharer.shareBinderLinks(binders)),
      ],
    });
  };

  /** Nothing if some cards can't be loaded and the user won't go on without them. */
  private async cardsOf(binder: Binder, sortFn$: BinderShareMenuOptions['sortFn$']) {
    const current = this.context.current(binder);
    const { cards } = current;
    const found = await this.context.load(current, this.populater.populateBinderCards$(cards));
    // Compares copies, not entries: a binder of 60 cards of which 57 were found gives 3 unloaded.
    // This must come before sorting, so that the user is asked about what was really loaded.
    if (!(await confirmUnloaded(this.prompts, getCardCount(cards) - sumQuantities(found)))) return;
    // Only the first order emitted is used, since an export is made once.
    return sortFn$ ? firstValueFrom(sortFn$(found)) : found;
  }
}

function linkEntry(text: string, handler: () => unknown, icon = 'link-outline'): ActionMenuEntry {
  return { text, icon, event: 'share-link', handler };
}
