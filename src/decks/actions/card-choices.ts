/*
 * Runs two deck flows: changing the printing of an entry, and opening the synergy page for a card.
 * Both track the menu choice first, then wait for a card and stop quietly if there is none. The
 * first hands its result to EntryEdits, the second navigates.
 */
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type CardLike, CardPopulater } from '#cards/core';
import type { Deck } from '#decks/core';
import { NamedOutletService } from '#navigation';
import { CardPickerService } from '#search/picker';
import type { Nil } from '#util';
import type { PrintingChangeOptions, ZoneEntry } from './deck-menu-options';
import { EntryEdits } from './edits/entry-edits';
import { DeckMenus } from './menus/deck-menus';

/** The flows of a deck that go through the card picker. */
@Service()
export class CardChoices {
  private readonly cards = inject(CardPopulater);
  private readonly edits = inject(EntryEdits);
  private readonly menus = inject(DeckMenus);
  private readonly outlets = inject(NamedOutletService);
  private readonly picker = inject(CardPickerService);

  /**
   * Being an arrow function in a field, it keeps its `this` when passed on as a bare callback.
   */
  readonly showCardVersionSelect = async (
    deck: Deck,
    card: ZoneEntry,
    { onChangedFn }: PrintingChangeOptions = {},
  ): Promise<void> => {
    this.menus.track('card-version-select', deck.format);
    // Asks by oracle_id, which printings of a card share, and starts from the printing and finish
    // that the entry has now.
    const choice = await this.picker.chooseCardVersion(card.oracle_id, {
      initialSelection: await firstValueFrom(this.cards.getId(card.id)),
      initialFinish: card.details?.finish,
      showIndicators: true,
      showPrices: true,
      showFinishSelect: true,
    });
    if (!choice?.selected?.id) return;
    const details = choice.finish ? { finish: choice.finish } : undefined;
    this.edits.changePrinting(deck.id, card, choice.selected, { details, onChangedFn });
  };

  /** Opens the page that rates a card's synergies in this deck. Without a card, asks for one. */
  readonly showAddSynergy = async (
    deck: Pick<Deck, 'id' | 'format'>,
    { card }: { card?: CardLike | Nil } = {},
  ): Promise<void> => {
    this.menus.track('card-synergy-add', deck.format);
    // A card with an id skips the picker and is looked up directly.
    const chosen = card?.id
      ? await firstValueFrom(this.cards.getId(card.id))
      : (await this.picker.chooseCard({ allowDeselect: false, showSearch: true }))?.selected;
    if (!chosen) return;
    // A card from the picker has no zone, so the path falls back to main. The current address goes
    // along as the way back.
    await this.outlets.navigate(
      ['cards', 'details', 'deck', deck.id, card?.zone ?? 'main', chosen.id, 'synergy'],
      { queryParams: { synergyBackHref: this.outlets.getActiveRouteUrl() } },
    );
  };
}
