import { inject, Service } from '@angular/core';
import { addIcons } from 'ionicons';
import { firstValueFrom } from 'rxjs';
import { ACCESS_ACTIONS, AccessService, TrackingService } from '#core';
import {
  type DeckLike,
  DeckPopulater,
  DecksQuery,
  getCombinedZones,
  type ZoneSelection,
} from '#decks/core';
import { type ActionMenu, ActionMenuService } from '#ui';
import type { Nil } from '#util';
import type {
  CardMenuOptions,
  CommandMenuOptions,
  DeckMenuOptions,
  GroupMenuOptions,
} from '../deck-menu-options';
import { MENU_ICONS } from './menu-icons';

type AnyMenuOptions = CardMenuOptions & CommandMenuOptions & GroupMenuOptions;

/** What all menus of a deck have in common. */
@Service()
export class DeckMenus {
  private readonly access = inject(AccessService);
  private readonly menus = inject(ActionMenuService);
  private readonly populater = inject(DeckPopulater);
  private readonly query = inject(DecksQuery);
  private readonly tracking = inject(TrackingService);

  constructor() {
    addIcons(MENU_ICONS);
  }

  /** Shows a menu whose events carry `label`. The caller's options win over the menu's own. */
  async show(label: string | Nil, menu: ActionMenu, options: AnyMenuOptions = {}): Promise<void> {
    const { buttons, event, population$, user, zones, header, subHeader, ...rest } = options;
    const { readonly, onChangedFn, moveToMainLabel, addCommanderFn, ...others } = rest;
    const { group, groupByMode, tag, ...sheet } = others;
    await this.menus.show({
      trigger: event,
      track: (name) => this.track(name, label),
      ...menu,
      ...sheet,
      header: header || menu.header,
      subHeader: subHeader || menu.subHeader,
    });
  }

  track(event: string, label: string | Nil, category = 'deck-actions'): void {
    void this.tracking.track(event, { category, label: label ?? undefined });
  }

  mayEdit({ sourceId }: DeckLike): boolean {
    return this.access.can(ACCESS_ACTIONS.decks.EDIT_DECK, { userId: sourceId });
  }

  mayEditDetails(): boolean {
    return this.access.can(ACCESS_ACTIONS.cards.GENERAL.EDIT_DETAILS);
  }

  /** The deck as it is stored now. A screen's copy may be older, and may lack entries. */
  stored<D extends DeckLike>(deck: D) {
    return this.query.getEntity(deck.id) ?? deck;
  }

  populate<D extends DeckLike>(deck: D, { population$ }: DeckMenuOptions = {}) {
    return firstValueFrom(this.populater.populateZones$(deck, { population$ }));
  }

  /** The populated entries of some zones, in one list. */
  async entriesOf(deck: DeckLike, zones: ZoneSelection, options?: DeckMenuOptions) {
    return getCombinedZones(await this.populate(deck, options), { zones });
  }
}
