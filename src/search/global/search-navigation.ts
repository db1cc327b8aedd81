/*
 * Opens what the user picks in the search, be it a card, a deck, a binder or another page. Card
 * actions first turn the stored entry into a full record through `requireRecord`, and do nothing
 * more when there is none. Actions that change the main page wait for `dismiss` before they
 * navigate, whereas `viewCard` opens the details first and dismisses the search afterwards.
 */
import { inject, Injectable, Injector } from '@angular/core';
import { type Params, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { CardViewerService } from '#cards/components';
import { NamedOutletService } from '#navigation';
import { MenuService } from '#shell/menu';
import { CardsPreferencesLink } from '#shell/services';
import { mediaSignal, PromptsService } from '#ui';
import { Timer, Urls } from '#util';
import { CardRecords } from './card-records';
import type { CardEntry, ItemEntry } from './global-search-state';
import { SearchState } from './search-state';

const LIFE_COUNTER = ['tools', 'life'];
/** The `location` of a match in a binder's own texts; any other is the type of a card's binder. */
const BINDER_FIELDS = ['name', 'description', 'tags', 'type', 'matched'];
const CLOSE_AFTER_VIEWER_MS = 50;

/** The ways out of the global search. Most of them close it. */
@Injectable()
export class SearchNavigation {
  private readonly state = inject(SearchState);
  private readonly records = inject(CardRecords);
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);
  private readonly outlets = inject(NamedOutletService);
  private readonly menus = inject(MenuService);
  private readonly viewer = inject(CardViewerService);
  private readonly preferences = inject(CardsPreferencesLink);
  private readonly prompts = inject(PromptsService);
  private readonly injector = inject(Injector);
  private readonly isLarge = mediaSignal('>=lg');

  /**
   * An arrow function in a field keeps its `this`, so it can be handed over as a callback.
   */
  readonly closeMenu = async (): Promise<void> => {
    await this.menus.close('tools');
  };

  /**
   * Both steps are awaited, so a caller that navigates next does so after the outlet's close has
   * settled.
   */
  async dismiss(): Promise<void> {
    await this.closeMenu();
    await this.outlets.close({ outlet: 'tools' });
  }

  async viewCard(entry: CardEntry): Promise<void> {
    const card = await this.requireRecord(entry);
    if (!card) return;
    await this.viewer.viewDetails(card);
    await this.dismiss();
  }

  /**
   * The search stays open beneath the image. Only going on from there to the details dismisses it,
   * by a timer of `CLOSE_AFTER_VIEWER_MS`.
   */
  async viewFullImage(entry: CardEntry): Promise<void> {
    const card = await this.requireRecord(entry);
    const onViewDetails = () => void Timer.fn(() => this.dismiss(), CLOSE_AFTER_VIEWER_MS);
    if (card) await this.viewer.viewFullImage(card, { onViewDetails });
  }

  async cardResultPressed(entry: CardEntry, event: Event): Promise<void> {
    // The record and the menu's code load side by side, so the wait is that of the slower one. The
    // service is taken from the injector here because its class is known only after the import.
    const [card, { CardAddToMenuService }] = await Promise.all([
      this.requireRecord(entry),
      import('#collection/actions'),
    ]);
    if (card) await this.injector.get(CardAddToMenuService).showAddToMenu(card, { event });
  }

  async viewItem(item: ItemEntry): Promise<void> {
    const isDeck = item.type === 'deck';
    const link = isDeck ? this.getDeckRouterLink(item) : this.getBinderRouterLink(item);
    // A binder that was found through a card opens filtered to that card.
    const isCardMatch = !isDeck && !BINDER_FIELDS.includes(item.match?.location ?? 'name');
    // An item without a match counts as found by its name, so `q` is undefined and the router
    // leaves it out of the URL.
    const q = isCardMatch ? item.match?.value : undefined;
    await this.dismiss();
    await this.router.navigate(link, { queryParams: { q } });
  }

  viewAllSearchResults(route = '/cards', advanced?: boolean): Promise<void> {
    // The term is read before `leaveFor` dismisses the search, so it is the one that stood there
    // at the click.
    return this.leaveFor(route, { q: this.state.filterTerm(), advanced });
  }

  goToCardsAndPrices(): Promise<void> {
    return this.leaveFor('/cards');
  }

  async goToCardsPreferences(): Promise<void> {
    await this.dismiss();
    await this.preferences.goToCardsPreferences({ backLink: false });
  }

  async goToLifeCounter(): Promise<void> {
    await this.outlets.navigate(LIFE_COUNTER, { outlet: 'tools' });
  }

  private getDeckRouterLink({ id, name }: ItemEntry) {
    // A name without Latin letters or digits would leave its segment of the URL empty.
    return this.linkTo(['decks', Urls.urlify(name) || '-', id], ['decks', 'decklist-tools', id]);
  }

  private getBinderRouterLink({ id }: ItemEntry) {
    return this.linkTo(['collection', id], ['collection', 'binder-tools', id]);
  }

  /**
   * Sets two outlets in one navigation. On a large screen the tools go into `detail`; otherwise
   * null empties that outlet, so nothing from an earlier page stays in it. A binder `b1` on a
   * small screen gives `collection/b1` as primary and null as detail.
   */
  private linkTo(primary: string[], tools: string[]) {
    return ['/', { outlets: { primary, detail: this.isLarge() ? tools : null } }];
  }

  private async leaveFor(route: string, queryParams?: Params): Promise<void> {
    await this.dismiss();
    await this.navigation.navigateForward([route], { queryParams });
  }

  /**
   * Tells the user when there is no record, so callers need only test the result and return.
   */
  private async requireRecord(entry: CardEntry) {
    const card = await this.records.recordOf(entry);
    const message = `${entry.name} could not be loaded. Check your connection, then try again.`;
    if (!card) await this.prompts.notifyMessage({ message, color: 'danger' });
    return card;
  }
}
